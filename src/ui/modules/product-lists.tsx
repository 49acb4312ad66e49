import './product-lists.css';
import type { ComponentChild, ComponentProps, RefObject } from 'preact';
import { useContext, useLayoutEffect, useMemo, useRef } from 'preact/hooks';
import { askList, filter_data, ignoreRefusal } from 'shell';
import { nextChange } from '../goods/flash-sale';
import type { FlashSaleProduct } from '../goods/goods';
import { FlashSaleCard, GoodsCard, GoodsName } from '../goods/goods-card';
import { cardPrice } from '../goods/goods-price';
import { Price } from '../goods/price';
import { openProduct } from '../goods/tapped';
import { moves } from '../moves';
import { Picture } from '../pictures/picture';
import { Missing, type Needed, needed } from '../waiting/needed';
import { type ChosenProduct, inChosenOrder, readChosen, readFields, type ShownProduct } from './content';
import { Turn } from './target';

/** How a list of products looks: the class of the list, and what stands for each product. */
export interface Form {
  list: string;
  /** `place` is given to those that one sees first, whose pictures load at once. */
  row: (product: ShownProduct, place?: number) => ComponentChild;
  /**
   * When the goods of a sale are asked for again: `live` ones every second, since they show what is left, `timed` ones
   * when a sale among them begins or ends.
   */
  sale?: 'live' | 'timed';
}

/** More products of a list do not fit on the screen of a phone. */
const seenFirst = 4;

/** A card shows the picture that the operator chose; strips and sales show the product's cover. */
export const chosenPicture = (product: ShownProduct) => ({
  ...product,
  product_cover_image: product.coverImage || product.product_cover_image,
});

export const strip: Form = {
  list: 'strip',
  row: (product, place) => <StripItem key={product.id} product={product} place={place} />,
};

/** Beside the goods of sales it may hold others, which can always be had. */
export const flashSale: Form = {
  list: 'goods-rows',
  row: (product, place) => <SaleItem key={product.id} product={product} place={place} />,
  sale: 'timed',
};

export function SaleItem({
  product,
  ...options
}: { product: ShownProduct } & Pick<
  ComponentProps<typeof FlashSaleCard>,
  'place' | 'note' | 'cover' | 'isMarked'
>) {
  if (isInSale(product)) return <FlashSaleCard {...options} product={product} action="马上抢" />;
  const packets = Number(product.is_designat) === 1;
  return <GoodsCard {...options} product={product} layout="row" packets={packets} struck action="马上抢" />;
}

const isInSale = ({ qg_end_time }: FlashSaleProduct) => Number(qg_end_time) > 0;

export const seckill: Form = {
  list: 'goods-rows',
  row: (product, place) => <FlashSaleCard key={product.id} product={product} place={place} />,
  sale: 'live',
};

/** The forms of a list flow and of a waterfall. The operator chooses one by its number, the `ratio`. */
export const listFlows: Form[] = [
  {
    list: 'goods-rows',
    row: (product, place) => (
      <GoodsCard key={product.id} product={chosenPicture(product)} place={place} layout="row" />
    ),
  },
  {
    list: 'showcases',
    row: (product, place) => <Showcase key={product.id} product={product} place={place} />,
  },
  {
    list: 'goods-rows',
    row: (product, place) => <BigCard key={product.id} product={product} place={place} />,
  },
];

export const waterfalls: Form[] = [
  {
    list: 'goods-grid',
    row: (product, place) => <GoodsCard key={product.id} product={chosenPicture(product)} place={place} />,
  },
  {
    list: 'goods-grid',
    row: (product, place) => <CentredCard key={product.id} product={product} place={place} />,
  },
];

export function ProductList({ content, form }: { content: string; form: Form }) {
  const fields = readFields(content);
  return fields ? <ChosenProducts chosen={readChosen(fields)} form={form} /> : null;
}

/** Of a list that can have several forms, the one that the operator chose. One that is not known here is as the first. */
export function ProductsByRatio({ content, forms }: { content: string; forms: Form[] }) {
  const form = forms[Number(readFields(content)?.ratio) - 1] ?? forms[0];
  return form && <ProductList content={content} form={form} />;
}

function ChosenProducts({ chosen, form }: { chosen: ChosenProduct[]; form: Form }) {
  const products = useMemo(() => get_product_list(chosen), []);
  const list = useRef<HTMLUListElement>(null);
  useLayoutEffect(() => {
    products.ask().catch(ignoreRefusal);
    return form.sale && followSale(products, form.sale, list);
  }, []);

  const isSeenFirst = useContext(Turn) !== 'later';
  const found = products.answer.value;
  // Another place has other goods.
  const shown = useMemo(() => found && inChosenOrder(filter_data(found), chosen), [found, moves.value]);
  if (!shown)
    return products.isMissing.value ? (
      <Missing of={products} />
    ) : (
      <Waiting list={form.list} count={chosen.length} />
    );
  if (!shown.length) return null;
  return (
    <ul class={form.list} ref={list}>
      {shown.map((product, place) => form.row(product, isSeenFirst && place < seenFirst ? place : undefined))}
    </ul>
  );
}

/** Keeps the place of the products until they are there, so that nothing below them jumps. */
function Waiting({ list, count }: { list: string; count: number }) {
  return (
    <ul class={`${list} waiting`} aria-hidden="true">
      {Array.from({ length: count }, (_, place) => (
        <li key={place} />
      ))}
    </ul>
  );
}

/** The products of a module as they are now. When the mall has none of them any more, the last ones stay. */
function get_product_list(chosen: ChosenProduct[]): Needed<FlashSaleProduct[]> {
  const id = chosen.map((product) => product.id).join();
  const products: Needed<FlashSaleProduct[]> = needed(async () => {
    const found = await askList<FlashSaleProduct>('common/find_product_list', { id });
    return found.length ? found : (products.answer.value ?? []);
  });
  return products;
}

/**
 * Asks for the goods of a sale again, one question at a time, as long as somebody is looking. When the mall is busy, as
 * it is when a sale begins, it goes on until there is an answer.
 */
function followSale(
  { answer, isMissing, ask }: Needed<FlashSaleProduct[]>,
  how: 'live' | 'timed',
  list: RefObject<HTMLUListElement | null>,
) {
  let known = Date.now();
  const hasChanged = (product: FlashSaleProduct) => {
    const change = nextChange(product, known);
    return change !== undefined && change <= Date.now();
  };
  const look = async () => {
    const isDue = how === 'live' || !answer.value || answer.value.some(hasChanged);
    if (!isDue || document.hidden || !isInSight(list.current)) return;
    const asked = Date.now();
    await ask().catch(ignoreRefusal);
    if (!isMissing.value) known = asked;
  };
  const timer = setInterval(look, 1000);
  return () => clearInterval(timer);
}

/** What is not there yet counts as if it were. */
function isInSight(element: Element | null): boolean {
  if (!element) return true;
  const { top, right, bottom, left } = element.getBoundingClientRect();
  return bottom > 0 && top < innerHeight && right > 0 && left < innerWidth;
}

interface CardProps {
  product: ShownProduct;
  place?: number;
}

function StripItem({ product, place }: CardProps) {
  return (
    <li>
      <button type="button" onClick={(tap) => openProduct(tap, product)}>
        <Picture src={product.product_cover_image} width={125} height={125} isUrgent={place !== undefined} />
        <GoodsName product={product} isMarked={false} />
        <Price amount={cardPrice(product)} struck={product.product_market_money} />
      </button>
    </li>
  );
}

/** The picture and the text share the row; from row to row they change sides. */
function Showcase({ product, place }: CardProps) {
  return (
    <li class="showcase">
      <button type="button" onClick={(tap) => openProduct(tap, product)}>
        <Picture
          src={chosenPicture(product).product_cover_image}
          width={176}
          height={176}
          isUrgent={place !== undefined}
        />
        <span>
          <b class="name two-lines">{product.product_name}</b>
          <span class="remark two-lines">{product.product_remarks}</span>
          <Price amount={cardPrice(product)} />
          <b class="button soft">立即抢购</b>
        </span>
      </button>
    </li>
  );
}

function BigCard({ product, place }: CardProps) {
  return (
    <li class="big-card">
      <button type="button" onClick={(tap) => openProduct(tap, product)}>
        <Picture
          src={chosenPicture(product).product_cover_image}
          width={351}
          height={200}
          isUrgent={place !== undefined}
        />
        <span class="line">
          <b class="name two-lines">{product.product_name}</b>
          <small class="buyers">
            <b>{product.product_saless}</b>
            购买人数
          </small>
        </span>
        <span class="line">
          <Price amount={cardPrice(product)} struck={product.product_market_money} />
          <b class="button soft">立即购买</b>
        </span>
      </button>
    </li>
  );
}

function CentredCard({ product, place }: CardProps) {
  return (
    <li class="goods-card centred">
      <button type="button" onClick={(tap) => openProduct(tap, product)}>
        <Picture
          src={chosenPicture(product).product_cover_image}
          width={172}
          height={172}
          isUrgent={place !== undefined}
        />
        <span class="about">
          <b class="name">{product.product_name}</b>
          <span class="remark">{product.product_remarks}</span>
          <Price amount={cardPrice(product)} />
          <b class="button soft">立即抢购</b>
        </span>
      </button>
    </li>
  );
}
