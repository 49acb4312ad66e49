/*
 * Shows the orders that a buyer has yet to collect, and notes the ticked ones as handed over. The
 * ticks are kept as order numbers beside the loaded answer, and what is sent is the part of that
 * answer whose numbers are ticked. Ticks are locked while a request runs. Success leads back to
 * the personal page; a failure loads the orders anew and stays here.
 */
import { signal } from '@preact/signals';
import {
  $_GET,
  askRecord,
  goTo,
  inYuan,
  Nothing,
  ready,
  replaceable,
  say,
  send,
  set_header,
  show,
  toast,
} from 'shell';
import { Tick } from '../ui/forms/tick';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { HeadPicture } from '../ui/pictures/head-picture';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { shownText } from '../ui/texts/kept-text';
import { Awaited, needed } from '../ui/waiting/needed';

/** The buyer, whose code the store has scanned. */
const { user_id = '0' } = $_GET;

interface Pending {
  user_head: string;
  user_name: string;
  orders?: PendingOrder[] | null;
}

interface PendingOrder {
  orderNumber: string;
  /** 7: paid at the counter. */
  advancePay: number;
  orderProducts: {
    productMap: { product_cover_image: string };
    productName: string;
    productAttribute?: string;
    productNumber: number;
    productActualMoney: number;
  }[];
}

/**
 * Kept apart from pending, so that self_state_order can ask how things stand without changing what
 * the page shows.
 */
const findPending = () => askRecord<Pending>('phone/order/self_ordering', { user_id });
const pending = needed(findPending);
/**
 * Numbers and not orders, so that the ticks still fit after a renewal has brought new objects.
 */
const ticked = signal<string[]>([]);

replaceable.back = () => goTo('personal', 'replace');

ready(() => {
  set_header('selfMade', '自取件');
  show(<Page />);
  pending.ask();
});

/** Ticks an order, or takes its tick away; not while what is ticked is on its way. */
function toggle({ orderNumber }: PendingOrder): void {
  // The check in self_state_order reads the ticks again after sending. A change in between would
  // make it look for other orders than those sent.
  if (self_state_order.isBusy.value) return;
  // With A and B ticked, B leaves one number, which is shorter, so its tick goes. C leaves both,
  // so it is added.
  const others = ticked.value.filter((number) => number !== orderNumber);
  ticked.value = others.length < ticked.value.length ? others : [...others, orderNumber];
}

/** Notes that the buyer has the goods of the ticked orders. */
const self_state_order = oneAtATime(async () => {
  const isTicked = ({ orderNumber }: PendingOrder) => ticked.value.includes(orderNumber);
  // A ticked number that the latest answer no longer has is left out here.
  const orders = pending.answer.value?.orders?.filter(isTicked) ?? [];
  if (!orders.length) return toast('请选择你要发件的订单！', 1000);
  const order_number = orders.map(({ orderNumber }) => orderNumber).join(',');
  // Done means that none of the ticked orders is pending any more; a single one left counts as not
  // done. An answer without orders counts as done.
  const isDone = async () => !(await findPending()).orders?.some(isTicked);
  try {
    await outcome(send('phone/order/self_state_order', { order_number }), { find: isDone });
  } catch (reason) {
    // One of them may have been handed over elsewhere.
    pending.renew();
    // Passed on so that neither the words of success nor the way back below is reached.
    throw reason;
  }
  await say('恭喜您，发件成功！');
  replaceable.back();
});

function Page() {
  const found = pending.answer.value;
  if (!found) return <Awaited of={pending} name="订单" />;
  const orders = found.orders ?? [];
  return (
    <div class="hand-over">
      <p class="buyer">
        <HeadPicture src={found.user_head} size={44} />
        账户名：{shownText(found.user_name)}
      </p>
      {!orders.length && (
        <Nothing picture="shopping-bags" lead={['返回个人中心', () => replaceable.back()]}>
          该顾客没有待取的订单
        </Nothing>
      )}
      <ul>
        {orders.map((order) => (
          <Order key={order.orderNumber} order={order} />
        ))}
      </ul>
      {orders.length > 0 && (
        <footer class="foot-bar">
          <button
            type="button"
            class="button wide"
            disabled={self_state_order.isBusy.value}
            onClick={self_state_order}
          >
            确认发件
          </button>
        </footer>
      )}
    </div>
  );
}

/**
 * This answer is not joined with a blank, hence the guards for goods and pictures that are not
 * there. Number lets advancePay match as 7 or as "7".
 */
const Order = ({ order }: { order: PendingOrder }) => (
  <li>
    <Tick
      isTicked={ticked.value.includes(order.orderNumber)}
      toggle={() => toggle(order)}
      label={`选择订单 ${order.orderNumber}`}
    >
      <span class="goods">
        <b>
          订单号：{order.orderNumber}
          {Number(order.advancePay) === 7 && <em>(线下支付)</em>}
        </b>
        {(order.orderProducts ?? []).map((line, place) => (
          <span key={place} class="line">
            <Thumbnail src={line.productMap?.product_cover_image} size={60} />
            <span>
              <span class="two-lines">{line.productName}</span>
              {line.productAttribute && <small>{line.productAttribute}</small>}
              <small>
                <b>￥{inYuan(line.productActualMoney)}</b> X{line.productNumber}
              </small>
            </span>
          </span>
        ))}
      </span>
    </Tick>
  </li>
);
