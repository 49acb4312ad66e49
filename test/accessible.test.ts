/*
 * Walks through the shop as a signed-in member, one tap after another, and examines what is on
 * screen at each stop for barriers and lost layout. Four lanes draw walks from one queue, each
 * walk with a visitor of its own, and add what they find to one list. That list is compared when
 * the lanes are done, so one barrier doesn't hide the next. A walk is an address followed by
 * selectors: each selector is waited for, then the page is examined, then the selector is tapped,
 * except for the last.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { findBarriers } from './accessible';
import { openShop } from './browser';
import { findLostLayout } from './old-layout';

/**
 * What shows itself only to somebody who taps: from a page by one tap after the other, up to something that is then to
 * be seen. The crawl sees to the pages themselves.
 */
const walks = [
  [
    'goodDetails.html?id=10205',
    'text=立即购买',
    '.values button',
    'text=确定',
    // Its total is pale until it is known.
    '.pay-bar[aria-busy=false] >> text=立即付款',
  ],
  [
    'goodDetails.html?id=10205',
    'text=加入购物车',
    '.values button',
    'text=确定',
    '.buy-bar :text-is("购物车")',
    '.cart-line',
  ],
  ['goodDetails.html?id=10205', 'text=领券', 'text=立即领取'],
  ['goodDetails.html?id=10205', 'text=分享', 'text=长按图片'],
  ['goodCommentList.html?goodId=10205', '.comment-media button', '.page-cover'],
  ['order.html?key=1', 'text=取消订单', 'text=其他原因'],
  ['order.html?key=1', 'text=去付款', 'text=余额支付', 'text=立即付款', '.keypad'],
  ['order.html?key=1', 'text=去付款', 'text=好友代付', 'text=立即付款', 'text=发送'],
  ['order.html?key=3', 'text=查看物流', '.timeline'],
  [
    'order.html?key=3',
    '.order-card .body',
    'text=退款',
    'text=退货退款',
    'text=选择退款原因',
    'text=质量问题',
  ],
  ['order.html?key=4', 'text="评价"', 'textarea'],
  [
    'nearshops.html',
    '.shop-rows li',
    'text=日用百货',
    '.tab-pager > :not([inert]) [aria-label=增加]',
    '.cart',
    '.cart',
    '.shop-cart',
  ],
  ['offlinePay.html?id=1&type=2', 'text=确认支付'],
  ['livePlayer.html?id=1&liveId=1&userId=5', '[aria-label=送礼物]', 'text=充值', 'text=1.00元', '.keypad'],
  ['alliance/index.html', '[aria-label=更多]', 'text=付款码', '.code-card img'],
  ['alliance/store.html?id=1', 'text=评论', '.merchant-reviews >> text=匿名用户'],
  ['alliance/store.html?id=1', 'text=定位', '[aria-label=打开地图应用]', '.map-apps'],
  ['alliance/offlinePay.html?id=1&type=2', '.counter-amount', '.counter-keys'],
  ['message.html', 'text=动态', 'text=会员日', 'text=亲爱的用户'],
  ['makeAddress.html?id=1', 'button:has-text("浙江省")', '.entries >> text=北京市'],
  ['amendUserInfo.html', 'button:has-text("1988")', 'text=确定'],
  ['personal.html', 'text=领取分红', '[aria-label=收下]'],
  ['setting.html', 'text=退出当前账户', 'text=取消'],
  ['search.html', 'text=草莓', '.goods-card'],
  ['index.html', 'button:has-text("杭州")', 'text=上海'],
  ['wallet.html?type=amount', '.movement', '.line-details'],
  ['exchange.html', 'text=查看规则', '.rule'],
  ['rotaryDraw.html', 'text=开始博饼', '.dice-result'],
  ['pubIndex.html?p=transaction', '.order-row .deal', '.deal-sheet .amount'],
  ['pubIndex.html?p=transaction', 'text=行情', '.quote button.name', '.choose-one'],
  ['stock.html', 'text=激励期权', 'text=点击查看', 'text=期权转换', '.option-cover .amount'],
  ['pubIndex.html?p=perBonus', 'td button', '.subord'],
  [
    'pubIndex.html?p=cloudstore&type=retail',
    '[aria-label=增加]',
    'text=去出仓',
    'text=新用户注册',
    'text=请选择省市区',
    '.entries',
  ],
];

test('sheets, dialogs and the pages behind them can be used by everybody', async (t) => {
  const shop = await openShop();
  t.after(shop.close);
  const barriers: string[] = [];
  const queue = [...walks];
  // The lanes run side by side on one thread, and shift() has no await within it, so no walk is
  // taken twice. A lane ends when the queue gives undefined.
  const lanes = Array.from({ length: 4 }, async () => {
    for (let walk = queue.shift(); walk; walk = queue.shift()) {
      const [address, ...things] = walk;
      const page = await shop.newVisitor('browser', 'member');
      await page.emulateMedia({ reducedMotion: 'reduce' });
      // Permission and position are set before the page opens, so that it can ask for them while
      // loading and no prompt stands in the way.
      await page.context().grantPermissions(['geolocation']);
      await page.context().setGeolocation({ longitude: 120.13, latitude: 30.277 });
      await page.goto(`${shop.mall.url}/dist/${address}`);
      for (const [place, thing] of things.entries()) {
        // The examination has to wait for this, or it would judge a sheet that is still to come.
        await page.locator(thing).first().waitFor();
        const frame = page.mainFrame();
        const found = [...(await findBarriers(frame)), ...(await findLostLayout(frame))];
        // Names the taps made so far, without the one to come: with "text=查看物流" and ".timeline",
        // the first stop is reported as "order.html?key=3", the second as "order.html?key=3 >
        // text=查看物流".
        barriers.push(
          ...found.map((barrier) => `${[address, ...things.slice(0, place)].join(' > ')}: ${barrier}`),
        );
        // The last selector is only to be seen. Tapping it would lead to something that nobody
        // examines.
        if (place < things.length - 1) await page.click(thing);
      }
      await page.context().close();
    }
  });
  // A selector that doesn't appear in time rejects here, before the barriers are compared.
  await Promise.all(lanes);
  assert.deepEqual(barriers, []);
});
