import { goTo, stored } from 'shell';
import type { Product, Sale } from './goods';

/** What a list knows of the product that was tapped. Its page begins with it, while the mall is asked for the rest. */
export interface TappedProduct {
  id: number;
  /** Where the browser has it from by now; empty when it has none. */
  picture: string;
  /** Empty where the page may have something above it, or in front of it, that the list doesn't know. */
  name: string;
  isSelfRun: boolean;
  /** In ms. */
  since: number;
}

type Listed = Pick<Product, 'id' | 'product_name'> & Partial<Product & Sale>;

/** Opens the page of a product, from the element that shows its picture. `mid` is the nearby shop that it is bought in. */
export function openProduct(
  { currentTarget: card }: { currentTarget: Element },
  product: Listed,
  mid?: number | string,
): void {
  const { id, product_name, is_self } = product;
  const picture = card.querySelector('img');
  stored.set('tappedProduct', {
    id,
    picture: picture && isSquare(picture) ? picture.currentSrc : '',
    name: beginsWithName(product) ? product_name : '',
    isSelfRun: Number(is_self) === 1,
    since: Date.now(),
  });
  goTo(`goodDetails?id=${id}${mid === undefined ? '' : `&mid=${mid}`}`);
}

/** As the page's own pictures are. One that was cut for a wide card would show another part of the product. */
const isSquare = ({ naturalWidth, naturalHeight }: HTMLImageElement) =>
  naturalWidth > 0 && Math.abs(naturalWidth / naturalHeight - 1) < 0.1;

/** Whether nothing stands between the product's pictures and its name but the mark of the mall's own goods. */
function beginsWithName({ is_self, type, qg_end_time, activity_image, attributes_image }: Listed): boolean {
  const isInSale = Number(type) === 2 || Number(qg_end_time) > 0;
  return is_self !== undefined && !isInSale && !activity_image && !attributes_image;
}
