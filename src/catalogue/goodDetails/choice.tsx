/*
 * Lets the shopper choose specifications and an amount, and look at the pictures in full screen.
 * The choice itself lives in signals from the purchase module: taps on values and amounts call its
 * functions, and the row, the panel and the buttons redraw from what those signals then hold. The
 * viewer has state of its own, `viewed`, which the panel's picture sets and closing resets to
 * null.
 */
import './choice.css';
import { signal, useSignal } from '@preact/signals';
import { newFormatPrice } from 'shell';
import { Carousel } from '../../ui/carousel';
import { Picture } from '../../ui/picture';
import { Price } from '../../ui/price';
import { Sheet } from '../../ui/sheet';
import { isSoldOut, type Specification, stockOf } from '../specifications';
import { goodDetails, hindrance } from './product';
import {
  addAmount,
  chooseRaiseAttr,
  find_hasChoose,
  goodImages,
  goodUnitPrice,
  isBuying,
  isChoosing,
  type Purpose,
  purpose,
  raiseAttributes,
  raiseObj,
  showAmount,
  shownImage,
  subAmount,
  toCheckAttr,
  unChooseArr,
} from './purchase';

/**
 * The values stand in the order in which the Map holds its keys. A choice of 红 and then L gives '红
 * / L'.
 */
const chosenValues = () => [...raiseObj.value.values()].map(({ value }) => value).join(' / ');

/** What is chosen so far, or what there is to choose. It opens the choice. */
export function ChoiceRow() {
  // An empty unChooseArr means that nothing is left to choose. Until then the row lists the names
  // of all specifications, not just of those still open.
  const isComplete = !unChooseArr.value.length;
  const names = raiseAttributes.value.map(({ name }) => `${name} `).join('');
  return (
    <button type="button" class="cell go" onClick={toCheckAttr}>
      <span>规格</span>
      <b class="one-line">{isComplete ? `已选：${chosenValues()}` : `选择 ${names}`}</b>
    </button>
  );
}

/** The panel in which the shopper says what exactly he wants, and how much of it. */
export function ChoicePanel() {
  const product = goodDetails.value;
  if (!product) return null;
  const { product_name, discount_type, product_integral, is_designat, product_limit } = product;
  const isComplete = !unChooseArr.value.length;
  // Stock is worked out for an unfinished choice too, but it is shown only once the choice is
  // complete.
  const { count } = stockOf(product.productAttributeStock, raiseObj.value);
  // Number lets a limit that comes as text be compared. Zero, or a text that is no number, fails
  // the `> 0` test and shows no limit.
  const limit = Number(product_limit);
  // Facts that do not apply are `false` here and are filtered out, so the separator stands only
  // between real ones: '库存 12 件 · 每人限购 2 件', or just one of the two.
  const facts = [isComplete && `库存 ${count} 件`, limit > 0 && `每人限购 ${limit} 件`].filter(Boolean);
  return (
    <Sheet isOpen={isChoosing} title="选择规格" class="choice">
      <div class="chosen">
        <button type="button" aria-label="查看大图" onClick={showToppic}>
          <Picture src={goodImages.value[shownImage.value]?.image ?? ''} width={100} height={100} />
        </button>
        <div>
          <h3 class="two-lines">{product_name}</h3>
          <Price amount={newFormatPrice(goodUnitPrice.value, discount_type, product_integral, is_designat)} />
          {facts.length > 0 && <span class="facts">{facts.join(' · ')}</span>}
        </div>
      </div>
      {raiseAttributes.value.map((specification) => (
        <Values key={specification.name} of={specification} />
      ))}
      <div class="amount">
        <h4>数量</h4>
        <button type="button" aria-label="减少" disabled={showAmount.value === 1} onClick={subAmount}>
          −
        </button>
        <output>{showAmount.value}</output>
        <button type="button" aria-label="增加" onClick={addAmount}>
          +
        </button>
      </div>
      <footer>{hindrance.value || <PurposeButtons />}</footer>
    </Sheet>
  );
}

/**
 * Whether a value is disabled is asked with the whole choice so far, so choosing in one
 * specification can change what another offers. A value is marked as pressed by its id, under the
 * name of its specification.
 */
function Values({ of: specification }: { of: Specification }) {
  const stock = goodDetails.value?.productAttributeStock ?? [];
  const { name, values } = specification;
  return (
    <fieldset>
      <legend>{name}</legend>
      {values.map((value) => (
        <button
          key={value.id}
          type="button"
          aria-pressed={raiseObj.value.get(name)?.id === value.id}
          disabled={isSoldOut(stock, raiseObj.value, name, value.value)}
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
  // A purpose that is already set leaves a single button to confirm it; without one the shopper
  // still has to say which way he wants.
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

/** The place of the picture in the full-screen viewer, while that is open. */
const viewed = signal<number | null>(null);

/**
 * Copies the place at the moment of the tap. Paging in the viewer does not write back to
 * shownImage, so the panel keeps its picture.
 */
function showToppic(): void {
  viewed.value = shownImage.value;
}

export function Viewer() {
  const start = viewed.value;
  // The test is against null because 0 is a valid place, that of the first picture.
  if (start === null) return null;
  return <OpenViewer start={start} />;
}

/**
 * This is a component apart because useSignal takes its start value only on mounting. Closing
 * unmounts it, so the next opening begins at the picture shown then and not at the one last
 * viewed.
 */
function OpenViewer({ start }: { start: number }) {
  const place = useSignal(start);
  const close = () => {
    viewed.value = null;
  };
  return (
    <div class="goods-viewer" role="dialog" aria-modal="true" aria-label="商品图片">
      <button type="button" class="backdrop" aria-label="关闭大图" onClick={close} />
      <Carousel
        every={0}
        start={start}
        label="商品图片"
        onChange={(next) => {
          // Keeps the counter below in step with the carousel. Places count from zero, so place 2
          // of five pictures reads '3/5'.
          place.value = next;
        }}
      >
        {goodImages.value.map(({ id, image }) => (
          <button key={id} type="button" onClick={close}>
            <Picture src={image} width={375} height={375} />
          </button>
        ))}
      </Carousel>
      <p>{`${place.value + 1}/${goodImages.value.length}`}</p>
    </div>
  );
}
