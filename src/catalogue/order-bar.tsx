/*
 * Draws the sort buttons and reports taps; it keeps no state, so the pressed button follows the
 * order passed in.
 */
import './order-bar.css';
import type { Order } from './search';

/**
 * The place in this list plus one is the order's number, so 价格 must stay third to be 3.
 */
const orders = ['默认', '销量', '价格', '评价'];
const directions = { '': '', asc: '，从低到高', desc: '，从高到低' };

/** How goods are sorted. A tap on one of the orders gives its number. */
export const OrderBar = ({
  order: { typeid, typeDesc },
  choose,
}: {
  order: Order;
  choose: (type: number) => void;
}) => (
  <nav class="order-bar" aria-label="排序">
    {orders.map((name, place) => (
      <button
        key={name}
        type="button"
        aria-pressed={typeid === place + 1}
        aria-label={typeid === place + 1 ? name + directions[typeDesc] : undefined}
        onClick={() => choose(place + 1)}
      >
        {name}
        {name === '价格' && <i class={`arrows ${typeDesc}`} />}
      </button>
    ))}
  </nav>
);
