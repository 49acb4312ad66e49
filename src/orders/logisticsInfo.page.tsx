/*
 * Follows one parcel: a summary, the timeline of its way, and products the member may like below.
 * The parcel comes from `stored` and is kept by `remembered`. `logistics` turns the answer of the
 * mall into steps or a note, which `Timeline` draws, while `liked` is asked for separately and can
 * fail without touching the timeline.
 */
import { ask, askList, askRecord, ready, set_header, show, stored, whenShown } from 'shell';
import type { Product } from '../ui/goods/goods';
import { GoodsCard } from '../ui/goods/goods-card';
import { keepPlace } from '../ui/lists/place';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { remembered } from '../ui/remembered';
import { RuledHeading } from '../ui/texts/ruled-heading';
import { Later } from '../ui/waiting/later';
import { Missing, needed } from '../ui/waiting/needed';
import type { ParcelToFollow } from './records';
import { readTracking, type Tracking } from './tracking';

/** The parcel that the page before has handed over. Whoever comes back to the page finds the same one. */
const parcel = remembered<ParcelToFollow | null>('parcel', stored.record('logisticsCache'));

/**
 * Without a parcel number nothing is asked, and `readTracking` gets null. Otherwise `kdiType` is
 * fetched first, because the answer can't be read without it.
 */
const logistics = needed(async (): Promise<Tracking> => {
  const { logisticsNum: text, logisticsCode: logistics_code = '' } = parcel.value ?? {};
  if (!text) return readTracking(null, 1);
  const { kdiType } = await askRecord<{ kdiType: number }>('parameter/getParameter');
  return readTracking(await ask('phone/order/find_order_logistics', { text, logistics_code }), kdiType);
});

const liked = needed(() => askList<Product>('phone/product/find_like_product', { x: 0, y: 20, type: 2 }));

ready(() => {
  set_header('logisticsInfo', '查看物流');
  show(<Parcel />);
  keepPlace(document.documentElement);
  // The products wait until the tracking is settled. `finally` lets them load even if it failed.
  logistics.ask().finally(liked.ask);
});
// Renews the tracking alone; the products stay as they are.
whenShown(logistics.ask);

const Parcel = () => (
  <>
    {parcel.value && <Summary parcel={parcel.value} />}
    <section class="timeline" aria-busy={!logistics.answer.value}>
      <Timeline />
    </section>
    <Later>
      <Liked />
    </Later>
  </>
);

const Summary = ({ parcel }: { parcel: ParcelToFollow }) => (
  <header class="parcel">
    <Thumbnail src={parcel.productImg} size={72} isUrgent />
    <div>
      <b>已发货</b>
      <p>快递公司：{parcel.logisticsName}</p>
      <p>快递单号：{parcel.logisticsNum}</p>
    </div>
  </header>
);

/**
 * An answer comes before a failure: once there is one it is drawn, and `Missing` appears only
 * without it. A note replaces the steps entirely.
 */
function Timeline() {
  const found = logistics.answer.value;
  if (!found) return logistics.isMissing.value ? <Missing of={logistics} /> : <WaitingSteps />;
  if (found.note) return <p class="note">{found.note}</p>;
  return (
    <ol>
      {found.steps.map(({ time, text }, place) => (
        <li key={place}>
          <time>{time}</time>
          <p>{text}</p>
        </li>
      ))}
    </ol>
  );
}

const WaitingSteps = () => (
  <ol class="waiting" aria-label="正在加载">
    {[1, 2, 3].map((place) => (
      <li key={place} />
    ))}
  </ol>
);

function Liked() {
  const products = liked.answer.value;
  // While loading, or with an empty list, the whole section is left out, heading included. After a
  // failure it does appear, so that `Missing` has a place.
  if (!products?.length && !liked.isMissing.value) return null;
  return (
    <section class="liked">
      <RuledHeading>您可能喜欢</RuledHeading>
      {liked.isMissing.value && <Missing of={liked} />}
      <ul class="goods-grid">
        {products?.map((product) => (
          <GoodsCard key={product.id} product={product} />
        ))}
      </ul>
    </section>
  );
}
