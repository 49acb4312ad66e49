/*
 * Draws the bar with chat, favourite, cart and the two ways to buy. It holds no state: product,
 * favourite mark, cart lines, unread answers and hindrance are signals of other modules, and a
 * change in one of them redraws the bar. A tap on a buy button only passes its purpose to
 * find_hasChoose. Whenever hindrance has a text, that text stands in a disabled button in place of
 * both.
 */
import './buy-bar.css';
import { goTo } from 'shell';
import { goodDetails, hindrance } from '../choice/product';
import { find_hasChoose, isBuying } from '../choice/purchase';
import { openChat, unseenAnswers } from '../services';
import { lines } from '../shop-cart/cart';
import { CartIcon, showCart } from '../shop-cart/sheet';
import { collectionGood, findSeller, isCollectionSuccess } from './product';

/**
 * Path data for a 24 by 24 view box. Icon takes its permitted names from these keys, so a new
 * entry can be used at once.
 */
const icons = {
  chat: 'M4 5h16v11H9l-5 4z',
  heart: 'M12 20C5 15 3 12 3 8.500a4.500 4.500 0 0 1 9-1 4.500 4.500 0 0 1 9 1C21 12 19 15 12 20z',
};

const Icon = ({ of }: { of: keyof typeof icons }) => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d={icons[of]} />
  </svg>
);

/** What a shopper can do with the product, always within reach. */
export function BuyBar() {
  const product = goodDetails.value;
  if (!product) return null;
  // The mark does not flip on the tap itself: collectionGood sets the signal after the outcome of
  // its request is known.
  const isKept = isCollectionSuccess.value;
  return (
    <div class="buy-bar">
      <button type="button" onClick={() => openChat(product, findSeller)}>
        <Icon of="chat" />
        客服
        {unseenAnswers.value > 0 && <i class="badge-count">{unseenAnswers.value}</i>}
      </button>
      <button type="button" aria-pressed={isKept} onClick={collectionGood}>
        <Icon of="heart" />
        {isKept ? '已收藏' : '收藏'}
      </button>
      {/* The goods of a nearby shop lie in that shop's own cart. */}
      <button type="button" onClick={product.is_autarky === 1 ? showCart : () => goTo('cart')}>
        <CartIcon />
        购物车
        {lines.value.length > 0 && <i class="badge-count">{lines.value.length}</i>}
      </button>
      {hindrance.value ? (
        <button type="button" class="button hindrance" disabled>
          {hindrance.value}
        </button>
      ) : (
        <div class="purposes">
          <button
            type="button"
            class="button"
            aria-busy={isBuying.value}
            onClick={() => find_hasChoose('addShoppingCart')}
          >
            加入购物车
          </button>
          <button
            type="button"
            class="button"
            aria-busy={isBuying.value}
            onClick={() => find_hasChoose('immediatelyBuy')}
          >
            立即购买
          </button>
        </div>
      )}
    </div>
  );
}
