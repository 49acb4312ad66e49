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

const shown = signal<RecentOrder | undefined>(undefined);
const isInSight = signal(false);

/** Shows other members' recent orders in `OrderTicker`, one after another, for as long as the page lives. */
export function startOrderTicker(): void {
  runTicker().catch(unlessSilent);
}

async function runTicker(): Promise<void> {
  const orders = await askList<RecentOrder>('common/find_car_order', { x: 0, y: 10 });
  if (!orders.length) return;
  let place = 0;
  const showNext = () => {
    shown.value = orders[place++ % orders.length];
    isInSight.value = true;
    setTimeout(() => {
      isInSight.value = false;
    }, shownFor);
  };
  showNext();
  setInterval(showNext, every);
}

/** Lies on a picture and scrolls away with it, so that it covers nothing that is to be read. */
export function OrderTicker() {
  if (!shown.value) return null;
  const { product_id, product_cover_image, province, user_name } = shown.value;
  return (
    <button
      type="button"
      class={`order-ticker ${isInSight.value ? '' : 'out-of-sight'}`}
      onClick={() => goTo(`goodDetails?id=${encodeURIComponent(product_id)}`)}
    >
      <Picture src={product_cover_image} width={24} height={24} />
      <span class="one-line">{`${province}的${shownText(user_name)} 发起订单`}</span>
    </button>
  );
}
