/*
 * Sends a member's request for a refund or an exchange of one line of an order. The kind comes
 * from the address, the goods from the `refundOrderInfo` entry that an earlier page stored. Both
 * kinds share one form, and `reason` holds the member's reason either way: picked from a list for
 * a refund, typed for an exchange. Submitting builds the request from the line, that reason and
 * the pictures, then empties the stored entry and `goods`, which tells the page before that
 * nothing is left to choose.
 */
import { signal } from '@preact/signals';
import {
  $_GET,
  askRecord,
  find_dictionary,
  inYuan,
  ready,
  say,
  send,
  set_header,
  show,
  stored,
  toast,
  unlessSilent,
} from 'shell';
import { chooseOne } from '../ui/forms/choose-one';
import { Form } from '../ui/forms/form';
import { PictureStrip } from '../ui/forms/picture-strip';
import { keepUnsent } from '../ui/forms/unsent';
import { uploads } from '../ui/forms/uploads';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { toOrders } from '../ui/payment/orders';
import { remembered } from '../ui/remembered';
import { ConcernedGoods, NoGoods } from './after-sale/goods';
import { deductedProfit } from './after-sale/sums';
import type { ConcernedLine, DetailLine, OrderDetail } from './records';

/**
 * Sent on to the mall just as it stands in the address. Whatever differs from '3', a missing value
 * included, gets the words and fields of a refund.
 */
const { order_back_type = '' } = $_GET;
const isExchange = order_back_type === '3';

const words = isExchange
  ? { title: '申请换货', does: '换货', noReason: '请输入换货原因', sent: '您的换货申请提交成功' }
  : { title: '申请退款', does: '退款', noReason: '请选择退货原因', sent: '您的退款申请提交成功' };

/** The goods that were chosen, also after a reload; none once the request is sent. */
const goods = remembered<ConcernedLine | null>('goods', stored.record('refundOrderInfo'));
/** Chosen from a list for a refund, in the member's own words for an exchange. */
const reason = signal('');
const pictures = uploads({ limit: 5, formats: 'image/gif,image/jpeg,image/png' });

// The callback uses `Request`, a const declared further down, so it must not run before the whole
// module has been evaluated.
ready(() => {
  set_header('refund', words.title);
  const line = goods.value;
  // Order number and product id together tell whose unsent reason and pictures these are.
  if (line) keepUnsent({ reason }, { files: { pictures }, of: `${line.order_number} ${line.product_id}` });
  show(line ? <Request line={line} /> : <NoGoods lead={() => toOrders('all')} />);
  // Fetched ahead, so that the list is usually there when the member opens it. A failure here
  // costs nothing: `reasons` stays unset and `chooseReason` asks again.
  if (line && !isExchange) findReasons().catch(unlessSilent);
});

let reasons: string[] | undefined;

/** Asks for them as long as no answer has come. */
async function findReasons(): Promise<string[]> {
  // `??=` skips the request once there is a list, even an empty one. It assigns only after the
  // answer, so a failed request leaves nothing behind.
  reasons ??= (await find_dictionary(6, 0, 100)).map(({ name }) => name);
  return reasons;
}

const chooseReason = oneAtATime(async () => {
  const names = await findReasons();
  // While no reason is chosen, `indexOf` gives -1. An undefined `place` leaves the earlier reason
  // as it was.
  const place = await chooseOne('选择退款原因', names, names.indexOf(reason.value));
  if (place !== undefined) reason.value = names[place] ?? '';
});

const submitRefund = oneAtATime(async (line: ConcernedLine) => {
  if (!reason.value.trim()) return toast(words.noReason, 1000);
  // The addresses of the pictures are awaited while the request is being built, so nothing is sent
  // if they fail. Without pictures, `reason_image` is an empty text; with two it is "a,b".
  const request = {
    order_number: line.order_number,
    order_back_type,
    user_reason: reason.value,
    back_money: line.product_actual_money,
    back_integral: line.product_integral,
    reason_image: (await pictures.addresses()).join(),
    product_number: line.product_number,
    consignee_name: line.consignee_name,
    phone: line.phone,
    deduct_profit: deductedProfit(line.profit ?? 0, line.product_number),
    // An order may hold several lines of the same sums.
    product_id: line.product_id,
    product_attribute: line.product_attribute,
  };
  // If this rejects, the steps below are skipped, and the goods and the reason stay for another
  // try.
  await outcome(send('phone/order/add_order_service', request), { find: () => findNewCase(line) });
  // `refundChoose` takes the absence of this entry as the sign that the request is over, so it
  // goes before the member can leave the page.
  stored.remove('refundOrderInfo');
  goods.value = null;
  await say(words.sent);
  toOrders('all');
});

/** The case that the mall has opened for these goods since their order was shown. */
async function findNewCase({ order_number, ...line }: ConcernedLine): Promise<string | undefined> {
  const { product_list } = await askRecord<OrderDetail>('phone/order/find_order_detail', { order_number });
  const isSame = ({ product_id, product_attribute }: DetailLine) =>
    product_id === line.product_id && product_attribute === line.product_attribute;
  // The order is read afresh and compared with the line as it was handed over: a service number
  // that was "" and is now "S5" gives "S5", while an unchanged one gives undefined, as no new case
  // exists.
  const number = product_list.find(isSame)?.service_number;
  return number === line.service_number ? undefined : number;
}

const Request = ({ line }: { line: ConcernedLine }) => (
  <Form class="after-sale-form" submit={() => submitRefund(line)}>
    <ConcernedGoods of={line} />
    <section class="rows">
      {!isExchange && (
        <button type="button" class="row choose go" onClick={chooseReason}>
          <span>退款原因</span>
          <b class={reason.value ? '' : 'unset'}>{reason.value || '选择退款原因'}</b>
        </button>
      )}
      <p class="row">
        <span>{words.does}产品数量</span>
        <b>{line.product_number}</b>
      </p>
      {isExchange ? <OwnReason /> : <Sums line={line} />}
    </section>
    <section class="rows evidence">
      <PictureStrip of={pictures} />
    </section>
    <button type="submit" class="button send" disabled={submitRefund.isBusy}>
      {submitRefund.isBusy.value ? '提交中...' : '提交'}
    </button>
  </Form>
);

const OwnReason = () => (
  <label class="own-reason">
    换货原因
    <textarea
      placeholder="输入换货原因"
      value={reason}
      onInput={({ currentTarget }) => {
        reason.value = currentTarget.value;
      }}
    />
  </label>
);

/**
 * For display only. The request takes the same two sums straight from the line, so the member
 * cannot ask for a part of them.
 */
const Sums = ({ line: { product_actual_money, product_integral } }: { line: ConcernedLine }) => (
  <>
    <p class="row">
      <span>退款金额</span>
      <b class="money">￥{inYuan(product_actual_money)}</b>
    </p>
    <p class="row">
      <span>退回红包</span>
      <b>{product_integral}</b>
    </p>
    <p class="most">
      最多退回 ￥{inYuan(product_actual_money)}+{product_integral}红包
    </p>
  </>
);
