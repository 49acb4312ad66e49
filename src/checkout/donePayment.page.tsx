/*
 * Lets a friend pay another member's order with his payment password. The order and the fee
 * percentage are fetched together, and the sum worked out from them is both shown on the page and
 * handed to the password sheet. After an attempt the order is fetched again, so that the page can
 * replace the button with the reason why it can't be paid any more.
 */
import {
  $_GET,
  askRecord,
  decoded,
  getUserInfo,
  goTo,
  ignoreRefusal,
  inYuan,
  isRefused,
  operator,
  ready,
  recountUnread,
  say,
  send,
  set_header,
  show,
  unlessSilent,
} from 'shell';
import { Price } from '../ui/goods/price';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { lookAtBalance } from '../ui/payment/balance';
import { paidAlready } from '../ui/payment/orders';
import { hasPayPassword, payWithPassword } from '../ui/payment/password-sheet';
import { HeadPicture } from '../ui/pictures/head-picture';
import { shownText } from '../ui/texts/kept-text';
import { Awaited, needed } from '../ui/waiting/needed';
import { withFee } from './friend-fee';

const order_number = decoded($_GET.order_number);

/** What a friend learns of an order that he is asked to pay. */
interface FriendsOrder {
  /** 2 paid. */
  order_transaction_state: number;
  /** 5 closed. */
  order_state: number;
  total_amount: number;
  user_name: string;
  user_head: string;
}

/**
 * Both answers are needed before there is a sum to show: if either request fails, the whole fails,
 * and no amount without the fee appears.
 */
const request = needed(async () => {
  const [order, { deductions_percentage: percentage }] = await Promise.all([
    askRecord<FriendsOrder>('phone/order/find_order_detail', { order_number }),
    askRecord<{ deductions_percentage: number }>('mall/find_shop_detail'),
  ]);
  return { order, percentage, ...withFee(order.total_amount, percentage) };
});

ready(() => {
  set_header('donePayment', '代付付款');
  show(<Payment />);
  request.ask();
  // Not awaited, and with its own catch, so a message that can't be marked holds up neither the
  // page nor the payment.
  markRead().catch(ignoreRefusal);
});

/** The message that has led here is read now. */
async function markRead(): Promise<void> {
  const { notice_id } = $_GET;
  // Without a notice_id there is no message to mark, and the unread count is left alone.
  if (!notice_id) return;
  await send('phone/dynamic/update_notice', { notice_id, is_read: 1, status: 1 });
  await recountUnread();
}

/** Why an order can't be paid any more; empty when it can. */
function hindrance({ order_transaction_state, order_state }: FriendsOrder): string {
  // Paid is tested before closed, so an order with both states reads as paid. Number lets '2'
  // count as 2.
  if (Number(order_transaction_state) === 2) return paidAlready;
  return Number(order_state) === 5 ? '该订单已被取消！' : '';
}

const pay = oneAtATime(async () => {
  if (!(await hasPayPassword())) return;
  // Tells his own payment from an order that turned out to be settled or closed: submit returns
  // normally in both cases, but only the first sets this.
  let isOwn = false;
  const submit = async (user_paypassword: string) => {
    try {
      await sendOnce(
        'phone/order/proxy_payment',
        { order_number, user_paypassword },
        // An order is paid once.
        { wish: true, canRepeat: true, look: lookAtBalance },
      );
      isOwn = true;
    } catch (reason) {
      // An error that is not a refusal tells nothing about the order, so it goes straight back to
      // the password sheet.
      if (!isRefused(reason)) throw reason;
      // Has to be awaited, as the test below reads the fresh state. If the order can still be
      // paid, or its state is unknown, the first refusal is thrown on.
      await request.ask();
      // Another friend was quicker, or the buyer has cancelled: the page says so, and no other password helps.
      if (!request.answer.value || !hindrance(request.answer.value.order)) throw reason;
    }
  };
  // Read once before the sheet opens, so fetching the order again in submit does not change the
  // amount there.
  const amount = inYuan(request.answer.value?.sum);
  const isPaid = await payWithPassword({ submit, amount, waiting: '代付付款中...' });
  // Runs after a cancelled sheet too, and is not awaited, so the thanks need not wait for it.
  request.ask();
  if (!isPaid || !isOwn) return;
  getUserInfo().catch(unlessSilent);
  await say('恭喜您，代付成功！');
  goTo('message');
});

function Payment() {
  const known = request.answer.value;
  if (!known) return <Awaited of={request} name="代付订单" />;
  const { order, percentage, fee, sum } = known;
  const reason = hindrance(order);
  return (
    <div class="friend-payment">
      <section class="card friend">
        <HeadPicture src={order.user_head} size={48} />
        <div>
          <b>{shownText(order.user_name)}</b>
          <p>我在{operator.brand}上相中了好货，快帮人家付款吧，我会感谢你的~</p>
        </div>
      </section>
      <section class="sum">
        <h2>代付金额</h2>
        <Price amount={sum} />
        <p>
          代付付款需扣{percentage}%手续费, 其中￥ {inYuan(fee)}为手续费
        </p>
      </section>
      {reason ? (
        <p class="hindrance">{reason}</p>
      ) : (
        <button type="button" class="button" disabled={pay.isBusy.value} onClick={() => pay()}>
          慷慨付款
        </button>
      )}
      <section class="notes">
        <h2>代付说明:</h2>
        <p>1.付款前请您务必和好友再次确认，避免遇到欺诈行为。</p>
        <p>2.如果发生退款，已支付金额将原路退回付款人。</p>
        <p>3.付款金额以当前页面展示为准。</p>
      </section>
    </div>
  );
}
