import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { frontFrame, openShop, type Shop } from './browser';

let shop: Shop;
before(async () => {
  shop = await openShop();
});
after(() => shop.close());
afterEach(() => Promise.all(shop.browser.contexts().map((context) => context.close())));

const stored = (page: Page, key: string) => page.evaluate((key) => localStorage.getItem(key), key);

/** The prices of the goods in sight, in their order, once they are these many. */
async function prices(page: Page): Promise<number[]> {
  await page.waitForSelector('ul[aria-busy="false"] .goods-card');
  const texts = await page.locator('ul[aria-busy] .price').allTextContents();
  return texts.map((text) => Number(text.replace('￥', '')));
}

const search = async (page: Page, keyword: string) => {
  await page.fill('input', keyword);
  await page.press('input', 'Enter');
};

test('a shopper goes from a department to its goods, and finds his place again', async () => {
  const page = await shop.visit('browser', 'sort.html');
  await page.click('.panes nav >> text=母婴玩具');
  await page.waitForSelector('.panes nav [aria-current] >> text=母婴玩具');
  const heading = await page.locator('.parts h2', { hasText: '母婴玩具' }).boundingBox();
  const pane = await page.locator('.parts').boundingBox();
  assert(heading && pane && Math.abs(heading.y - pane.y) < 2);

  await page.click('.parts >> text=喂养用品');
  await page.waitForURL(/sortProductListShow\.html\?id=1052&fid=105&index=2$/);
  await page.waitForSelector('.tab-strip [aria-current] >> text=喂养用品');
  await page.waitForSelector('.goods-card >> text=奶瓶');
  await page.click('.tab-strip >> text=益智玩具');
  await page.click('.goods-card >> text=积木机器人');
  await page.waitForURL(/goodDetails\.html\?id=\d+$/);
  await page.goBack();
  await page.waitForSelector('.tab-strip [aria-current] >> text=益智玩具');

  await page.goto(page.url().replace(/index=\d/, 'index=3'));
  await page.waitForSelector('.tab-strip [aria-current] >> text=文具童书');
  await page.goto(page.url().replace(/index=\d/, 'index=30'));
  await page.waitForSelector('.tab-strip [aria-current] >> text=全部');
  await page.waitForSelector('.goods-card');
  await page.locator('.paged-list-foot').scrollIntoViewIfNeeded();
  await page.waitForSelector('text=已经显示全部产品了');
  const goods = [...shop.mall.mall.products.values()].filter(
    ({ column_ids, is_address }) => column_ids.split(',').includes('1050') && !is_address,
  );
  assert(goods.length > 10);
  assert.equal(await page.locator('.goods-card').count(), goods.length);
});

test('the columns are asked for once in a while, and again after a failure', async () => {
  const page = await shop.visit('browser', 'rule.html');
  let asked = 0;
  let isDown = true;
  await page.route(/find_column\.shtml\?column_type=2/, (route) => {
    asked += 1;
    return isDown ? route.abort() : route.fallback();
  });
  await page.goto(page.url().replace('rule', 'sort'));
  await page.waitForSelector('text=加载失败');
  await page.click('text=请输入关键词');
  await page.waitForURL(/search\.html$/);
  await page.goBack();

  await page.waitForSelector('text=加载失败');
  isDown = false;
  await page.click('text=加载失败');
  await page.waitForSelector('.parts >> text=新鲜水果');
  const before = asked;
  await page.reload();
  await page.waitForSelector('.parts >> text=新鲜水果');
  assert.equal(asked, before);

  await page.evaluate(() => {
    const record = JSON.parse(localStorage.sortListData_1);
    localStorage.sortListData_1 = JSON.stringify({ ...record, time: record.time - 36 * 60_000 });
  });
  await page.reload();
  await page.waitForSelector('.parts >> text=新鲜水果');
  assert.equal(asked, before + 1);
});

test('a department with nothing to show leads home, and flash sales say what is left', async () => {
  const page = await shop.visit('browser', 'sortProductListShow.html?id=1&fid=999&index=0');
  await page.waitForURL(/index\.html$/);

  const { products } = shop.mall.mall;
  const [first, second] = [...products.values()].filter(({ column_ids }) => column_ids.includes('1091'));
  assert(first && second);
  Object.assign(first, { product_stock: 0, product_sales: 0 });
  Object.assign(second, { product_stock: 30, product_sales: 70 });
  await page.goto(page.url().replace('index.html', 'sortProductListShow.html?id=1091&fid=109&index=0'));
  const card = (name: string) => page.locator('.goods-card', { hasText: name });
  await card(second.product_name).getByText('剩余30%').waitFor();
  await card(first.product_name).getByText('剩余0%').waitFor();
  assert(await card(first.product_name).getByRole('button').isDisabled());
});

test('a shopper searches, sorts by price both ways, and finds his keywords again', async () => {
  const page = await shop.visit('browser', 'search.html');
  await page.waitForSelector('text=暂无历史搜索');
  await search(page, '鞋');
  const unsorted = await prices(page);
  const rising = unsorted.toSorted((a, b) => a - b);
  const isSorted = (wanted: number[]) =>
    page.waitForFunction(
      (wanted) =>
        [...document.querySelectorAll('ul[aria-busy="false"] .price')]
          .map(({ textContent }) => Number(textContent?.replace('￥', '')))
          .join() === wanted.join(),
      wanted,
    );
  await page.click('.order-bar >> text=价格');
  await isSorted(rising);
  await page.click('.order-bar >> text=价格');
  await isSorted(rising.toReversed());
  assert.equal(await stored(page, 'typeDesc'), 'desc');

  await page.reload();
  await isSorted(rising.toReversed());
  assert.equal(await page.inputValue('input'), '鞋');

  await search(page, '米,面');
  await page.waitForSelector('text=暂无搜索结果');
  assert.equal(await page.locator('.order-bar').count(), 0);
  await page.click('[aria-label="清除"]');
  assert.equal(await stored(page, 'searchkey'), null);
  await page.reload();
  const [history] = await page.locator('.search-words ul').all();
  assert.deepEqual(await history?.locator('li').allTextContents(), ['米,面', '鞋']);
  await page.click('.search-words >> text=鞋');
  await page.waitForSelector('.goods-card');
});

test('results belong to the last search, whichever answer comes last', async () => {
  const page = await shop.visit('browser', 'search.html');
  let letGo = () => {};
  const slow = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const keyword = (word: string) => (address: URL) => address.searchParams.get('key_word') === word;
  await page.route(keyword('草莓'), async (route) => {
    await slow;
    await route.fallback();
  });
  await search(page, '草莓');
  await search(page, '耳机');
  await page.waitForSelector('.goods-card >> text=耳机');
  const late = page.waitForResponse((response) => keyword('草莓')(new URL(response.url())));
  letGo();
  await (await late).finished();
  await page.waitForTimeout(100);
  assert.equal(await page.locator('.goods-card >> text=草莓').count(), 0);
});

test('search works without hot words, and a failed search can be repeated', async () => {
  const page = await shop.visit('browser', 'rule.html');
  let isDown = true;
  await page.route(/esHotSearch/, (route) => route.abort());
  await page.route(/find_search/, (route) => (isDown ? route.abort() : route.fallback()));
  await page.goto(page.url().replace('rule', 'search'));
  await page.waitForSelector('text=暂无热门搜索');
  await search(page, '耳机');
  await page.waitForSelector('text=加载失败');
  isDown = false;
  await page.click('text=加载失败');
  await page.waitForSelector('.goods-card >> text=耳机');

  isDown = true;
  await search(page, '草莓');
  await page.waitForSelector('text=加载失败');
  isDown = false;
  await page.click('text=加载失败');
  await page.waitForSelector('.goods-card >> text=草莓');
  assert.equal(await page.locator('.goods-card >> text=耳机').count(), 0);
});

test('the search button of the app begins a new search', async () => {
  const phone = await shop.visit('app', 'sort.html');
  const categories = await frontFrame(phone);
  await categories.evaluate(() => localStorage.setItem('searchkey', '草莓'));
  await categories.click('.title-bar [aria-label="搜索"]');
  await phone.waitForFunction(() => window.phone.front()?.key === 'search');
  const front = await frontFrame(phone);
  await front.waitForSelector('text=热门搜索');
  assert.equal(await front.inputValue('input'), '');
});
