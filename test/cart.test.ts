/*
 * Drives the cart page in a browser while the tests read and change the mall's data directly. One
 * shop and one member serve the whole run, so a test that needs known goods begins with openCart,
 * which empties the member's cart and fills it through the mall's own interface. The outcome is
 * then compared from three sides: what the page shows, what rows() finds in the mall, and which
 * requests shop.asked has recorded. Failing or late answers are arranged with shop.mall.next
 * before the request they are meant for goes out.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Locator, Page } from 'playwright-core';
import { cartLines, cartOf, removeFromCart } from '../mall/data/carts';
import { discountOf } from '../mall/data/ways';
import { signedIn } from '../mall/visit';
import type { ChosenGroup } from '../src/checkout/cart';
import { goodsTotal } from '../src/checkout/pricing';
import { arriveAt, openSharedShop, pressBack, type Setting, told, until } from './browser';

const shop = await openSharedShop();
const member = shop.member();

const rows = () => cartLines(shop.mall.mall, member);

/** Goods of two merchants, the one of the second alone. The one put in last stands first. */
const honey = { product_id: 10205, attribute_ids: '1020504' };
const plant = { product_id: 10701, attribute_ids: '' };
const shirt = { product_id: 10402, attribute_ids: '' };

/** The first value of each specification. */
function anyChoice(product_id: number): string {
  // Only attributes of type 2 count. With keys A, A, B and ids 1, 2, 7 the names are A and B, and
  // the first id of each gives '1,7'. A product that is unknown or has no such attributes gives an
  // empty string.
  const values = shop.mall.mall.products.get(product_id)?.product_attribute.filter(({ type }) => type === 2);
  const names = [...new Set(values?.map(({ key }) => key))];
  return names.map((name) => values?.find(({ key }) => key === name)?.id).join(',');
}

/** Opens the cart with these goods in it, and nothing else. */
async function openCart(setting: Setting, goods: { product_id: number; attribute_ids: string }[]) {
  removeFromCart(
    shop.mall.mall,
    member,
    rows().map(({ id }) => id),
  );
  const ask = await signedIn(shop.mall);
  // The line added last stands first in the cart, so honey, plant, shirt are sent as shirt, plant,
  // honey and appear in the order given. The copy is needed because reverse changes an array in
  // place, and this one is the caller's.
  for (const { product_id, attribute_ids } of [...goods].reverse()) {
    const own = attribute_ids || anyChoice(product_id);
    const { errMsg } = await ask('phone/user/add_shop_car', {
      product_id,
      attribute_ids: own,
      product_number: 1,
    });
    assert.equal(errMsg, '');
  }
  // In the app the tab bar leads to it, and keeps it.
  const page = await shop.visit(setting, setting === 'app' ? 'sort.html' : 'cart.html', 'member');
  if (setting === 'app') await (await arriveAt(page, 'sort.html')).click('.tab-bar >> text=购物车');
  const cart = await arriveAt(page, 'cart.html');
  await cart.waitForSelector('.cart-line, .nothing');
  return { page, cart };
}

const line = (cart: Page | Frame, name: string) => cart.locator('.cart-group li', { hasText: name });
const total = async (cart: Page | Frame) => Number((await cart.innerText('.cart-bar .price')).slice(1));
/** What checkout takes for so many of the cart's goods. */
const costOf = (...goods: [one: { product_id: number }, product_number: number][]) =>
  goodsTotal(
    goods.flatMap(([{ product_id }, product_number]) => {
      // The price comes from the line in the mall and the number from the test, because the mall
      // may not have the newest number yet. Goods that are no longer in the cart add nothing to
      // the sum.
      const row = rows().find((one) => one.product_id === product_id);
      return row ? [{ ...row, product_number }] : [];
    }),
    discountOf(shop.mall.mall, member),
  );
const ticks = (cart: Page | Frame) => cart.locator('.tick[aria-checked=true]').count();
const numberOf = (item: Locator) => item.locator('output').innerText();

/**
 * Presses 200 pixels from the left edge and lets go at 80, thus 120 to the left and only 2 down,
 * which reads as a sideways movement. The steps give the page moves between press and release.
 */
async function swipeLeft(page: Page, item: Locator): Promise<void> {
  const box = await item.boundingBox();
  assert(box);
  await page.mouse.move(box.x + 200, box.y + 20);
  await page.mouse.down();
  await page.mouse.move(box.x + 80, box.y + 22, { steps: 4 });
  await page.mouse.up();
}

test('what is ticked arrives at checkout as it stands in the cart', async () => {
  const { page, cart } = await openCart('browser', [honey, plant, shirt]);
  const merchants = new Set(rows().map(({ merchant_id }) => merchant_id));
  assert.equal(merchants.size, 3);
  await cart.click('text=立即购买');
  await told(cart, '您还没有选择商品!');

  // All, without one of them.
  await cart.click('text=全选');
  // Three lines, three merchants and the box for all make 7. Without the shirt, its line, its
  // merchant and the box for all lose their ticks, which leaves 4. This holds only while the goods
  // come from three merchants, as checked above.
  assert.equal(await ticks(cart), 7);
  await line(cart, '衬衫').locator('.tick').click();
  assert.equal(await ticks(cart), 4);
  await line(cart, '蜂蜜').locator('[aria-label=增加]').click();
  await line(cart, '蜂蜜').locator('[aria-label=增加]').click();

  assert.equal(await total(cart), costOf([honey, 3], [plant, 1]));

  // The purchase waits for the last number, and a second tap sends nothing more.
  shop.mall.next('phone/user/update_shop_car', { delay: 400 });
  await line(cart, '蜂蜜').locator('[aria-label=减少]').click();
  const checks = shop.asked('phone/user/find_isxg').length;
  await page.locator('text=立即购买').dblclick();
  await page.waitForURL('**/ensurePurchase.html?cart=1');
  const [check, ...others] = shop.asked('phone/user/find_isxg').slice(checks);
  assert.equal(others.length, 0);
  const asked: ChosenGroup[] = JSON.parse(check?.params.inventoryArr ?? '[]');
  assert.deepEqual(
    asked.flatMap(({ product_list }) => product_list.map((one) => one.product_attribute_names)),
    ['净含量:1kg', '花盆:陶土'],
  );
  const order: ChosenGroup[] = await page.evaluate(() => JSON.parse(localStorage.temporaryOrder));
  const lines = order.flatMap(({ product_list }) => product_list);
  assert.deepEqual(
    lines.map(({ id, product_number, checked, is_autarky }) => [id, product_number, checked, is_autarky]),
    rows()
      .filter(({ product_name }) => !product_name.includes('衬衫'))
      .map(({ id }, place) => [id, place ? 1 : 2, 1, 0]),
  );

  // He comes back to the cart as he left it.
  await page.goBack();
  await page.waitForSelector('.cart-line');
  await page.waitForFunction(() => document.querySelectorAll('.tick[aria-checked=true]').length === 4);
});

test('numbers go out one after another; the last one counts, and a refused one is taken back', async () => {
  const { page, cart } = await openCart('browser', [honey]);
  const item = line(cart, '蜂蜜');
  await item.locator('.tick').click();
  const sent = () =>
    shop
      .asked('phone/user/update_shop_car')
      .map(({ params }) => JSON.parse(params.id_number ?? '')[0].product_number);
  const earlier = sent().length;

  const [more, less] = [item.locator('[aria-label=增加]'), item.locator('[aria-label=减少]')];
  const addFour = async () => {
    for (const _ of [1, 2, 3, 4]) await more.click();
    assert.equal(await numberOf(item), '5');
  };
  // addFour runs as far as its first click and hands back its promise, so the answer is arranged
  // before a request can reach the mall. The first update is held until all four taps are done: 2
  // goes out at once, 3 and 4 are overtaken, and 5 follows.
  let taps = addFour();
  shop.mall.next('phone/user/update_shop_car', { after: taps });
  await taps;
  await until('five in the cart', () => rows()[0]?.product_number === 5);
  assert.deepEqual(sent().slice(earlier), [2, 5]);

  // The first is refused while he goes on, the last one too.
  const addTwoAndBuy = async () => {
    for (const _ of [1, 2]) await more.click();
    await cart.click('text=立即购买');
  };
  taps = addTwoAndBuy();
  // Both taps and the purchase come while updates are refused. The page goes back to 5, the last
  // number that the mall has accepted, and the purchase ends with the refusal.
  shop.mall.next('phone/user/update_shop_car', { refuse: '只剩5件了', after: taps, always: true });
  await taps;
  await told(cart, '只剩5件了');
  assert.equal(await numberOf(item), '5');
  assert.equal(await total(cart), costOf([honey, 5]));
  assert.match(page.url(), /cart\.html$/, 'nothing is bought at a total that he has not seen');

  // No answer came, and yet the mall has done it.
  shop.mall.next('phone/user/update_shop_car', { lose: true });
  await less.click();
  await until('four in the cart', () => rows()[0]?.product_number === 4);
  // Without an answer the page must not simply go back to 5 as after a refusal, for the mall
  // already counts 4.
  await cart.waitForFunction(() => document.querySelector('output')?.textContent === '4');
});

test('the mall has the last word on stock and limits', async () => {
  const { page, cart } = await openCart('browser', [honey]);
  const [row] = cartOf(shop.mall.mall, member);
  const product = shop.mall.mall.products.get(honey.product_id);
  assert(row && product);
  row.product_number = 3;
  product.product_limit = 2;
  await page.reload();
  await cart.click('.cart-line .tick');
  const before = shop.asked('phone/user/find_isxg').length;
  await cart.click('text=立即购买');
  await told(cart, `${product.product_name}仅限购2件!`);
  assert.equal(shop.asked('phone/user/find_isxg').length, before);

  // The 3 in the cart were over the limit of 2, and the page refused without asking. With a limit
  // of 0 the same 3 pass, so now the check goes out and the mall's refusal is shown.
  product.product_limit = 0;
  await page.reload();
  await cart.waitForSelector('.cart-line .tick[aria-checked=true]');
  shop.mall.next('phone/user/find_isxg', { refuse: '秦岭土蜂蜜已售空' });
  await cart.click('text=立即购买');
  await told(cart, '秦岭土蜂蜜已售空');
  assert.equal(await page.evaluate(() => localStorage.temporaryOrder), undefined);
});

test('what was ordered in another tab is not ordered again', async () => {
  const { page, cart } = await openCart('browser', [honey, plant]);
  await cart.click('text=全选');
  removeFromCart(shop.mall.mall, member, [rows()[0]?.id ?? 0]);
  await cart.click('text=立即购买');
  await told(cart, '购物车有变化');
  // The first tap only brings the cart up to date. The plant keeps its tick, so the second tap
  // buys it without any further choice.
  assert.equal(await cart.locator('.cart-line').count(), 1);
  await cart.click('text=立即购买');
  await page.waitForURL('**/ensurePurchase.html?cart=1');
});

test('a swipe uncovers the button that deletes a line', async () => {
  const { page, cart } = await openCart('browser', [honey, plant, shirt]);
  await line(cart, '衬衫').locator('.tick').click();
  shop.mall.next('phone/user/delete_shop_car', { refuse: '系统繁忙' });
  await swipeLeft(page, line(cart, '蜂蜜'));
  // The refusal holds for one request. The line stays open after it, so the second round presses
  // delete without another swipe.
  for (const answer of ['系统繁忙', '删除成功!']) {
    await line(cart, '蜂蜜').locator('text=删除').click();
    await told(cart, answer);
  }
  assert.equal(await cart.locator('.cart-line').count(), 2);
  assert.equal(await ticks(cart), 2, 'the others keep their ticks');

  for (const name of ['衬衫', '龟背竹']) {
    await swipeLeft(page, line(cart, name));
    await line(cart, name).locator('text=删除').click();
    await line(cart, name).waitFor({ state: 'detached' });
    await told(cart, '删除成功!');
  }
  await cart.waitForSelector('text=购物车空空如也~');
  assert.equal(rows().length, 0);
  assert.equal(await cart.locator('.cart-bar').count(), 0, 'there is nothing to buy');
});

test('in the app the cart lives on, and follows what was ordered meanwhile', async () => {
  const { page, cart } = await openCart('app', [honey, plant]);
  await line(cart, '蜂蜜').locator('.tick').click();
  await line(cart, '龟背竹').locator('.tick').click();
  await line(cart, '蜂蜜').locator('.about').click();
  await arriveAt(page, 'goodDetails.html?id=10205');
  removeFromCart(shop.mall.mall, member, [rows()[0]?.id ?? 0]);
  await pressBack(page);
  // The cart's frame has stayed alive under the product page, so the same variable still works.
  // The honey was removed while the cart was out of sight and has to go once it is in front again.
  // The plant's line, its merchant and the box for all make the 3 ticks.
  await line(cart, '蜂蜜').waitFor({ state: 'detached' });
  assert.equal(await ticks(cart), 3, 'what is still there keeps its ticks');

  // The tab shows it afresh.
  await cart.click('.tab-bar >> text=分类');
  const sort = await arriveAt(page, 'sort.html');
  await sort.click('.tab-bar >> text=购物车');
  await arriveAt(page, 'cart.html');
  // Coming by the tab bar is a new start: the ticks are gone, whereas the way back from a product
  // kept them.
  await cart.waitForFunction(() => !document.querySelector('.tick[aria-checked=true]'));
});

test('a cart that does not arrive can be asked for again; a guest signs in', async () => {
  // The failure stands until next is called again without an answer, as below. A single one would
  // not do if the browser repeats the request by itself.
  shop.mall.next('phone/user/find_shop_car', { drop: true, always: true });
  const page = await shop.visit('browser', 'cart.html', 'member');
  await page.waitForSelector('text=加载失败');
  shop.mall.next('phone/user/find_shop_car');
  await page.click('text=重新加载');
  await page.waitForSelector('.cart-line, .nothing');
  const guest = await shop.visit('browser', 'cart.html');
  await guest.waitForURL(/login\.html\?redirect=cart/);
});
