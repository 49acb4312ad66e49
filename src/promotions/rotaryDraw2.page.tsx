/*
 * Starts a wheel for the 11 November draw, with its prizes and the packages written out below it.
 * What counts as won depends on how many prizes the wheel has: with eight everything does, with
 * another number the consolation is left out.
 */
import { ProductList, strip } from '../ui/modules/product-lists';
import { isRealPrize } from './prizes';
import { startWheel } from './wheel';
import { elevenPeriod } from './wheel-angle';

/** The packages that brought a draw, as they are sold now. */
const goods = [879, 1287, 947, 503, 862, 898, 1303, 861, 1217, 474, 1216];
/**
 * `ProductList` takes its content as JSON text: one entry whose `chooseProduct` lists the ids in
 * the order above.
 */
const chosen = JSON.stringify([{ chooseProduct: goods.map((id) => ({ id })) }]);

// `elevenPeriod` is passed uncalled, since its result depends on the time it is given.
startWheel({
  findActivity: async () => ({ period: elevenPeriod }),
  // Among eight prizes none is a consolation.
  counts: (won, prizes) => prizes === 8 || isRealPrize(won),
  title: '中奖物品：',
  none: '您还没有中奖物品！',
  isBrief: true,
  scene: (
    <header>
      <h1>双11 大抽奖</h1>
      <p>购买礼包，即可抽奖</p>
    </header>
  ),
  cards: (
    <>
      <section class="card all-to-win">
        <h2>奖品如下：</h2>
        <p>【一等奖】1名：价值11111元礼包产品</p>
        <h2>其他奖项：</h2>
        <ol>
          <li>智能手机，价值1999元</li>
          <li>紫砂茶壶，价值599元</li>
          <li>羊毛围巾，价值299元</li>
          <li>秦岭土蜂蜜，价值199元</li>
          <li>手工月饼礼盒，价值111元</li>
          <li>111元期权</li>
          <li>111元购物红包</li>
        </ol>
      </section>
      <section class="card">
        <h2>礼包产品</h2>
        <ProductList content={chosen} form={strip} />
      </section>
    </>
  ),
});
