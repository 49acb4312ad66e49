import { computed, signal } from '@preact/signals';
import {
  goTo,
  inYuan,
  isApp,
  isAppAround,
  isWxBrowser,
  packDomain,
  payment_channels,
  paySourceMall,
  say,
  send,
  sendForText,
  toast,
  weChatPayAppId,
} from 'shell';
import type { PaymentChannel } from '../../platform/runtime';
import { refreshBalances } from '../../ui/balances/figures';
import { Form } from '../../ui/forms/form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome, sendOnce } from '../../ui/outcome';
import { inform } from '../../ui/over/dialog';
import { payThroughWeChat } from '../../ui/payment/leave-for';
import { forgetOrder, isUnknownOrder, openOrdersAt, tellOfEnd } from '../../ui/payment/open-orders';
import { channelOf, Dismissal, type PreparedOrder, payOnPhone, weChatOrder } from '../../ui/payment/pay';
import { type PhoneWay, PhoneWays } from '../../ui/payment/phone-ways';
import { longestAmount } from '../../ui/payment/typed-amount';
import { isInLedger, latestRecords } from './records';

const step = 500;
const presets = [500, 1000, 1500];
const ways: PhoneWay[] = [
  ['wxpay', '微信充值'],
  ['alipay', '支付宝充值'],
];

/** One of the presets, or what was typed in their place. */
const preset = signal<number | null>(presets[0] ?? null);
const typed = signal('');
const sum = computed(() => preset.value ?? Number(typed.value || 0));

/** In the app the phone says what it can pay with, in WeChat there is only that, and no other browser can pay at all. */
const offered = computed(() =>
  ways.filter(([id]) =>
    isApp() ? payment_channels.value.some((channel) => channel.id === id) : isWxBrowser() && id === 'wxpay',
  ),
);
const chosen = signal<PaymentChannel['id']>('wxpay');
const way = computed(() => (offered.value.find(([id]) => id === chosen.value) ?? offered.value[0])?.[0]);

/** Within the app the operator's other sites can't ask the phone to pay, either. */
function noWay(): string {
  if (isApp()) return '手机上没有可用的付款方式，暂时无法充值';
  return isAppAround() ? '请返回主商城充值' : '请在手机 APP 或微信中打开本页充值';
}

export const isMultiple = (number: number): boolean => number > 0 && number % step === 0;

/** The home screen asks for the order until the mall has the money. */
const homeWith = (orderNumber: string) => `p=moneybag&orderNumber=${encodeURIComponent(orderNumber)}`;

const payTopUp = oneAtATime(async () => {
  if (!preset.value && !typed.value) return toast('请选择或输入充值金额', 1000);
  if (!isMultiple(sum.value)) return toast(`充值金额必须是${step}的倍数`, 1000);
  if (!way.value) return;
  if (await tellOfPaid()) return;
  const orderNumber = await orderFor(sum.value);
  if (!isApp()) return payInWeChat(orderNumber);
  try {
    await outcome(payInApp(way.value, orderNumber), { find: () => isInLedger(orderNumber) });
  } catch (reason) {
    if (isUnknownOrder(reason)) forgetOrder(orderNumber);
    if (!(reason instanceof Dismissal)) throw reason;
    return toast(reason.message, 1000);
  }
  await say('充值成功');
  goTo(`pubIndex?${homeWith(orderNumber)}`, 'replace');
});

/** The mall may hear of a payment that the phone takes for failed. The next try for the same sum pays the same order. */
const topUps = openOrdersAt('top-up');

const orderFor = (balance: number): Promise<string> =>
  topUps.numberFor(String(balance), (mark) => save(balance, { mark }));

/** Tells the member of money that has come late, until he has answered. Resolves with whether there is some. */
async function tellOfPaid(): Promise<boolean> {
  const numbers = topUps.all().flatMap(({ orderNumber }) => orderNumber ?? []);
  const arrived =
    numbers.length > 0 && (await latestRecords()).find((one) => numbers.includes(one.orderNumber));
  if (!arrived) return false;
  const { orderNumber, balance } = arrived;
  refreshBalances();
  const lead = { name: '查看余额', follow: () => goTo(`pubIndex?${homeWith(orderNumber)}`, 'replace') };
  const text = `您刚才充值的￥${inYuan(balance)}已经到账，请勿重复充值`;
  await tellOfEnd(orderNumber, () => inform(text, lead));
  return true;
}

/** Creates an order for the goods balance, which is paid afterwards. */
export const save = (balance: number, doubt: { mark: string } | { wish: true }) =>
  sendOnce<{ orderNumber: string } | null>('phone/userGoodsBalance/save', { balance }, doubt);

async function payInApp(id: PaymentChannel['id'], orderNumber: string): Promise<void> {
  const channel = channelOf(id);
  const order =
    id === 'alipay'
      ? await sendForText('alipay/goodsBalanceAlipayApp', { orderNumber })
      : weChatOrder(await send<PreparedOrder>('app/tenpay/goodsBalancePrepay', { orderNumber }));
  await payOnPhone(channel, order);
}

/** The mall's own payment page takes the money, and returns to one of these two. */
async function payInWeChat(orderNumber: string): Promise<void> {
  const fields = {
    orderNumber,
    pay_source_mall: paySourceMall,
    successUrl: `${packDomain}pubIndex.html?${homeWith(orderNumber)}`,
    failUrl: `${packDomain}pubIndex.html?p=moneybag&done=recharge`,
  };
  const passage = { appid: await weChatPayAppId(), none: '暂不支持微信支付，请稍后再试' };
  payThroughWeChat('wxpay/goodsBalancePayment', fields, passage);
}

export const TopUp = () => (
  <Form class="value-form" submit={payTopUp}>
    <fieldset disabled={payTopUp.isBusy.value}>
      <section class="value-card amount-card">
        <span class="label">充值金额</span>
        <p class="amount top-up-sum">
          {sum.value || 0}
          <small>元</small>
        </p>
        <div class="presets">
          {presets.map((amount) => (
            <button
              key={amount}
              type="button"
              aria-pressed={amount === preset.value}
              onClick={() => {
                preset.value = amount;
                typed.value = '';
              }}
            >
              {amount}元
            </button>
          ))}
        </div>
        <label class="other-sum">
          其它金额：
          <input
            inputMode="numeric"
            value={typed}
            placeholder={`${step}的倍数`}
            maxLength={longestAmount}
            onInput={({ currentTarget: field }) => {
              typed.value = field.value;
              preset.value = null;
            }}
          />
        </label>
      </section>
      {offered.value.length ? (
        <>
          <section class="value-card">
            <span class="label">充值方式</span>
            <PhoneWays
              ways={offered.value}
              chosen={way.value}
              choose={(id) => {
                chosen.value = id;
              }}
            />
          </section>
          <button type="submit" class="button wide">
            充值余额
          </button>
        </>
      ) : (
        <p class="notice no-way" role="status">
          {noWay()}
        </p>
      )}
    </fieldset>
  </Form>
);
