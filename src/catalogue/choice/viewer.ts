import { get_imageView, return_newsrc } from 'shell';
import { viewPictures } from '../../ui/pictures/viewer';
import { goodImages, shownImage } from './chosen-values';

/** The pictures of the product and its values, from the one of the chosen value on. */
export function showToppic(): void {
  viewPictures({
    pictures: goodImages.value.map(({ value, image }) => ({
      src: get_imageView(return_newsrc(image), 1, 375, 375),
      alt: value,
    })),
    start: shownImage.value,
    endless: true,
    label: '商品图片',
  });
}
