/*
 * Draws the row that opens the choice of specifications and the sheet in which the choice is made.
 * Neither keeps state of its own: they read the shared signals for product, chosen values, amount
 * and purpose, and draw again when one changes. A tap on a value goes to `chooseRaiseAttr`, and
 * the new choice then changes price, picture, stock and pressed buttons together. The buttons at
 * the foot hand over to `find_hasChoose`, which checks the choice before it buys. Until
 * `goodDetails` holds a product, the sheet draws nothing.
 */
import './panel.css';
import { cardPrice } from '../../ui/goods/goods-price';
import { Price } from '../../ui/goods/price';
import { Sheet } from '../../ui/over/sheet';
import { Picture } from '../../ui/pictures/picture';
import type { ProductDetail } from '../records';
import { isSoldOut, type Specification } from '../specifications';
import { addAmount, isAllThereIs, showAmount, subAmount } from './amount';
import {
  chooseRaiseAttr,
  goodImages,
  goodUnitPrice,
  raiseAttributes,
  raiseObj,
  shownImage,
  stock,
  unChooseArr,
} from './chosen-values';
import { goodDetails, hindrance } from './product';
import { find_hasChoose, isBuying, isChoosing, type Purpose, purpose, toCheckAttr } from './purchase';
import { showToppic } from './viewer';

/** What is chosen so far, or what there is to choose. It opens the choice. */
export function ChoiceRow() {
  const names = raiseAttributes.value.map(({ name }) => `${name} `).join('');
  const values = [...raiseObj.value.values()].map(({ value }) => value).join(' / ');
  // Without specifications `values` is empty and falls out, so no separator leads the text: “2 件”
  // there, but “红 / L · 2 件” where two values are chosen.
  const chosen = [values, `${showAmount.value} 件`].filter(Boolean).join(' · ');
  return (
    <button type="button" class="cell go" onClick={toCheckAttr}>
      <span>规格</span>
      <b class="one-line">{unChooseArr.value.length ? `选择 ${names}` : `已选：${chosen}`}</b>
    </button>
  );
}

/**
 * The panel in which the shopper says what exactly he wants, and how much of it. It shows what one piece costs him,
 * unless a page counts in another way, which may need a note.
 */
export function ChoicePanel({
  price,
  note,
}: {
  /**
   * A function rather than a text: it is called while the panel draws, so the signals that it
   * reads make the panel draw again.
   */
  price?: () => string;
  note?: (product: ProductDetail) => string;
}) {
  const product = goodDetails.value;
  if (!product) return null;
  const { product_name, product_limit } = product;
  const isComplete = !unChooseArr.value.length;
  // What is false, empty or undefined falls out before joining. The stock waits for a complete
  // choice, because until then `stock` counts the whole product. A limit of 0 is not shown.
  const facts = [
    note?.(product),
    isComplete && `库存 ${stock.value.count} 件`,
    product_limit > 0 && `每人限购 ${product_limit} 件`,
  ].filter(Boolean);
  // The amount buttons are locked while a purchase runs, because `isxg` reads `showAmount` only
  // after `mayBuy` has answered. A hindrance takes the place of the purpose buttons.
  return (
    <Sheet isOpen={isChoosing} title="选择规格" class="choice">
      <div class="chosen">
        <button type="button" aria-label="查看大图" onClick={showToppic}>
          <Picture src={goodImages.value[shownImage.value]?.image ?? ''} width={100} height={100} />
        </button>
        <div>
          <h2 class="two-lines">{product_name}</h2>
          <Price amount={price?.() ?? cardPrice(product, goodUnitPrice.value)} />
          {facts.length > 0 && <span class="facts">{facts.join(' · ')}</span>}
        </div>
      </div>
      {raiseAttributes.value.map((specification) => (
        <Values key={specification.name} of={specification} />
      ))}
      <fieldset class="amount">
        <legend>
          <span>数量</span>
        </legend>
        <button
          type="button"
          aria-label="减少"
          disabled={showAmount.value === 1 || isBuying.value}
          onClick={subAmount}
        >
          −
        </button>
        <output>{showAmount.value}</output>
        <button
          type="button"
          aria-label="增加"
          disabled={isAllThereIs.value || isBuying.value}
          onClick={addAmount}
        >
          +
        </button>
      </fieldset>
      <footer>{hindrance.value || <PurposeButtons />}</footer>
    </Sheet>
  );
}

/**
 * The pressed value is found by the specification's name and then by id, while `isSoldOut` gets
 * the value's text. A tap on the pressed value takes the choice back.
 */
function Values({ of: specification }: { of: Specification }) {
  const rows = goodDetails.value?.productAttributeStock ?? [];
  const { name, values } = specification;
  return (
    <fieldset class="values">
      <legend>
        <span>{name}</span>
      </legend>
      {values.map((value) => (
        <button
          key={value.id}
          type="button"
          aria-pressed={raiseObj.value.get(name)?.id === value.id}
          disabled={isSoldOut(rows, name, value.value)}
          onClick={() => chooseRaiseAttr(specification, value)}
        >
          {value.value}
        </button>
      ))}
    </fieldset>
  );
}

/** Both ways to go on, or the one for which the panel was opened. */
function PurposeButtons() {
  // With a purpose set, one button confirms just that one; with null both are offered. Either way
  // the tap passes 1, so an incomplete choice ends in a toast.
  const labels: [Purpose, string][] = purpose.value
    ? [[purpose.value, '确定']]
    : [
        ['addShoppingCart', '加入购物车'],
        ['immediatelyBuy', '立即购买'],
      ];
  return (
    <div class="purposes">
      {labels.map(([type, label]) => (
        <button
          key={type}
          type="button"
          class="button"
          aria-busy={isBuying.value}
          onClick={() => find_hasChoose(type, 1)}
        >
          {label}
        </button>
      ))}
    </div>
  );
}
