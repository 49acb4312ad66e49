import { signal } from '@preact/signals';
import {
  $_GET,
  askList,
  assetFolder,
  filter_data,
  followUrl,
  getUserInfo,
  goTo,
  openPage,
  paySourceMall,
  Refusal,
  ready,
  replaceable,
  set_header,
  show,
  siteOf,
  stored,
  unlessSilent,
} from 'shell';
import type { Product } from '../ui/goods/goods';
import { GoodsCard } from '../ui/goods/goods-card';
import { arePaid, toOrders } from '../ui/payment/orders';
import { Missing, needed } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { DrawPopUp, offerDraw } from './draw-pop-up';

/** The orders whose payment has begun last. */
const numbers = stored.list('payingOrders') ?? [];
/** What the mall says of them. `unknown`: it says nothing, or there are none. */
const payment = signal<'asking' | 'paid' | 'unpaid' | 'unknown'>('asking');

replaceable.back = () => goTo('index', 'replace');

ready(() => {
  if (leadsOn()) return;
  set_header('paymentSuccess', '');
  show(<PaymentResult />);
  check();
  recommended.ask();
});

/**
 * The payment gateway says in the address how a payment has ended, and whose it was. One that belongs to another
 * edition ends on that edition's site, and one that was not made among the unpaid orders.
 */
function leadsOn(): boolean {
  const { tradeStatus = '', attach, data = '' } = $_GET;
  const edition = Number(attach);
  const site = [1, 2, 3].includes(edition) && edition !== paySourceMall ? siteOf(edition) : undefined;
  if (tradeStatus === 'success' && site) {
    const query = `unixtime=1031&attach=&data=${data}&tradeStatus=success`;
    openPage(`${site}paymentSuccess.html?${query}`, 'replace');
    return true;
  }
  if (!['fail', 'cancel'].includes(tradeStatus)) return false;
  if (site) openPage(`${site}order.html?key=1`, 'replace');
  else toOrders('unpaid');
  return true;
}

/** The payment services tell the mall by a way of their own, which can take a while. */
const patience = 30_000;
const pause = 2000;
let isChecking = false;

async function check(): Promise<void> {
  if (isChecking || payment.value === 'paid') return;
  isChecking = true;
  payment.value = numbers.length ? 'asking' : 'unknown';
  const end = Date.now() + patience;
  while (payment.value === 'asking') {
    const state = await stateOf();
    if (state === 'paid' || Date.now() + pause > end) payment.value = state;
    else await new Promise((resolve) => setTimeout(resolve, pause));
  }
  isChecking = false;
  // Balance and red packets are others now, and the order may have brought him a chance to draw.
  if (payment.value === 'paid') getUserInfo().then(offerDraw).catch(unlessSilent);
}

async function stateOf() {
  try {
    return (await arePaid(numbers)) ? 'paid' : 'unpaid';
  } catch (reason) {
    if (reason instanceof Refusal) return 'unknown';
    throw reason;
  }
}

// He may have paid in another app meanwhile.
document.addEventListener('visibilitychange', () => document.hidden || check());

const recommended = needed(async () => {
  const products = await askList<Product>('productshow/find_product_show', { is_hot: 1, x: 0, y: 20 });
  return filter_data(products);
});

const texts = {
  asking: ['正在确认支付结果', '请稍候，不要重复付款'],
  paid: ['恭喜您，支付成功！', '您的订单正在快马加鞭的向您赶来！'],
  unpaid: ['还没有收到您的付款', '如果您已经付款，请稍后在订单中查看；没有付款的订单可以在那里继续支付'],
  unknown: ['暂时无法确认支付结果', '请在订单中查看，不要重复付款'],
} satisfies Record<typeof payment.value, [string, string]>;

const lists = { asking: 'all', paid: 'unsent', unpaid: 'unpaid', unknown: 'all' } as const;

function PaymentResult() {
  const state = payment.value;
  const [title, tip] = texts[state];
  return (
    <>
      <section class={`payment-result ${state}`}>
        <div role="status">
          <Sign />
          <h1>{title}</h1>
          <p>{tip}</p>
        </div>
        <button type="button" class="button" onClick={() => toOrders(lists[state])}>
          查看订单
        </button>
        {numbers.length && (state === 'unpaid' || state === 'unknown') ? (
          <button type="button" class="again" onClick={check}>
            重新查询
          </button>
        ) : null}
      </section>
      {followUrl && (
        <section class="official-account">
          <img src={`${assetFolder}official-account.svg`} alt="公众号二维码" width={96} height={96} />
          <p>识别图中二维码进入公众号</p>
        </section>
      )}
      <h2 class="may-like">您可能喜欢</h2>
      <Recommended />
      <DrawPopUp />
    </>
  );
}

const signs = { paid: 'M15 24.500l6.500 6.500L34 18', other: 'M24 14v11l7 4' };

const Sign = () => (
  <svg class="sign" viewBox="0 0 48 48" aria-hidden="true">
    <circle cx="24" cy="24" r="22" />
    <path d={payment.value === 'paid' ? signs.paid : signs.other} />
  </svg>
);

function Recommended() {
  const goods = recommended.answer.value;
  if (!goods)
    return recommended.isMissing.value ? <Missing of={recommended} /> : <Outlines outline="goods-grid" />;
  return (
    <>
      <ul class="goods-grid">
        {goods.map((product) => (
          <GoodsCard key={product.id} product={product} />
        ))}
      </ul>
      <p class="end">没有更多了</p>
    </>
  );
}
