/*
 * Starts a wheel for the current activity, for signed-in members, with the prize address as a card
 * below. Consolation prizes don't count as won.
 */
import { operator, ready } from 'shell';
import { lookForPlace } from '../ui/forms/here-button';
import { currentActivity } from './draw';
import { getShoppingAddress, PrizeAddress } from './prize-address';
import { isRealPrize } from './prizes';
import { startWheel } from './wheel';

startWheel({
  findActivity: currentActivity,
  signsIn: true,
  counts: isRealPrize,
  none: '您还没有中奖物品哦！',
  hasLights: true,
  scene: (
    <>
      <header>
        <h1>幸运大转盘</h1>
        <p>买礼包，抽大奖</p>
      </header>
      <section class="notice">
        <b>【 {operator.brand}回馈抽奖送好礼 】</b>
        8月26日晚20:00-8月31日晚23:59分内购买礼包产品的新老伙伴可参加公司抽奖活动(抽奖用户仅限于规定时间内购买礼包用户)
      </section>
    </>
  ),
  cards: <PrizeAddress />,
  hasGoods: true,
});

ready(() => {
  // The fields of the address card stay locked until this lookup has been answered.
  getShoppingAddress();
  lookForPlace();
});
