/*
 * Asks a friend, named by his account, to pay for orders that are already placed. The orders come
 * from the page's memory or from storage, and each one is sent as a request of its own. A set of
 * what has got through lets a second try skip it, and the list of friends already asked is fetched
 * beside it. Without orders the page just leads to the unpaid ones.
 */
import { signal } from '@preact/signals';
import {
  askList,
  dcmAdd,
  Nothing,
  phoneUser,
  Refusal,
  ready,
  say,
  set_header,
  show,
  stored,
  toast,
} from 'shell';
import { Form } from '../ui/forms/form';
import { TextField } from '../ui/forms/text-field';
import { keepUnsent } from '../ui/forms/unsent';
import { Price } from '../ui/goods/price';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { toOrders, type UnpaidOrder } from '../ui/payment/orders';
import { HeadPicture } from '../ui/pictures/head-picture';
import { remembered } from '../ui/remembered';
import { shownText } from '../ui/texts/kept-text';
import { Missing, needed } from '../ui/waiting/needed';

const { value: orders } = remembered('orders', stored.list('orderInfo') ?? []);
const account = signal('');

interface Friend {
  user_name: string;
  user_head: string;
}

/** Who has been asked already. */
const friends = needed(() => {
  // One question covers all orders, with their numbers joined as "A1,A2".
  const order_number = orders.map((order) => order.order_number).join(',');
  return askList<Friend>('phone/order/find_order_notice', { order_number });
});

ready(() => {
  keepUnsent({ account });
  set_header('generationPay', '发起代付');
  show(orders.length ? <Request /> : <NoOrders />);
  if (orders.length) friends.ask();
});

/** What has reached whom, so that a second try sends only what is missing. */
const sent = new Set<string>();

/**
 * Sends one request per order at the same time and leaves for the unpaid orders once all have got
 * through. After a failure the page stays, so that the same account can be tried again.
 */
const sendRequests = oneAtATime(async () => {
  const user_account = account.value.trim();
  // An empty account only sets aria-disabled on the button, so that a press can still get here and
  // be answered with this hint.
  if (!user_account) return toast('请先输入对方的会员账号!', 1000);
  // Waits for every request, also after one has failed. With Promise.all the first failure would
  // end the wait while others are still on their way.
  const results = await Promise.allSettled(orders.map((order) => askFriend(order, user_account)));
  const failure = results.find((result) => result.status === 'rejected')?.reason;
  if (failure instanceof Refusal) {
    // Some of the other orders may have reached the friend, so the list is asked for again.
    friends.ask();
    return toast(failure.message, 1500);
  }
  if (failure) throw failure;
  await say('发送成功');
  toOrders('unpaid');
});

async function askFriend({ order_number, total_amount }: UnpaidOrder, user_account: string): Promise<void> {
  // Order and account together: the same order may still go to another friend.
  const request = `${order_number} ${user_account}`;
  if (sent.has(request)) return;
  // The first order's buyer stands for all of them, and the signed-in user steps in where it names
  // none.
  const buyer = orders[0]?.user_id || phoneUser.value?.user_id;
  const query = `order_number=${order_number}&pay_money=${total_amount}&user_id=${buyer}`;
  const url = `donePayment.html?${query}`;
  const form = { order_number, user_account, pay_money: total_amount, url };
  // However often he is asked for the same order, he gets one message.
  await sendOnce('phone/order/initiate_payment', form, { wish: true, canRepeat: true });
  // Noted after the mall has taken the request. A failed one throws before this line and is sent
  // again next time.
  sent.add(request);
}

const Request = () => (
  <div class="friend-payment">
    <section class="sum">
      <h2>代付金额</h2>
      <Price amount={orders.reduce((sum, order) => dcmAdd(sum, order.total_amount), 0)} />
    </section>
    <Form class="card" submit={sendRequests}>
      <TextField text={account} label="请输入对方的会员账号" autocapitalize="off" spellcheck={false} />
      <button
        type="submit"
        class="button"
        aria-disabled={!account.value.trim()}
        disabled={sendRequests.isBusy.value}
      >
        发送
      </button>
    </Form>
    <AskedFriends />
    <section class="notes">
      <h2>代付说明:</h2>
      <p>1.您的订单已创建成功，发送前请和好友确认。</p>
      <p>2.如果发生退款，已支付金额将原路退回付款人。</p>
      <p>3.付款金额以当前页面展示为准。</p>
    </section>
  </div>
);

function AskedFriends() {
  // No answer yet shows nothing, or the offer to ask again if it is missing. An empty answer hides
  // the whole card.
  const asked = friends.answer.value;
  if (!asked) return friends.isMissing.value ? <Missing of={friends} /> : null;
  if (!asked.length) return null;
  return (
    <section class="card">
      <h2>已发送代支付</h2>
      <ul>
        {asked.map(({ user_name, user_head }) => (
          <li key={user_name + user_head}>
            <HeadPicture src={user_head} size={40} />
            {shownText(user_name)}
          </li>
        ))}
      </ul>
    </section>
  );
}

const NoOrders = () => (
  <Nothing picture="package" lead={['查看订单', () => toOrders('unpaid')]}>
    没有等待代付的订单
  </Nothing>
);
