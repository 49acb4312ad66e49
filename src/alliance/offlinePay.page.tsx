import '../ui/forms/switch.css';
import { computed, signal } from '@preact/signals';
import {
  $_GET,
  dcmAdd,
  dcmSub,
  decoded,
  inYuan,
  openPage,
  paySourceMall,
  phoneUser,
  ready,
  roundFixed,
  set_header,
  show,
  toast,
} from 'shell';
import { freeCash, userInfo } from '../ui/balances/figures';
import { TextField } from '../ui/forms/text-field';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { AmountKey } from '../ui/payment/amount-key';
import { BrandMark } from '../ui/payment/brand-mark';
import { payThroughWeChat } from '../ui/payment/leave-for';
import { hasPayPassword, payWithPassword } from '../ui/payment/password-sheet';
import { HeadPicture } from '../ui/pictures/head-picture';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { Missing, needed } from '../ui/waiting/needed';
import { open } from './alliance';
import { findOrder, isPaid, listOfPaid, toOrders } from './orders';
import { findMerchant, findOffer } from './requests';
import { afterTap, type Funds, restOf, usesWeChat } from './ways';

/** A sum at the counter (2), or what a merchant offers (3). */
const type = $_GET.type ?? '';
const isOffer = type === '3';
const id = decoded($_GET.id);
/** An order that waits for its money already. */
const orderNumber = decoded($_GET.orderNumber);

/** Who is paid, and for an offer what it costs. */
const payee = needed(async () => {
  if (!isOffer) {
    const { id: alliancesId, userId: alliancesUserId, alliancesName, logo } = await findMerchant(id);
    return {
      alliancesId,
      alliancesUserId,
      alliancesName,
      title: alliancesName,
      picture: logo,
      offer: undefined,
    };
  }
  const offer = await findOffer(id);
  const { alliancesId, alliancesBusiness, alliancesName, title, coverImage: picture } = offer;
  const { userId: alliancesUserId } = alliancesBusiness;
  return {
    alliancesId,
    alliancesUserId,
    alliancesName: alliancesName || alliancesBusiness.alliancesName,
    title,
    picture,
    offer,
  };
});

/** What an order costs that exists already says the mall alone. */
const order = needed(async () => {
  if (!orderNumber) return null;
  const found = await findOrder(orderNumber);
  if (Number(found.payState) !== 1) toast('订单已支付', 1000, '', () => toOrders(listOfPaid(isOffer)));
  else if (Number(found.orderState) !== 1) toast('订单已取消', 1000, '', () => toOrders('all'));
  return found;
});

/** As it is typed. */
const typed = signal('');
const isTyping = signal(false);
/** A merchant's code may name the sum. */
const named = !isOffer && !orderNumber && Number(decoded($_GET.price)) > 0 ? decoded($_GET.price) : '';
const isFixed = Boolean(isOffer || orderNumber || named);

const payRemarks = signal('');
const usesPackets = signal(true);
const usesBalance = signal(false);
keepUnsent({ payRemarks });

/** The red packets that the offer takes, and whether the member has as many. */
const packets = computed(() => (orderNumber ? 0 : (payee.answer.value?.offer?.integral ?? 0)));
const hasPackets = computed(() => Number(phoneUser.value?.user_integral ?? 0) >= packets.value);
const integral = computed(() => (usesPackets.value && hasPackets.value ? packets.value : 0));

/** What is paid with money, as the page shows it; empty until that is known. */
const amount = computed((): string => {
  if (orderNumber) return order.answer.value ? inYuan(order.answer.value.price) : '';
  const offer = payee.answer.value?.offer;
  if (offer) return inYuan(dcmSub(offer.price, integral.value));
  return isOffer ? '' : named || typed.value;
});

const funds = computed(
  (): Funds => ({
    usesBalance: usesBalance.value,
    amount: Number(amount.value) || 0,
    balance: freeCash() ?? 0,
  }),
);

ready(() => {
  // Agents are paid on the mall's own page.
  if (!isOffer && type !== '2') return openPage(`offlinePay.html?id=${encodeURIComponent(id)}`, 'replace');
  if (!phoneUser.value) return;
  set_header('offlinePay', '付款');
  show(<Payment />);
  payee.ask();
  if (orderNumber) order.ask();
  userInfo.ask();
});

/** An order that this page has placed, until it is left: whoever taps again pays the same one. */
let placed: { form: string; orderNumber: string } | undefined;

async function saveOrder(money: number): Promise<string> {
  const { alliancesId, alliancesUserId } = payee.answer.value ?? {};
  const isShared = restOf(funds.value) > 0;
  const form = {
    alliancesId,
    alliancesUserId,
    money: dcmAdd(money, integral.value),
    integral: integral.value,
    ...(isOffer && { alliancesProductId: id, payRemarks: payRemarks.value }),
    ...(isShared && { balancePrice: funds.value.balance }),
  };
  const wish = JSON.stringify(form);
  if (placed?.form === wish) return placed.orderNumber;
  const answer = await sendOnce<{ orderNumber: string }>('phone/alliancesOrder/saveOrder', form, { wish });
  placed = { form: wish, orderNumber: answer.orderNumber };
  return answer.orderNumber;
}

/** "立即支付": places the order, unless there is one, and pays it. */
const payOrder = oneAtATime(async () => {
  if (!amount.value) return toast('请输入金额', 1000);
  if (!payee.answer.value) return;
  const money = roundFixed(amount.value, 2);
  const isThroughWeChat = usesWeChat(funds.value);
  if (!isThroughWeChat && !(await hasPayPassword())) return;
  const number = orderNumber || (await saveOrder(money));
  if (isThroughWeChat) await payByWeChat(number, money);
  else await payFromBalance(number, money);
});

/** WeChat tells the mall's payment page who pays. That page takes both, or nothing. */
const payByWeChat = (out_trade_no: string, total: number) =>
  payThroughWeChat('wxpay/alliancesPayment.shtml', {
    body: payee.answer.value?.alliancesName ?? '',
    total,
    balancePrice: restOf(funds.value) ? funds.value.balance : 0,
    out_trade_no,
    type,
    pay_source_mall: paySourceMall,
  });

async function payFromBalance(orderNumber: string, money: number): Promise<void> {
  isTyping.value = false;
  const submit = (password: string) =>
    sendOnce(
      'phone/alliancesOrder/alliancesOrderPay',
      { orderNumber, payType: 1, password },
      { wish: orderNumber, find: () => isPaid(orderNumber) },
    );
  const total_amount = inYuan(money);
  const paid = await payWithPassword({
    submit,
    amount: total_amount,
    payee: payee.answer.value?.alliancesName,
  });
  if (paid) open('alliance/payResult', { total_amount, type, out_trade_no: orderNumber }, 'replace');
  else toOrders('unpaid');
}

function Payment() {
  const isKnown = payee.answer.value && (!orderNumber || order.answer.value);
  return (
    <div class="counter">
      <div class="counter-form">
        <section class="counter-sum">
          <Payee />
          {isOffer && <Packets />}
          <Sum />
          {isOffer && !orderNumber && !$_GET.price && <Remarks />}
        </section>
        <Ways />
        <button
          type="button"
          class="button wide"
          disabled={!isKnown}
          aria-busy={payOrder.isBusy.value}
          onClick={() => payOrder()}
        >
          立即支付
        </button>
      </div>
      {isTyping.value && <Keys />}
    </div>
  );
}

function Payee() {
  const known = payee.answer.value;
  if (payee.isMissing.value && !known) return <Missing of={payee} />;
  if (order.isMissing.value) return <Missing of={order} />;
  return (
    <div class="counter-payee">
      {isOffer && known ? (
        <Thumbnail src={known.picture} size={40} />
      ) : (
        <HeadPicture src={known?.picture} size={40} />
      )}
      <b class="two-lines">{known?.title}</b>
    </div>
  );
}

const Packets = () =>
  packets.value > 0 ? (
    <button
      type="button"
      class="counter-row"
      role="switch"
      aria-checked={integral.value > 0}
      disabled={!hasPackets.value}
      onClick={() => {
        usesPackets.value = !usesPackets.value;
      }}
    >
      红包抵扣
      {!hasPackets.value && <small>红包不足 {packets.value}</small>}
      <i class="switch" />
    </button>
  ) : null;

function Sum() {
  const content = (
    <>
      <small>{isOffer ? '合计金额' : '金额(元)'}</small>
      <b class={isTyping.value ? 'typing' : ''}>
        {amount.value || (isFixed ? '--' : '')}
        {integral.value > 0 && <small>红包抵扣{integral.value}</small>}
      </b>
    </>
  );
  if (isFixed) return <div class="counter-amount">{content}</div>;
  return (
    <button
      type="button"
      class="counter-amount"
      aria-expanded={isTyping.value}
      onClick={() => {
        isTyping.value = true;
      }}
    >
      {content}
    </button>
  );
}

const Remarks = () => (
  <div class="counter-row">
    留言
    <TextField text={payRemarks} placeholder="有什么想对商家说的话" label="留言" />
  </div>
);

const tap = (way: 'balance' | 'weChat') => () => {
  isTyping.value = false;
  usesBalance.value = afterTap(way, funds.value);
};

function Ways() {
  const rest = restOf(funds.value);
  return (
    <section class="counter-ways">
      <button type="button" role="switch" aria-checked={usesBalance.value} onClick={tap('balance')}>
        <BrandMark name="余额" />
        <span>
          余额支付<small>(账户余额：{inYuan(freeCash())})</small>
          {rest > 0 && (
            <span class="rest">
              还需支付<em>￥{inYuan(rest)}</em>
            </span>
          )}
        </span>
        <i class="switch" />
      </button>
      <button type="button" role="switch" aria-checked={usesWeChat(funds.value)} onClick={tap('weChat')}>
        <BrandMark name="微信支付" />
        <span>微信支付</span>
        <i class="switch" />
      </button>
    </section>
  );
}

const Keys = () => (
  <section class="counter-keys">
    <button
      type="button"
      class="away"
      aria-label="收起"
      onClick={() => {
        isTyping.value = false;
      }}
    />
    {[...'123456789.0', 'delete'].map((name) => (
      <AmountKey key={name} name={name} amount={typed} />
    ))}
  </section>
);
