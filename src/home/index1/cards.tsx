import { calc_discount, dcmSub, is_show_paynumber, roundFixed } from 'shell';
import type { Product } from '../../ui/goods/goods';
import { GoodsCard } from '../../ui/goods/goods-card';
import {
  isOfKind,
  type PageModule,
  readList,
  type ShownProduct,
  withOneIconGrid,
} from '../../ui/modules/content';
import type { ModuleLook } from '../../ui/modules/modules';
import { type Form, flashSale, listFlows, seckill, strip, waterfalls } from '../../ui/modules/product-lists';

/** What a card says of a product's price: the member's, whatever red packets he could spend. */
const withoutPackets = <Goods extends Product>(product: Goods): Goods => ({
  ...product,
  is_designat: 0,
  product_integral: 0,
});

/** In the feeds, remarks stand only where there is a row for each product. */
export const ofFeed = (product: Product, layout: 'row' | 'grid'): Product => ({
  ...withoutPackets(product),
  product_remarks: layout === 'row' ? product.product_remarks : '',
});

const priced = (form: Form): Form => ({
  ...form,
  row: (product, place) => form.row(withoutPackets(product), place),
});

const waterfall: Form = {
  list: 'goods-grid',
  row: (product, place) => <PacketCard key={product.id} product={product} place={place} />,
};

export const look: ModuleLook = {
  strip: priced(strip),
  listFlows: listFlows.map(priced),
  waterfalls: [waterfall, ...waterfalls.slice(1).map(priced)],
  flashSale: priced(flashSale),
  seckill: priced(seckill),
  isAtOnce: true,
};

/** Tells what a product costs with red packets in a line of its own, and what it costs elsewhere. */
function PacketCard({ product, place }: { product: ShownProduct; place?: number }) {
  const line = packetsText(product);
  const count = Number(product.product_saless ?? 0);
  // The line has no room for five digits.
  const many = count < 10_000 ? count : `${Math.floor(count / 10_000)}万+`;
  const buyers = is_show_paynumber.value === 1 ? ` ${many}人付款` : '';
  const shown = { ...product, product_cover_image: product.coverImage || product.product_cover_image };
  return (
    <GoodsCard
      product={{ ...withoutPackets(shown), product_remarks: '' }}
      place={place}
      struck={Boolean(line)}
      note={line && line + buyers}
    />
  );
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
