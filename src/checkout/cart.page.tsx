/*
 * Shows the cart by merchant and takes the ticked goods to checkout. The cart, its ticks and its
 * total are signals in cart-lines; the components here read them and hand taps back to changeData,
 * deleteLine and tick. Buying first waits for numbers still being saved, then loads the cart anew,
 * and goes on only if the total is still the one the shopper saw.
 */
import '../ui/lists/swipe-rows.css';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import {
  Failed,
  goTo,
  Nothing,
  offer,
  pageTitle,
  phoneUser,
  Refusal,
  ready,
  send,
  set_footer,
  set_header,
  show,
  tell,
  toast,
  whenShown,
} from 'shell';
import { Stepper } from '../ui/forms/stepper';
import { Tick } from '../ui/forms/tick';
import { cardPrice } from '../ui/goods/goods-price';
import { Price } from '../ui/goods/price';
import { openProduct } from '../ui/goods/tapped';
import { keepPlace } from '../ui/lists/place';
import { swipeRows } from '../ui/lists/swipe-rows';
import { oneAtATime } from '../ui/one-at-a-time';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { askForMissing } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { type CartGroup, type CartLine, inventoryOf, linesOf, overLimit, specificationText } from './cart';
import {
  cart_init,
  changeData,
  deleteLine,
  getCart,
  hasFailed,
  isTicked,
  leaving,
  lines,
  numbersSaved,
  refusal,
  renewCart,
  shopData,
  sum,
  temporaryCheckedArr,
  tick,
} from './cart-lines';
import { toCheckout } from './temporary-order';

ready(() => {
  // Without a member nothing is shown and no cart is asked for.
  if (!phoneUser.value) return;
  pageTitle.value = '购物车';
  set_header('cart', '购物车', false);
  set_footer('cart');
  show(<Cart />);
  getCart();
  // An order may have been placed meanwhile, or other goods may have come in.
  whenShown(renewCart);
  // In a browser that happens in another tab.
  document.addEventListener('visibilitychange', () => document.hidden || renewCart());
});
offer({ cart_init });

/** Sends the ticked goods to checkout, when the mall has them and the member may buy so many. */
const buy = oneAtATime(async () => {
  if (!temporaryCheckedArr.value.length) return toast('您还没有选择商品!', 1000);
  // The total at the moment of the tap. Both waits below can change it: a refused number falls
  // back to the last one accepted, and a fresh cart may bring other prices or lack a line.
  const seen = sum.value;
  await numbersSaved();
  // A number was refused, and he has yet to see what it costs now.
  if (sum.value !== seen) return;
  // What he has ordered in another tab must not be ordered again.
  await getCart();
  if (sum.value !== seen) return toast('购物车有变化，请确认后再购买', 1500);
  // Read only now, because getCart has replaced the groups and dropped the ticks of lines that are
  // gone.
  const chosen = temporaryCheckedArr.value;
  const over = overLimit(linesOf(chosen));
  if (over) return toast(`${over.product_name}仅限购${over.product_limit}件!`, 3000);
  try {
    await send('phone/user/find_isxg', { inventoryArr: JSON.stringify(inventoryOf(chosen)) });
  } catch (reason) {
    // Only a refusal is told here. Any other error is passed on, and neither way leads to
    // checkout.
    if (!(reason instanceof Refusal)) throw reason;
    tell(reason, 2000);
    return;
  }
  toCheckout(chosen, { cart: 1 });
});

function Cart() {
  // A failure is set only while there is no cart, so it never hides one already loaded. A new
  // attempt clears it, and the outlines return. An empty cart is a list too and goes to Groups,
  // which says so, while the bar needs at least one line.
  return (
    <div class="still-screen over-tabs cart">
      {hasFailed.value ? (
        <Failed name="购物车" refusal={refusal.value} again={askForMissing} />
      ) : shopData.value ? (
        <Groups />
      ) : (
        <Outlines />
      )}
      {lines.value.length > 0 && <BuyBar />}
    </div>
  );
}

const BuyBar = () => (
  <footer class="cart-bar">
    <LineTick of={lines.value} label="全选">
      全选
    </LineTick>
    <p>
      合计：
      <Price amount={sum.value} />
    </p>
    <button type="button" class="button" aria-busy={buy.isBusy.value} onClick={buy}>
      立即购买
    </button>
  </footer>
);

function Groups() {
  const box = useRef<HTMLDivElement>(null);
  // Runs once for each mounting, which is enough because the box stays the same element whether it
  // holds groups or the empty notice. What keepPlace returns serves as the cleanup.
  useLayoutEffect(() => {
    swipeRows(box.current);
    return box.current ? keepPlace(box.current) : undefined;
  }, []);
  const groups = shopData.value ?? [];
  // While a purchase is under way the groups are inert, so their numbers and ticks can't be tapped
  // between the checks and checkout.
  return (
    <div class="cart-groups" ref={box} inert={buy.isBusy.value}>
      {groups.length ? (
        <div>
          {groups.map((group) => (
            <Group key={group.merchant_id} group={group} />
          ))}
          <p class="cart-end">没有了</p>
        </div>
      ) : (
        <Nothing picture="shopping-cart" lead={['去首页逛逛', () => goTo('index', 'replace')]}>
          购物车空空如也~
        </Nothing>
      )}
    </div>
  );
}

/**
 * The tick in the header stands for all lines of this merchant at once.
 */
function Group({ group: { merchant_id, merchant_name, product_list } }: { group: CartGroup }) {
  return (
    <section class="cart-group">
      <header>
        <LineTick of={product_list} label={merchant_name} />
        <button type="button" class="merchant go" onClick={() => goTo(`store?id=${merchant_id}`)}>
          <b>{merchant_name}</b>
        </button>
      </header>
      <ul>
        {product_list.map((line) => (
          <Line key={line.id} line={line} />
        ))}
      </ul>
    </section>
  );
}

function Line({ line }: { line: CartLine }) {
  // The id is that of the cart line, by which numbers, ticks and deletion go. The product has its
  // own, so openProduct gets a copy of the line with product_id in place of id.
  const { id, product_id, product_name, product_cover_image, product_integral, attribute } = line;
  const specification = specificationText(attribute);
  return (
    <li class="swipe">
      <div class="swipe-row cart-line">
        <LineTick of={[line]} label={product_name} />
        <button type="button" class="about" onClick={(tap) => openProduct(tap, { ...line, id: product_id })}>
          <Thumbnail src={product_cover_image} size={77} />
          <span>
            <span class="two-lines">{product_name}</span>
            {specification && <small class="specification two-lines">{specification}</small>}
            <span class="worth">
              <Price amount={cardPrice(line, line.single_money)} />
              {product_integral > 0 && <small class="packets">(可抵{product_integral}红包)</small>}
            </span>
          </span>
        </button>
        <Stepper number={Number(line.product_number)} set={(number) => changeData(id, number)} />
      </div>
      <button
        type="button"
        class="slideleft"
        disabled={leaving.value.has(id)}
        onClick={() => deleteLine(line)}
      >
        删除
      </button>
    </li>
  );
}

/** A tick for one line, or for several at once. */
const LineTick = ({
  of,
  ...more
}: {
  /**
   * One line, a merchant's lines or the whole cart: all three read and change the same ticked ids,
   * so a tap on one shows in the others without further work.
   */
  of: readonly CartLine[];
  label: string;
  children?: ComponentChildren;
}) => <Tick isTicked={isTicked(of)} toggle={() => tick(of)} {...more} />;
