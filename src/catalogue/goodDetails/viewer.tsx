import './viewer.css';
import { signal, useSignal } from '@preact/signals';
import { Carousel } from '../../ui/carousel';
import { Cover } from '../../ui/cover';
import { Picture } from '../../ui/picture';
import { goodImages, shownImage } from './chosen-values';

/** The place of the picture with which the viewer was opened, while it is. */
const viewed = signal<number | null>(null);

export function showToppic(): void {
  viewed.value = shownImage.value;
}

function close(): void {
  viewed.value = null;
}

/** The pictures of the product and its values, each as wide as the screen. A tap anywhere closes it. */
export const Viewer = () => (viewed.value === null ? null : <OpenViewer start={viewed.value} />);

function OpenViewer({ start }: { start: number }) {
  const place = useSignal(start);
  return (
    <Cover label="商品图片" class="goods-viewer" close={close}>
      <button type="button" class="backdrop" aria-label="关闭大图" onClick={close} />
      <Carousel
        every={0}
        start={start}
        label="商品图片"
        onChange={(next) => {
          place.value = next;
        }}
      >
        {goodImages.value.map(({ id, value, image }) => (
          <button key={id} type="button" onClick={close}>
            <Picture src={image} width={375} height={375} alt={value} />
          </button>
        ))}
      </Carousel>
      <p>{`${place.value + 1}/${goodImages.value.length}`}</p>
    </Cover>
  );
}
