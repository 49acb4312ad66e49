import './cards.css';
import { calc_discount, dcmSub, is_show_paynumber, roundFixed } from 'shell';
import type { Product } from '../../ui/goods/goods';
import { GoodsCard } from '../../ui/goods/goods-card';
import { isOfKind, type PageModule, readList, withOneIconGrid } from '../../ui/modules/content';
import type { ModuleLook } from '../../ui/modules/modules';
import {
  chosenPicture,
  type Form,
  listFlows,
  SaleItem,
  seckill,
  strip,
  waterfalls,
} from '../../ui/modules/product-lists';

/** What a card says of a product's price: the member's, whatever red packets he could spend. */
const withoutPackets = <Goods extends Product>(product: Goods): Goods => ({
  ...product,
  is_designat: 0,
  product_integral: 0,
});

/** The mark of the mall's own goods has a line of its own here, beside the price. */
const selfRunApart = <Goods extends Product>(product: Goods) => ({
  product: withoutPackets(product),
  isMarked: false,
  note: Number(product.is_self) === 1 && <i class="self-run">自营</i>,
});

/** In the feeds, remarks stand only where there is a row for each product. */
export function ofFeed(product: Product, layout: 'row' | 'grid') {
  const product_remarks = layout === 'row' ? product.product_remarks : '';
  return selfRunApart({ ...product, product_remarks });
}

/** The pictures of cards wait until one comes near them. */
const priced = (form: Form): Form => ({ ...form, row: (product) => form.row(withoutPackets(product)) });

const listFlow: Form = {
  list: 'goods-rows',
  row: (product) => (
    <GoodsCard key={product.id} {...selfRunApart(chosenPicture(product))} layout="row" packets={false} />
  ),
};

const waterfall: Form = {
  list: 'goods-grid',
  row: (product) => <WaterfallCard key={product.id} product={chosenPicture(product)} />,
};

export const look: ModuleLook = {
  strip: { ...strip, row: (product) => strip.row(withoutPackets(product), 0) },
  listFlows: [listFlow, ...listFlows.slice(1).map(priced)],
  waterfalls: [waterfall, ...waterfalls.slice(1).map(priced)],
  flashSale: {
    list: 'goods-rows',
    row: (product) => <SaleItem key={product.id} {...selfRunApart(product)} cover={165} />,
    sale: 'timed',
  },
  seckill: priced(seckill),
  isAtOnce: true,
};

/** Pictures of goods come up softly. */
function comeUp({ target }: Event): void {
  if (target instanceof HTMLImageElement && target.closest('.goods-card, .showcase, .big-card'))
    target.animate?.([{ opacity: 0 }, { opacity: 1 }], 500);
}
document.addEventListener('load', comeUp, true);

/** Tells what a product costs with red packets in a line of its own, and what it costs elsewhere. */
function WaterfallCard({ product }: { product: Product }) {
  const card = selfRunApart({ ...product, product_remarks: '' });
  const line = packetsText(product);
  if (!line) return <GoodsCard {...card} />;
  const count = Number(product.product_saless ?? 0);
  // The line has no room for five digits.
  const many = count < 10_000 ? count : `${Math.floor(count / 10_000)}万+`;
  const buyers = is_show_paynumber.value === 1 ? ` ${many}人付款` : '';
  return <GoodsCard {...card} struck note={line + buyers} />;
}

/** "￥89.5+10红包"; nothing for a product without red packets. */
export function packetsText({ product_shop_money, discount_type, product_integral }: Product): string {
  if (!(Number(product_integral) > 0)) return '';
  const rest = Math.max(dcmSub(calc_discount(product_shop_money, discount_type || 1), product_integral), 0);
  return `￥${Number.isInteger(rest) ? rest : roundFixed(rest, 1).toFixed(1)}+${product_integral}红包`;
}

/** Adverts follow on one another without a space, and a row of tiles has three with their titles. */
export const arrange = (modules: PageModule[]): PageModule[] =>
  withOneIconGrid(modules).map((module) => {
    if (isOfKind(20)(module))
      return withItems(module, (items) => items.map((item) => ({ ...item, inputMargin: '' })));
    if (isOfKind(11)(module))
      return withItems(module, (items) => items.slice(0, 3).map((item) => ({ ...item, showtitle: '1' })));
    return module;
  });

function withItems(module: PageModule, change: (items: object[]) => object[]): PageModule {
  const elements = readList(module.content).map((items) => (Array.isArray(items) ? change(items) : items));
  return { ...module, content: JSON.stringify(elements) };
}
