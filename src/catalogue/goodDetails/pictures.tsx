import './pictures.css';
import { useSignal } from '@preact/signals';
import { goTo, return_newsrc } from 'shell';
import { Carousel } from '../../ui/carousel';
import { Picture } from '../../ui/picture';
import type { ProductDetail } from '../records';

/** What the product looks like, over the whole width of the screen. */
export function Pictures({ product }: { product: ProductDetail }) {
  const { pro_det_image: pictures, attributes_image, product_name } = product;
  const [only] = pictures;
  return (
    <div id="pictures">
      {pictures.length > 1 ? (
        <Slides addresses={pictures.map(({ image_url }) => image_url)} />
      ) : (
        only && <img class="wide" src={return_newsrc(only.image_url)} alt={product_name} />
      )}
      {attributes_image && <img class="wide" src={return_newsrc(attributes_image)} alt="" />}
    </div>
  );
}

function Slides({ addresses }: { addresses: string[] }) {
  const place = useSignal(0);
  return (
    <div class="goods-slides">
      <Carousel
        every={3000}
        label="商品图片"
        onChange={(next) => {
          place.value = next;
        }}
      >
        {addresses.map((address) => (
          <Picture key={address} src={address} width={375} height={375} />
        ))}
      </Carousel>
      <small>{`${place.value + 1}/${addresses.length}`}</small>
    </div>
  );
}

/** An offer of the operator's that floats over the product. */
export function FloatingLink({ product: { hyperlink_url, hyperlink_image } }: { product: ProductDetail }) {
  if (!hyperlink_url) return null;
  return (
    <button type="button" class="floating-link" aria-label="活动" onClick={() => goTo(hyperlink_url)}>
      <img src={return_newsrc(hyperlink_image)} alt="" />
    </button>
  );
}
