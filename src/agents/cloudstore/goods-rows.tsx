import './goods-rows.css';
import type { ComponentChildren } from 'preact';
import { $_GET, toast, whole } from 'shell';
import { Stepper } from '../../ui/forms/stepper';
import { keepUnsent } from '../../ui/forms/unsent';
import { Price } from '../../ui/goods/price';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { remembered } from '../../ui/remembered';
import { shownText } from '../../ui/texts/kept-text';
import { priceOf } from './amounts';
import type { CloudProduct } from './records';
import { above, below } from './steps';
import { hasBegun } from './transaction';

/** A product with how many pieces there are, in the store or at the mall. */
export interface Goods {
  product: CloudProduct;
  stock: number;
}

const blankProduct: CloudProduct = {
  id: 0,
  productCoverImage: '',
  productName: '',
  productRemarks: '',
  productShopMoney: Number.NaN,
  productIntegral: 0,
  productStock: 0,
};

/** One of the mall's goods, and what a store holds, both in the same form. */
export function readProduct(sent: CloudProduct): Goods {
  const product = whole(blankProduct, sent);
  return { product, stock: product.productStock };
}

/** What the member has chosen on this page: one product at a time. */
export const chosen = remembered<Chosen | null>('chosen', null);
keepUnsent({ chosen }, { of: 'chosen' });

interface Chosen {
  id: number;
  number: number;
}

/** Tells it from all else that may be ordered here. */
export const wishFor = ({ id, number }: Chosen) => `${$_GET.type} ${id} ${number}`;

/** None once there are too few, unless it is his own order that has set them aside. */
export const numberOf = ({ product: { id }, stock }: Goods) =>
  chosen.value?.id === id && (chosen.value.number <= stock || hasBegun(wishFor(chosen.value)))
    ? chosen.value.number
    : 0;

/** One step up or down. Whatever else was chosen is so no more. */
function step(goods: Goods, isUp: boolean, least: number): void {
  const { product, stock } = goods;
  const number = numberOf(goods);
  const next = (isUp ? above : below)(number, least);
  const isTooMuch = isUp && next > stock;
  if (isTooMuch) toast(`最大数量不能超过${stock}`, 1000);
  const kept = isTooMuch ? number : next;
  chosen.value = kept ? { id: product.id, number: kept } : null;
}

/** A product of a cloud store, or for one, and what can be done with it. */
export const GoodsRow = ({
  of,
  held,
  children,
}: {
  of: Goods;
  /** What the number of pieces is called. */
  held: string;
  children?: ComponentChildren;
}) => {
  const { product, stock } = of;
  const { productShopMoney: price, productIntegral: packets } = product;
  return (
    <li class={numberOf(of) ? 'chosen' : ''}>
      <Thumbnail src={product.productCoverImage} size={88} />
      <h2 class="one-line">{shownText(product.productName)}</h2>
      <p class="remarks one-line">{shownText(product.productRemarks)}</p>
      <div class="what">
        <Price amount={priceOf({ price, packets })} />
        <span class="held">
          {held}：{stock}件
        </span>
      </div>
      {children}
    </li>
  );
};

export const GoodsStepper = ({ of, least }: { of: Goods; least: number }) => {
  const number = numberOf(of);
  return <Stepper number={number} least={0} set={(next) => step(of, next > number, least)} />;
};
