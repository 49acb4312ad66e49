/*
 * Draws the product's pictures as slides, as one wide picture or as an empty frame, depending on
 * how many usable addresses the record has. It also clears the `--tapped` style property of the
 * document once the leading picture can be drawn, and offers the floating link that lies over the
 * pictures.
 */
import './pictures.css';
import { useSignal } from '@preact/signals';
import { goTo, return_newsrc } from 'shell';
import { Carousel } from '../../ui/pictures/carousel';
import { Picture } from '../../ui/pictures/picture';
import type { ProductDetail } from '../records';

/** What the product looks like, over the whole width of the screen. */
export function Pictures({ product }: { product: ProductDetail }) {
  const { pro_det_image, product_cover_image, attributes_image, product_name } = product;
  // Empty addresses are dropped before counting, so two entries of which one is empty give a
  // single picture and no slides.
  const pictures = pro_det_image.map(({ image_url }) => image_url).filter(Boolean);
  // The cover stands in only when no address is left. If that is empty too, the frame without a
  // picture is drawn.
  const only = pictures[0] || product_cover_image;
  // Load events do not bubble, so the container can catch those of its pictures only in the
  // capture phase.
  return (
    <div id="pictures" onLoadCapture={revealFirst}>
      {pictures.length > 1 ? (
        <Slides addresses={pictures} name={product_name} />
      ) : only ? (
        <img
          class="wide"
          fetchpriority="high"
          width={375}
          height={375}
          alt={product_name}
          src={return_newsrc(only)}
        />
      ) : (
        <i class="no-picture" />
      )}
      {attributes_image && <img class="wide" src={return_newsrc(attributes_image)} alt="商品说明" />}
    </div>
  );
}

/** The picture that was tapped lies behind the first one, until that can be drawn. */
async function revealFirst({ target }: Event): Promise<void> {
  // The explanatory picture below has no fetchpriority, so its loading does not uncover the first
  // one too early.
  if (!(target instanceof HTMLImageElement) || !target.matches('[fetchpriority]')) return;
  // A failed decode is swallowed, because the property has to go in that case too.
  await target.decode().catch(() => undefined);
  document.documentElement.style.removeProperty('--tapped');
}

function Slides({ addresses, name }: { addresses: string[]; name: string }) {
  // Holds the place for the counter only; the carousel reports each change through onChange. Place
  // 0 of four reads '1/4'.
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
        {addresses.map((address, number) => (
          <Picture
            key={number}
            src={address}
            width={375}
            height={375}
            alt={`${name}，图 ${number + 1}`}
            isUrgent={number === 0}
          />
        ))}
      </Carousel>
      <small>{`${place.value + 1}/${addresses.length}`}</small>
    </div>
  );
}

/** An offer of the operator's beside the product. It lies on the pictures, where there are no buttons to cover. */
export function FloatingLink({ product: { hyperlink_url, hyperlink_image } }: { product: ProductDetail }) {
  if (!hyperlink_url) return null;
  return (
    <button type="button" class="floating-link" aria-label="查看活动" onClick={() => goTo(hyperlink_url)}>
      <img src={return_newsrc(hyperlink_image)} alt="" />
    </button>
  );
}
