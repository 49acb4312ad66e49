import {
  $_GET,
  askList,
  filter_data,
  goTo,
  openPage,
  passing,
  paySourceMall,
  ready,
  replaceable,
  set_header,
  show,
  siteOf,
  stored,
} from 'shell';
import type { Product } from '../ui/goods/goods';
import { GoodsCard } from '../ui/goods/goods-card';
import { keepPlace } from '../ui/lists/place';
import { arePaid, toOrders } from '../ui/payment/orders';
import { OfficialAccount, PaymentResult, paymentCheck } from '../ui/payment/result';
import { RuledHeading } from '../ui/texts/ruled-heading';
import { Missing, needed } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { DrawPopUp, offerDraw } from './draw-pop-up';

/** The orders whose payment has begun last: in this tab, or in another one, which the payment has led out of. */
const numbers = passing.list('payingOrders') ?? stored.list('payingOrders') ?? [];
/** The order may have brought him a chance to draw. */
const payment = paymentCheck(numbers.length ? () => arePaid(numbers) : undefined, offerDraw);

replaceable.back = () => goTo('index', 'replace');

ready(() => {
  if (leadsOn()) return;
  set_header('paymentSuccess', '');
  show(<Page />);
  keepPlace(document.documentElement);
  payment.check();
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

const recommended = needed(async () => {
  const products = await askList<Product>('productshow/find_product_show', { is_hot: 1, x: 0, y: 20 });
  return filter_data(products);
});

const lists = { asking: 'all', paid: 'unsent', unpaid: 'unpaid', unknown: 'all' } as const;

const Page = () => (
  <>
    <PaymentResult of={payment} canAsk={numbers.length > 0} toOrders={(state) => toOrders(lists[state])} />
    <OfficialAccount />
    <RuledHeading>您可能喜欢</RuledHeading>
    <Recommended />
    <DrawPopUp />
  </>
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
