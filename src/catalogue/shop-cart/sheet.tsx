/*
 * Draws the shop cart's sheet, along with the total, checkout button and icon that the bar at the
 * foot of the page shows too. What they show is read from the cart's signals: a step on a line
 * goes to `setNumber`, which changes `lines`, and the rows and the total follow from that. The
 * only state kept here is whether the sheet is open.
 */
import './sheet.css';
import { signal } from '@preact/signals';
import { asMember } from 'shell';
import { specificationText } from '../../checkout/cart';
import { Stepper } from '../../ui/forms/stepper';
import { Price } from '../../ui/goods/price';
import { openProduct } from '../../ui/goods/tapped';
import { Sheet } from '../../ui/over/sheet';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { Missing } from '../../ui/waiting/needed';
import { checkout, lines, mid, type ShopLine, setNumber, shopCart, total } from './cart';
import { memberPrice } from './member-price';

/**
 * The cart bar writes this too: its second tap opens the sheet, and it closes the sheet a second
 * after the last line has gone.
 */
export const isCartOpen = signal(false);

/** Opens the shop's cart, for a guest once he has signed in. */
export const showCart = () =>
  asMember({ name: 'showCart' }, () => {
    isCartOpen.value = true;
  });

/** What the member has in the cart of a nearby shop. */
export const CartSheet = () => (
  <Sheet isOpen={isCartOpen} title="购物车" class="shop-cart">
    <p class="promise">用心做产品，一心为客户！</p>
    <Lines />
    <footer>
      <Total />
      <CheckoutButton />
    </footer>
  </Sheet>
);

function Lines() {
  // Goods that are known come before `isMissing`, so they stay in sight whatever became of a later
  // question to the mall.
  if (lines.value.length)
    return (
      <ul>
        {lines.value.map((line) => (
          <Line key={`${line.row.product_id} ${line.row.attribute}`} line={line} />
        ))}
      </ul>
    );
  if (shopCart.isMissing.value) return <Missing of={shopCart} />;
  return (
    <div class="no-lines">
      <CartIcon />
      购物车空空如也~
    </div>
  );
}

/**
 * The stepper goes down to 0, and `lines` then drops the row before the mall has answered. A cart
 * row has an `id` of its own, so the product's takes its place when the product is opened.
 */
function Line({ line: { row, wanted } }: { line: ShopLine }) {
  const specification = specificationText(row.attribute);
  return (
    <li>
      <button type="button" onClick={(tap) => openProduct(tap, { ...row, id: row.product_id }, mid.value)}>
        <Thumbnail src={row.product_cover_image} size={64} />
        <span>
          <b class="two-lines">{row.product_name}</b>
          {specification && <small>{specification}</small>}
          <Price amount={Number(row.single_money)} />
        </span>
      </button>
      <Stepper
        least={0}
        number={wanted}
        set={(number) => asMember({ name: 'showCart' }, () => setNumber(row, number))}
      />
    </li>
  );
}

export function Total() {
  // The rows hold the number that the mall knows, so the wanted one replaces it first: with 2
  // saved and 3 wanted, the member price is for 3, just as `total` is.
  const own = memberPrice(lines.value.map(({ row, wanted }) => ({ ...row, product_number: wanted })));
  return (
    <span class="total">
      总计：
      <Price amount={total.value} />
      {own && <small class="own">{own}</small>}
      <small>支持自取 | 送货上门</small>
    </span>
  );
}

export const CheckoutButton = () => (
  <button type="button" class="button" aria-busy={checkout.isBusy.value} onClick={() => checkout()}>
    去结算
  </button>
);

export const CartIcon = () => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d="M5 8h14l-1 11H6zM9 8a3 3 0 0 1 6 0" />
  </svg>
);
