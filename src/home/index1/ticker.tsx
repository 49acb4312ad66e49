import { OrderLine, shownOrder } from '../../ui/goods/order-ticker';

/** The same as a plain link, which opens where the page itself is. */
export function LinkTicker() {
  const { order, isInSight } = shownOrder.value;
  if (!order) return null;
  return (
    <a
      class={`order-ticker ${isInSight ? '' : 'out-of-sight'}`}
      href={`goodDetails.html?id=${encodeURIComponent(order.product_id)}`}
    >
      <OrderLine order={order} />
    </a>
  );
}
