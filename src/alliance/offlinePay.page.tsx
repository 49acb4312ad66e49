/*
 * Draws the counter where a member pays a merchant or buys an offer. The state and the payment
 * itself live in `offlinePay/payment`: the controls here write a few signals, and the sum, the red
 * packets and the funds are computed from them. A sum that no order, offer or link has fixed is
 * typed on the page's own keys. At the start the payee, any existing order and the balance are
 * asked for, and then a payment that was under way is followed up. `payOrder` does the rest.
 */
import '../ui/forms/switch.css';
import { $_GET, inYuan, openPage, phoneUser, ready, set_header, show } from 'shell';
import { freeCash, userInfo } from '../ui/balances/figures';
import { TextField } from '../ui/forms/text-field';
import { AmountKey } from '../ui/payment/amount-key';
import { BrandMark } from '../ui/payment/brand-mark';
import { HeadPicture } from '../ui/pictures/head-picture';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { Awaited, Missing } from '../ui/waiting/needed';
import {
  amount,
  followPayment,
  funds,
  hasPackets,
  id,
  integral,
  isFixed,
  isOffer,
  isTyping,
  order,
  orderNumber,
  packets,
  payee,
  payOrder,
  payRemarks,
  type,
  typed,
  usesBalance,
  usesPackets,
} from './offlinePay/payment';
import { afterTap, restOf, usesWeChat } from './ways';

ready(() => {
  // Agents are paid on the mall's own page.
  if (!isOffer && type !== '2') return openPage(`offlinePay.html?id=${encodeURIComponent(id)}`, 'replace');
  // The red packets are reckoned from the member's record, and without one they would count as 0.
  if (!phoneUser.value) return;
  set_header('offlinePay', '付款');
  show(<Payment />);
  payee.ask();
  // Only a link with an order number has an order to ask for; its price then replaces any other
  // sum.
  if (orderNumber) order.ask();
  userInfo.ask();
  // Does something only if the link names no order and one placed here before was already being
  // paid.
  followPayment();
});

function Payment() {
  // Where there is no such order or payee, there is nothing to pay.
  const refused = [order, payee].find(({ answer, refusal }) => refusal.value && !answer.value);
  // A refusal counts only while there is no answer. If a later renewal is refused, the form stays
  // as long as the earlier answer is held.
  if (refused) return <Awaited of={refused} />;
  // A fixed sum must have arrived: the empty text becomes NaN and keeps the button disabled, while
  // a sum of 0 passes, since red packets may cover everything. A sum still to be typed does not
  // disable the button; `payOrder` asks for it instead.
  const isKnown = payee.answer.value && (!isFixed || Number.isFinite(Number(amount.value || Number.NaN)));
  return (
    <div class="counter">
      <div class={`counter-form ${payOrder.isBusy.value ? 'busy' : ''}`}>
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

/**
 * Drawn only for an offer that takes red packets; for an existing order `packets` is 0. At a price
 * of 50 with 20 packets, switching on leaves 30 to pay. A member with 15 cannot switch it on:
 * `integral` stays 0 and the full 50 is due.
 */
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

/**
 * A fixed sum shows "--" until it is known and cannot be tapped. An open one is a button that
 * brings up the keys, and its placeholder goes away while he types.
 */
function Sum() {
  const content = (
    <>
      <small>{isOffer ? '合计金额' : '金额(元)'}</small>
      <b class={isTyping.value ? 'typing' : ''}>
        {amount.value || (isFixed ? '--' : !isTyping.value && <span class="placeholder">请输入金额</span>)}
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

/**
 * Both switches write the same signal. `afterTap` gets the funds as they were before the tap, and
 * whether WeChat pays is worked out from the result, so the two cannot drift apart.
 */
const tap = (way: 'balance' | 'weChat') => () => {
  isTyping.value = false;
  usesBalance.value = afterTap(way, funds.value);
};

function Ways() {
  // What the balance leaves for WeChat to pay. When it is not 0, `payOrder` sends the whole
  // balance along as `balancePrice`.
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

/**
 * Twelve keys: one for each character of the string, and "delete". They write to `typed`, which
 * `amount` reads only while nothing fixes the sum. The button in `Sum` that opens them is not
 * drawn for a fixed one.
 */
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
