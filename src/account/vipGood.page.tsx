import { signal } from '@preact/signals';
import {
  $_GET,
  asMember,
  goTo,
  isApp,
  isAppAround,
  isRefused,
  payment_channels,
  Refusal,
  ready,
  say,
  send,
  sendForText,
  set_header,
  show,
  takePending,
  toast,
} from 'shell';
import type { PaymentChannel } from '../platform/runtime';
import { Price } from '../ui/goods/price';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome, sendOnce } from '../ui/outcome';
import { inform } from '../ui/over/dialog';
import { forgetOrder, isUnknownOrder, openOrdersAt, showEnd, tellOfEnd } from '../ui/payment/open-orders';
import { paidAlready } from '../ui/payment/orders';
import { channelOf, Dismissal, type PreparedOrder, payOnPhone, weChatOrder } from '../ui/payment/pay';
import { type PhoneWay, PhoneWays } from '../ui/payment/phone-ways';
import { Awaited, arrival, needed } from '../ui/waiting/needed';
import { LevelFace, Rank } from './level-face';
import { get_starList, type Level, validityOf } from './levels';
import { refreshMemberCentre } from './member-centre';

type WayId = PaymentChannel['id'];
const ways: PhoneWay[] = [
  ['wxpay', '微信支付'],
  ['alipay', '支付宝支付'],
];
const way = signal<WayId>('wxpay');

const vipData = needed(async () => {
  const levels = await get_starList();
  const level = levels.find(({ id }) => String(id) === $_GET.id);
  if (!level) throw new Refusal('gone', '该会员卡已下架');
  return { levels, level };
});

ready(async () => {
  set_header('vipGood', '');
  show(<LevelCard />);
  const pending = takePending();
  vipData.ask();
  if (!pending) return;
  await arrival(vipData);
  way.value = ways.find(([id]) => id === pending.argument)?.[0] ?? way.value;
  // The phone tells a moment later how he can pay.
  await new Promise<void>((arrive) => payment_channels.subscribe(({ length }) => length && arrive()));
  toBuy();
});

const toBuy = oneAtATime(async () => {
  const level = vipData.answer.value?.level;
  if (!level) return;
  await asMember({ name: 'toBuy', argument: way.value }, () => buy(level));
});

async function buy(level: Level): Promise<void> {
  let orderNumber: string;
  try {
    orderNumber = await payCard(level);
  } catch (reason) {
    if (!(reason instanceof Dismissal)) throw reason;
    return toast(reason.message, 1000);
  }
  // It asks for his level of now, and so does the page that follows.
  refreshMemberCentre();
  await say('支付成功');
  showEnd(orderNumber);
  goTo('pubIndex?p=vipList', 'replace');
}

/** Resolves with the number of the paid order. */
async function payCard(level: Level): Promise<string> {
  // Without it there is nothing to order.
  const channel = channelOf(way.value);
  const orderNumber = await orderSave(level);
  const prepared = await orderFor(channel.id, orderNumber).catch((reason) => {
    if (!isRefused(reason)) throw reason;
    if (isUnknownOrder(reason)) forgetOrder(orderNumber);
    if (reason.message === paidAlready) reason.explain = () => tellOfPaid(orderNumber);
    throw reason;
  });
  // The phone may not have learnt that he has paid. The mall then takes no money for the same order.
  const isPaid = () =>
    orderFor(channel.id, orderNumber).then(
      () => false,
      (reason) => isRefused(reason) && reason.message === paidAlready,
    );
  await outcome(payOnPhone(channel, prepared), { find: isPaid });
  return orderNumber;
}

/** It was paid the last time, though nobody heard of that. Who buys again once he has read so wants another card. */
function tellOfPaid(orderNumber: string): Promise<void> {
  const lead = { name: '查看会员卡', follow: () => goTo('pubIndex?p=vipList', 'replace') };
  return tellOfEnd(orderNumber, () => inform('您刚才购买的会员卡已支付成功，请勿重复购买', lead));
}

const cards = openOrdersAt('level card');

/** Who buys the same card again before he knows that he has paid it pays the same order. */
const orderSave = ({ starSort }: Level): Promise<string> =>
  cards.numberFor(String(starSort), (mark) => sendOnce('phone/vemkStarOrder/save', { starSort }, { mark }));

/** The order as the phone's WeChat or Alipay takes it. */
async function orderFor(way: WayId, orderNumber: string): Promise<unknown> {
  // 1: a level card.
  const form = { orderNumber, genericType: 1 };
  if (way === 'alipay') return sendForText('alipay/genericAlipayApp', form);
  return weChatOrder(await send<PreparedOrder>('app/tenpay/genericPrepay', form));
}

function LevelCard() {
  const known = vipData.answer.value;
  if (!known) return vipData.isMissing.value ? <Awaited of={vipData} name="会员卡" /> : <Waiting />;
  const { level, levels } = known;
  return (
    <div class="card-shop">
      <section class="stage">
        <LevelFace level={level}>
          <h1>{level.starName}</h1>
          <Rank of={level} levels={levels} />
          <span class="validity">有效期: {validityOf(level)}</span>
        </LevelFace>
        <Price amount={String(level.vemkPrice ?? '')} />
      </section>
      {isApp() ? (
        <>
          <section>
            <h2>支付方式</h2>
            <PhoneWays
              ways={ways}
              chosen={way.value}
              choose={(id) => {
                way.value = id;
              }}
            />
          </section>
          <footer class="foot-bar">
            <button type="button" class="button wide" disabled={toBuy.isBusy.value} onClick={() => toBuy()}>
              立即购买
            </button>
          </footer>
        </>
      ) : (
        <p class="hindrance">
          {isAppAround() ? '请返回主商城购买会员卡' : '会员卡只能在手机 APP 内支付，请在 APP 中打开本页购买'}
        </p>
      )}
    </div>
  );
}

const Waiting = () => (
  <div class="card-shop" role="status" aria-busy="true" aria-label="正在加载">
    <section class="stage">
      <div class="level-face waiting" />
    </section>
  </div>
);
