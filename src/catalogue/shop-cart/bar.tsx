import './bar.css';
import { effect, signal } from '@preact/signals';
import { lines } from './cart';
import { CartIcon, CheckoutButton, isCartOpen, Total } from './sheet';

const isWide = signal(false);

/** Makes room for the goods: only the cart itself stays in sight. */
export function collapse(): void {
  isWide.value = false;
}

function expand(): void {
  isWide.value = true;
}

/** Who has put everything back finds himself in the shop again. */
let before = 0;
effect(() => {
  const number = lines.value.length;
  const close = () => {
    if (!lines.value.length) isCartOpen.value = false;
  };
  if (before && !number) setTimeout(close, 1000);
  before = number;
});

/** The shop's cart at the foot of its page. The first tap on it shows what it comes to, the next one what is in it. */
export function CartBar() {
  const number = lines.value.length;
  const open = () => {
    if (isWide.value) isCartOpen.value = true;
    else expand();
  };
  return (
    <div class={`cart-bar ${isWide.value ? '' : 'narrow'}`}>
      <button type="button" class="cart" aria-label={`购物车，${number}种商品`} onClick={open}>
        <CartIcon />
        {number > 0 && <i class="badge-count">{number}</i>}
      </button>
      <div inert={!isWide.value}>
        <Total />
        <CheckoutButton />
      </div>
    </div>
  );
}
