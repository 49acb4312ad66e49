/*
 * Builds and draws the buy form and the sell form for one option, and sends the order that either
 * of them makes. orderPanel sets up the signals behind both forms, and OrderForms draws them. The
 * price follows the market until the member sets his own or enters a number, and the most he can
 * deal with is worked out from that price when buying, or from what he holds when selling. A
 * submit checks the fields, may ask for agreement, sends the order and then empties the numbers of
 * both forms. One submitter serves both forms, so a running order disables both.
 */
import './order-panel.css';
import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { goTo, inYuan, toast } from 'shell';
import { fromBalance, userInfo } from '../ui/balances/figures';
import { Form } from '../ui/forms/form';
import { NumberField } from '../ui/forms/number-field';
import { oneAtATime } from '../ui/one-at-a-time';
import { type Look, sendOnce } from '../ui/outcome';
import { confirm } from '../ui/over/dialog';
import { RetryAll } from '../ui/waiting/needed';
import { canBuy, canSell, fromHeld, get_merchantOptionMoney, get_userMerchantOption } from './figures';
import { currentPrice, partOfMost, placing, steppedPrice, typedNumber, worthOf } from './market';
import type { Option, Side } from './records';
import { transToast } from './trans-toast';

/** One of the two forms: a price of the member's own, and how many he wants to buy or sell for it. */
interface OrderForm {
  side: Side;
  /** What an option costs now, until the member wants another price. While there is a number, no news changes it. */
  price: ReadonlySignal<string>;
  /**
   * Null while the member has left the price alone. An empty string means that he has emptied the
   * field, and it still keeps the market price out.
   */
  ownPrice: Signal<string | null>;
  number: Signal<string>;
  /** The part of what he can deal with that he has chosen by a tap, in percent; 0 for none. */
  part: Signal<number>;
  /** How many he can buy at this price, or sell; undefined until that is known. */
  most: () => number | undefined;
}

/** How one page tells of more than there is. */
export type TellMost = (side: Side, most: number) => void;

/** Both forms for one option. Another option gets a panel of its own. */
export interface OrderPanel {
  forms: OrderForm[];
  submit: ReturnType<typeof submitter>;
  tellMost: TellMost;
  option: Option;
}

export function orderPanel(
  option: Option,
  { asks, tellMost }: { asks: boolean; tellMost: TellMost },
): OrderPanel {
  const { merchantId } = option;
  const prices = get_merchantOptionMoney(merchantId).answer;
  // Empty while the prices are not there or the option has none. The computed price below reads
  // it, so a new answer reaches the field by itself.
  const priceNow = () => {
    const money = currentPrice(prices.value ?? []);
    return money === undefined ? '' : inYuan(money);
  };
  const form = (side: Side, most: (price: string) => number | undefined): OrderForm => {
    const ownPrice = signal<string | null>(null);
    const heldPrice = signal('');
    // `??` lets an emptied own price stand, while `||` passes over an empty held price. With 2.50
    // held since a number was entered, news of 2.60 shows only once the number is emptied.
    const price = computed(() => ownPrice.value ?? (heldPrice.value || priceNow()));
    const [number, part] = [signal(''), signal(0)];
    number.subscribe((text) => {
      // Keeps the price at which the first digit was entered, however the number changes after
      // that. If no price was known then, the next change of the number tries again.
      heldPrice.value = text && (heldPrice.value || priceNow());
      // Else the next cent more or less would bring back a number that may have been ordered already.
      if (!text) part.value = 0;
    });
    return { side, price, ownPrice, number, part, most: () => most(price.value) };
  };
  // canBuy depends on the price that the form passes in; canSell leaves it out, as what he holds
  // does not change with the price.
  const forms = [form(1, canBuy), form(2, () => canSell(merchantId))];
  return { option, forms, tellMost, submit: submitter(option, forms, asks) };
}

const lookAtOrders: Look = {
  text: '没有收到结果，订单可能已经挂出。请先核对挂卖订单，再决定是否重新提交。',
  lead: { name: '查看挂卖', follow: () => goTo('pubIndex?p=transHangSale') },
};

/** "青团记期权", also for the platform's, whose name says it already. */
const fullName = ({ merchantName }: Option) => `${merchantName.replace('期权', '')}期权`;

function submitter(option: Option, forms: OrderForm[], asks: boolean) {
  return oneAtATime(async (form: OrderForm) => {
    const { side, price, number } = form;
    const verb = placing(side);
    const [unitPrice, total, most] = [typedNumber(price.value), typedNumber(number.value), form.most()];
    // Must come before the next check, which would take undefined for 0 and say that he has none.
    if (most === undefined) return toast('持有数量还没有加载出来，请稍后再试', 1000);
    // A buy form with an empty price ends here too, since without a price the cash buys 0.
    if (!most) return toast(`您没有可${verb}的数量`, 1000);
    if (unitPrice === undefined) return toast(`${verb}金额不能为空`, 1000);
    if (total === undefined) return toast(`${verb}数量不能为空`, 1000);
    // Submitting with the Enter key need not leave the price field first, so the price is brought
    // into its two-decimal form here as well.
    const order = { type: side, merchantId: option.merchantId, unitPrice: inYuan(unitPrice), total };
    if (asks && !(await agreeTo(option, order))) return;
    // If this rejects, the lines below do not run, and no success is told.
    await save_userOptionOrder(order, number);
    // Emptying a number also lets go of its held price and its chosen part. The other form is
    // emptied too, as its number was entered before this order changed what he has.
    for (const one of forms) one.number.value = '';
    transToast(`您已成功${verb} ${total} 股${fullName(option)}`, side === 1 ? 0 : 1);
  });
}

interface Wanted {
  type: Side;
  merchantId: number;
  unitPrice: string;
  total: number;
}

const agreeTo = (option: Option, { type, unitPrice, total }: Wanted): Promise<boolean> =>
  confirm(
    <div class="order-question">
      <p>
        确定要{placing(type)} {fullName(option)} 吗
      </p>
      <p>
        {total} 股 × ￥{unitPrice} = ￥{inYuan(worthOf(total, unitPrice))}
      </p>
    </div>,
  );

/** Places the order. What it takes is held back from then on. */
function save_userOptionOrder(
  { type, merchantId, unitPrice, total }: Wanted,
  number: Signal<string>,
): Promise<void> {
  const form = {
    type,
    merchantId,
    unitPrice,
    totalOptionNumber: total,
    minOptionNumber: 1,
    eachOptionNumber: 1,
  };
  // Buying 3 at 1.10 takes 3.30 from the cash; selling 3 takes 3 of the option itself.
  const takes =
    type === 1
      ? fromBalance('user_balance', worthOf(total, unitPrice), number)
      : fromHeld(merchantId, total, number);
  return sendOnce('phone/userOptionOrder/save', form, { wish: true, look: lookAtOrders, takes });
}

export const OrderForms = ({ of }: { of: OrderPanel }) => (
  <div class="order-panel">
    {of.forms.map((form) => (
      <OneSide key={form.side} form={form} of={of} />
    ))}
  </div>
);

function OneSide({ form, of }: { form: OrderForm; of: OrderPanel }) {
  const { side, price, ownPrice, number, part } = form;
  const { submit, tellMost, option } = of;
  const verb = placing(side);
  const most = form.most();
  const unitPrice = inYuan(typedNumber(price.value) ?? 0);

  const step = (by: 1 | -1) => {
    ownPrice.value = steppedPrice(price.value, by);
    // Asked anew, because `most` above still belongs to the price before the step.
    const now = form.most();
    if (side === 2 || now === undefined) return;
    // A chosen part is worked out again, up or down; a typed number is only lowered to the limit.
    // With 100 in cash, a step from 2.00 to 2.01 lowers the most from 50 to 49, so 50% goes from
    // 25 to 24, and a typed 50 becomes 49.
    if (part.value) number.value = String(partOfMost(now, part.value));
    else if (Number(number.value) > now) number.value = String(now);
  };
  const setNumber = (text: string, percent = 0) => {
    number.value = text;
    // Set after the number, because an empty number resets the part. Typing passes no percent, so
    // no part stays pressed.
    part.value = percent;
  };
  const typeNumber = (text: string) => {
    setNumber(text);
    // While the limit is unknown, the typed number stands as it is.
    if (most === undefined || Number(text) <= most) return;
    number.value = String(most);
    tellMost(side, most);
  };

  return (
    <Form class={`order-form ${side === 1 ? 'buy' : 'sell'}`} submit={() => submit(form)}>
      <fieldset disabled={submit.isBusy.value}>
        <h2>{verb}</h2>
        <div class="entry">
          <div class="with-steps">
            <label class="field">
              <input
                inputMode="decimal"
                placeholder={`${verb}金额`}
                autocomplete="off"
                value={price}
                onInput={({ currentTarget: field }) => {
                  ownPrice.value = field.value;
                }}
                onBlur={() => {
                  const typed = typedNumber(price.value);
                  // A price he never touched stays null and goes on following the market.
                  // Otherwise 2.5 becomes 2.50, and text that is no price becomes empty.
                  if (ownPrice.value !== null) ownPrice.value = typed === undefined ? '' : inYuan(typed);
                }}
              />
              <small>{verb}金额</small>
            </label>
            <div>
              <button type="button" class="step" aria-label={`${verb}金额加一分`} onClick={() => step(1)} />
              <button type="button" class="step" aria-label={`${verb}金额减一分`} onClick={() => step(-1)} />
            </div>
          </div>
          <label class="field">
            <NumberField number={number} isWhole take={typeNumber} placeholder={`${verb}数量`} />
            <small>{verb}数量</small>
          </label>
        </div>
        <div class="parts">
          {[25, 50, 75, 100].map((percent) => (
            <button
              key={percent}
              type="button"
              aria-pressed={part.value === percent}
              onClick={() => setNumber(String(partOfMost(most ?? 0, percent)), percent)}
            >
              {percent}%
            </button>
          ))}
        </div>
        <div class="sums">
          <p>
            可{verb}
            <span>
              <b>{most ?? '--'}</b> 股
            </span>
          </p>
          {isMissing(side, option) && <RetryAll />}
          <p>
            交易额
            <b>￥{number.value ? inYuan(worthOf(Number(number.value), unitPrice)) : 0}</b>
          </p>
        </div>
        <button type="submit" class="button wide place">
          {verb}
        </button>
      </fieldset>
    </Form>
  );
}

/**
 * Buying needs the cash, and selling the platform's own option (merchantId 0) needs a figure of
 * the member's account, so both watch userInfo. Selling a merchant's option watches the question
 * for that merchant.
 */
const isMissing = (side: Side, { merchantId }: Option): boolean =>
  side === 1 || !merchantId ? userInfo.isMissing.value : get_userMerchantOption(merchantId).isMissing.value;
