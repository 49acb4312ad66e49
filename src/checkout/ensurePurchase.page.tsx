/*
 * Runs the checkout page, which has three faces: a notice when the goods are at fault, the placed
 * orders once there are any, and otherwise the form with address, goods, amounts and pay bar.
 * Prices and address are fetched only for the form. Going back is intercepted, so that he is asked
 * before he gives up.
 */
import './ensurePurchase.css';
import {
  goTo,
  Nothing,
  offer,
  pageTitle,
  pop_init,
  ready,
  replaceable,
  set_header,
  show,
  unlessSilent,
  whenShown,
} from 'shell';
import { Awaited } from '../ui/waiting/needed';
import { getUserAddress } from './ensurePurchase/address';
import { Amounts, PayBar } from './ensurePurchase/amounts';
import { findPrices, userInfo } from './ensurePurchase/bill';
import { Confirmation } from './ensurePurchase/confirmation';
import { Contact, Destination } from './ensurePurchase/destination';
import { fault, giveUp, orderData } from './ensurePurchase/goods';
import { MerchantGoods } from './ensurePurchase/merchant-goods';
import { findPlaced, orderInfo } from './ensurePurchase/place-orders';
import { isPaid, Placed } from './ensurePurchase/placed';
import { WayChoice } from './ensurePurchase/way-choice';

ready(() => {
  pageTitle.value = '确认订单';
  set_header('ensurePurchase', '确认订单');
  show(<EnsurePurchase />);
  if (fault || findPlaced()) return;
  findPrices();
  getUserAddress();
  // Looks for a placed order first on each return. getUserAddress can reject while an address that
  // still holds is on show, hence the catch.
  whenShown(() => findPlaced() || getUserAddress().catch(unlessSilent));
});
offer({
  getUserAddress() {
    // Calls the imported function, not this method: a method's short form makes no name in its own
    // scope. Once orders are placed the address is left as it is.
    if (!fault && !orderInfo.value) getUserAddress();
  },
});

replaceable.back = () => {
  // Leaves without asking after a fault, when paid, or when the list of orders is empty. A null
  // orderInfo gives undefined here, not 0, so the question is put.
  if (fault || isPaid.value || orderInfo.value?.orders.length === 0) return giveUp();
  const question = pop_init('leaving', true);
  const stay = () => question.hide();
  const give_up = () => {
    question.hide();
    giveUp();
  };
  question.show(
    <>
      <h2>订单已生成，确定放弃付款吗？</h2>
      <p>喜欢的商品可能会被抢空哦</p>
      <div class="answers">
        <button type="button" class="button soft grey" onClick={give_up}>
          暂时放弃
        </button>
        <button type="button" class="button" onClick={stay}>
          我再想想
        </button>
      </div>
    </>,
  );
};

function EnsurePurchase() {
  if (fault) return <NoGoods />;
  // Comes before the test of userInfo, so placed orders show even when that is missing.
  if (orderInfo.value) return <Placed />;
  if (userInfo.isMissing.value) return <Awaited of={userInfo} name="订单" />;
  return (
    <div class="checkout">
      <Destination />
      {orderData.value.map((group, place) => (
        <MerchantGoods key={place} group={group} place={place} />
      ))}
      <Amounts />
      <WayChoice />
      <Contact />
      <PayBar />
      <Confirmation />
    </div>
  );
}

const NoGoods = () => (
  <Nothing picture="shopping-cart" lead={['返回购物车', () => goTo('cart', 'replace')]}>
    {fault === 'mixed' ? '订单出现错误，请联系管理员' : '没有要结算的商品'}
  </Nothing>
);
