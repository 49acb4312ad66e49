import { computed, signal } from '@preact/signals';
import {
  goTo,
  inYuan,
  isApp,
  isRefused,
  isWxBrowser,
  packDomain,
  payment_channels,
  paySourceMall,
  say,
  send,
  sendForText,
  stored,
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
import { channelOf, Dismissal, type PreparedOrder, payOnPhone, weChatOrder } from '../../ui/payment/pay';
import { type PhoneWay, PhoneWays } from '../../ui/payment/phone-ways';
import { longestAmount } from '../../ui/payment/typed-amount';
import { forgetTopUp, isInLedger } from './records';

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

export const isMultiple = (number: number): boolean => number > 0 && number % step === 0;

/** The home screen asks for the order until the mall has the money. */
const homeWith = (orderNumber: string) => `p=moneybag&orderNumber=${encodeURIComponent(orderNumber)}`;

const payTopUp = oneAtATime(async () => {
  if (!preset.value && !typed.value) return toast('请选择或输入充值金额', 1000);
  if (!isMultiple(sum.value)) return toast(`充值金额必须是${step}的倍数`, 1000);
  if (!way.value) return;
  const earlier = openTopUp(sum.value);
  if (earlier && (await isInLedger(earlier))) {
    forgetTopUp(earlier);
    refreshBalances();
    const lead = { name: '查看余额', follow: () => goTo(`pubIndex?${homeWith(earlier)}`, 'replace') };
    return inform(`您刚才充值的￥${inYuan(sum.value)}已经到账，请勿重复充值`, lead);
  }
  const orderNumber = earlier ?? (await orderTopUp(sum.value));
  if (!isApp()) return payInWeChat(orderNumber);
  try {
    await outcome(payInApp(way.value, orderNumber), { find: () => isInLedger(orderNumber) });
  } catch (reason) {
    if (isRefused(reason) && reason.message === '订单不存在') forgetTopUp(orderNumber);
    if (!(reason instanceof Dismissal)) throw reason;
    return toast(reason.message, 1000);
  }
  forgetTopUp(orderNumber);
  await say('充值成功');
  goTo(`pubIndex?${homeWith(orderNumber)}`, 'replace');
});

/** The mall may hear of a payment that the phone takes for failed. For this time the next try pays the same order, in ms. */
const patience = 60 * 60_000;

function openTopUp(balance: number): string | undefined {
  const kept = stored.record('topUp');
  return kept?.balance === balance && Date.now() - kept.since < patience ? kept.orderNumber : undefined;
}

async function orderTopUp(balance: number): Promise<string> {
  const { orderNumber } = await save(balance);
  stored.set('topUp', { balance, orderNumber, since: Date.now() });
  return orderNumber;
}

/** Creates an order for the goods balance, which is paid afterwards. */
export const save = (balance: number) =>
  sendOnce<{ orderNumber: string }>('phone/userGoodsBalance/save', { balance }, { wish: true });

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
          {isApp() ? '手机上没有可用的付款方式，暂时无法充值' : '请在手机 APP 或微信中打开本页充值'}
        </p>
      )}
    </fieldset>
  </Form>
);
