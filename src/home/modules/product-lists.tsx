import './product-lists.css';
import { type Signal, useSignal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import { ask, filter_data, goTo, ignoreRefusal } from 'shell';
import type { FlashSaleProduct } from '../../catalogue/records';
import { FlashSaleCard, GoodsCard, GoodsName, StruckPrice } from '../../ui/goods-card';
import { cardPrice } from '../../ui/goods-price';
import { Picture } from '../../ui/picture';
import { Price } from '../../ui/price';
import { type ChosenProduct, inChosenOrder, readChosen, readFields, type ShownProduct } from './content';

/** How a list of products looks: the class of the list, and what stands for each product. */
interface Form {
  list: string;
  row: (product: ShownProduct) => ComponentChild;
  /** The stock and the time that a sale shows are asked for again and again. */
  isLive?: true;
}

/** A card shows the picture that the operator chose; strips and sales show the product's cover. */
const chosenPicture = (product: ShownProduct) => ({
  ...product,
  product_cover_image: product.coverImage || product.product_cover_image,
});

export const strip: Form = { list: 'strip', row: (product) => <StripItem key={product.id} {...product} /> };

export const flashSale: Form = {
  list: 'goods-rows',
  row: (product) => (
    <GoodsCard
      key={product.id}
      product={product}
      layout="row"
      packets={Number(product.is_designat) === 1}
      struck
      action="马上抢"
    />
  ),
};

export const seckill: Form = {
  list: 'goods-rows',
  row: (product) => <FlashSaleCard key={product.id} product={product} />,
  isLive: true,
};

/** The forms of a list flow and of a waterfall, by the `ratio` that the operator chose. */
export const listFlows: Record<string, Form | undefined> = {
  1: {
    list: 'goods-rows',
    row: (product) => <GoodsCard key={product.id} product={chosenPicture(product)} layout="row" />,
  },
  2: { list: 'showcases', row: (product) => <Showcase key={product.id} {...product} /> },
  3: { list: 'goods-rows', row: (product) => <BigCard key={product.id} {...product} /> },
};

export const waterfalls: Record<string, Form | undefined> = {
  1: {
    list: 'goods-grid',
    row: (product) => <GoodsCard key={product.id} product={chosenPicture(product)} />,
  },
  2: { list: 'goods-grid', row: (product) => <CentredCard key={product.id} {...product} /> },
};

export function ProductList({ content, form }: { content: string; form: Form }) {
  const fields = readFields(content);
  return fields ? <ChosenProducts chosen={readChosen(fields)} form={form} /> : null;
}

/** Of a list that can have several forms, the one that the operator chose. */
export function ProductsByRatio({
  content,
  forms,
}: {
  content: string;
  forms: Record<string, Form | undefined>;
}) {
  const form = forms[String(readFields(content)?.ratio || 1)];
  return form ? <ProductList content={content} form={form} /> : null;
}

function ChosenProducts({ chosen, form }: { chosen: ChosenProduct[]; form: Form }) {
  const products = useSignal<ShownProduct[] | null>(null);
  useLayoutEffect(() => keepProducts(products, chosen, form.isLive), []);

  if (!products.value) return <Waiting list={form.list} count={chosen.length} />;
  return products.value.length ? <ul class={form.list}>{products.value.map(form.row)}</ul> : null;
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

/** Fetches the products; those of a sale again a second after each answer, as long as somebody is looking. */
function keepProducts(products: Signal<ShownProduct[] | null>, chosen: ChosenProduct[], isLive?: true) {
  let timer = 0;
  let isOver = false;
  const refresh = async () => {
    if (!products.value || !document.hidden) {
      const found = await get_product_list(chosen).catch(ignoreRefusal);
      if (found) products.value = found;
      // Without an answer the place closes. A sale keeps its last rows.
      products.value ??= [];
    }
    if (isLive && !isOver) timer = window.setTimeout(refresh, 1000);
  };
  refresh();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}

/** The products of a module as they are now; undefined when the mall has none of them. */
async function get_product_list(chosen: ChosenProduct[]): Promise<ShownProduct[] | undefined> {
  const id = chosen.map((product) => product.id).join(',');
  const found = await ask<FlashSaleProduct[] | null>('common/find_product_list', { id });
  return found?.length ? inChosenOrder(filter_data(found), chosen) : undefined;
}

const openProduct = (id: number) => goTo(`goodDetails?id=${id}`);

function StripItem(product: ShownProduct) {
  return (
    <li>
      <button type="button" onClick={() => openProduct(product.id)}>
        <Picture src={product.product_cover_image} width={125} height={125} />
        <GoodsName product={{ ...product, is_self: 0 }} />
        <Price amount={cardPrice(product)} />
        <s class="struck-price">{Number(product.product_market_money).toFixed(2)}元</s>
      </button>
    </li>
  );
}

/** The picture and the text share the row; from row to row they change sides. */
function Showcase(product: ShownProduct) {
  return (
    <li class="showcase">
      <button type="button" onClick={() => openProduct(product.id)}>
        <Picture src={chosenPicture(product).product_cover_image} width={176} height={176} />
        <span>
          <h3 class="two-lines">{product.product_name}</h3>
          <span class="remark two-lines">{product.product_remarks}</span>
          <Price amount={cardPrice(product)} />
          <b class="button">立即抢购</b>
        </span>
      </button>
    </li>
  );
}

function BigCard(product: ShownProduct) {
  return (
    <li class="big-card">
      <button type="button" onClick={() => openProduct(product.id)}>
        <Picture src={chosenPicture(product).product_cover_image} width={351} height={200} />
        <span class="line">
          <h3 class="two-lines">{product.product_name}</h3>
          <small class="buyers">
            <b>{product.product_saless}</b>
            购买人数
          </small>
        </span>
        <span class="line">
          <span>
            <Price amount={cardPrice(product)} />
            <StruckPrice of={product} />
          </span>
          <b class="button">立即购买</b>
        </span>
      </button>
    </li>
  );
}

function CentredCard(product: ShownProduct) {
  return (
    <li class="goods-card centred">
      <button type="button" onClick={() => openProduct(product.id)}>
        <Picture src={chosenPicture(product).product_cover_image} width={172} height={172} />
        <span class="about">
          <h3>{product.product_name}</h3>
          <span class="remark">{product.product_remarks}</span>
          <Price amount={cardPrice(product)} />
          <b class="button">立即抢购</b>
        </span>
      </button>
    </li>
  );
}
