import './order-ticker.css';
import { signal } from '@preact/signals';
import { askList, goTo, unlessSilent } from 'shell';
import { Picture } from '../pictures/picture';
import { shownText } from '../texts/kept-text';

/** What another member ordered a moment ago. */
export interface RecentOrder {
  product_id: number;
  product_cover_image: string;
  province: string;
  user_name: string;
}

const every = 9000;
const shownFor = 5000;

/** The order that is told of, which fades away before the next one comes. */
export const shownOrder = signal<{ order?: RecentOrder; isInSight?: boolean }>({});

/** Shows other members' recent orders in `OrderTicker`, one after another, for as long as the page lives. */
export function startOrderTicker(): void {
  runTicker().catch(unlessSilent);
}

async function runTicker(): Promise<void> {
  const orders = await askList<RecentOrder>('common/find_car_order', { x: 0, y: 10 });
  if (!orders.length) return;
  let place = 0;
  const showNext = () => {
    const order = orders[place++ % orders.length];
    shownOrder.value = { order, isInSight: true };
    setTimeout(() => {
      shownOrder.value = { order };
    }, shownFor);
  };
  showNext();
  setInterval(showNext, every);
}

/** Lies on a picture and scrolls away with it, so that it covers nothing that is to be read. */
export function OrderTicker() {
  const { order, isInSight } = shownOrder.value;
  if (!order) return null;
  return (
    <button
      type="button"
      class={`order-ticker ${isInSight ? '' : 'out-of-sight'}`}
      onClick={() => goTo(`goodDetails?id=${encodeURIComponent(order.product_id)}`)}
    >
      <OrderLine order={order} />
    </button>
  );
}

export const OrderLine = ({ order }: { order: RecentOrder }) => (
  <>
    <Picture src={order.product_cover_image} width={24} height={24} />
    <span class="one-line">{`${order.province}的${shownText(order.user_name)} 发起订单`}</span>
  </>
);
