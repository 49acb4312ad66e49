import './order-ticker.css';
import { type ReadonlySignal, signal } from '@preact/signals';
import { askList, drawLayer, goTo, unlessSilent } from 'shell';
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

/**
 * Shows other members' recent orders, one after another, for as long as the page lives. The page's styles say where
 * they cover nothing that is to be read.
 */
export function startOrderTicker(): void {
  runTicker().catch(unlessSilent);
}

async function runTicker(): Promise<void> {
  const orders = await askList<RecentOrder>('common/find_car_order', { x: 0, y: 10 });
  const [first] = orders;
  if (!first) return;

  const shown = signal(first);
  const isInSight = signal(false);
  drawLayer('order-ticker', <Ticker shown={shown} isInSight={isInSight} />);
  let place = 0;
  const showNext = () => {
    shown.value = orders[place++ % orders.length] ?? first;
    isInSight.value = true;
    setTimeout(() => {
      isInSight.value = false;
    }, shownFor);
  };
  showNext();
  setInterval(showNext, every);
}

function Ticker({
  shown,
  isInSight,
}: {
  shown: ReadonlySignal<RecentOrder>;
  isInSight: ReadonlySignal<boolean>;
}) {
  const { product_id, product_cover_image, province, user_name } = shown.value;
  return (
    <button
      type="button"
      class={`order-ticker ${isInSight.value ? '' : 'out-of-sight'}`}
      onClick={() => goTo(`goodDetails?id=${encodeURIComponent(product_id)}`)}
    >
      <Picture src={product_cover_image} width={24} height={24} />
      <span>{`${province}的${shownText(user_name)} 发起订单`}</span>
    </button>
  );
}
