/*
 * Checks the lists of goods, by department and by search: what they show, where the reader stands
 * when he returns, and how many requests that costs. The usual path is that fill puts numbered
 * goods into the mall's product map, scrollTo goes to one of them and measures its place, the test
 * leaves and comes back, and standsAt waits for the same place. One shop serves all tests and what
 * fill adds stays in it, so tests take columns that the others don't count on. Failures and delays
 * come from routes in the browser or from shop.mall.next.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Frame, Page } from 'playwright-core';
import type { Product } from '../mall/data/products';
import { arriveAt, frontFrame, openSharedShop, restsAtItsPlace, toLast, unlessLeft } from './browser';

const shop = await openSharedShop();

const stored = (page: Page, key: string) => page.evaluate((key) => localStorage.getItem(key), key);

/** The prices of the goods in sight, in their order, once they are these many. */
async function prices(page: Page): Promise<number[]> {
  // Waits until the list is no longer marked busy and has at least one card; a search without
  // results would run into the timeout here.
  await page.waitForSelector('ul[aria-busy="false"] .goods-card');
  const texts = await page.locator('ul[aria-busy] .price').allTextContents();
  return texts.map((text) => Number(text.replace('￥', '')));
}

const search = async (page: Page, keyword: string) => {
  await page.fill('input', keyword);
  await page.press('input', 'Enter');
};

/** Adds goods of one name to a column, numbered from 1. Some of their cards are higher than others. */
function fill(column: number, name: string, count: number, differences: Partial<Product> = {}): void {
  const { products } = shop.mall.mall;
  const [model] = [...products.values()].filter(({ is_address }) => !is_address);
  assert(model);
  for (let number = 1; number <= count; number += 1) {
    // The id is made of column and number, so number 45 of column 1052 gets 1052045, and a column
    // has room for 999. A second call with the same numbers replaces the goods instead of adding
    // to them. The integral runs 5, 10, 0 and again from 5. The differences come last and may
    // override anything, even the id.
    const product = {
      ...model,
      id: column * 1000 + number,
      column_ids: String(column),
      product_name: `${name} ${number}`,
      product_integral: (number % 3) * 5,
      is_self: 0,
      activity_image: '',
      ...differences,
    };
    products.set(product.id, product);
  }
}

/** Scrolls on to a card, however many pages that takes, and says how far down the screen it stands then. */
async function scrollTo(page: Frame, name: string): Promise<number> {
  // This is repeated inside the page until it returns a card. As long as the wanted one isn't
  // loaded, the last card is scrolled into view, which makes the list fetch more. With tabs, only
  // the one in sight is searched, since the others keep cards of their own.
  await page.waitForFunction((name) => {
    const tab = document.querySelector('.tab-pager > [aria-hidden="false"]') ?? document;
    const cards = [...tab.querySelectorAll('.goods-card')];
    const card = cards.find(({ textContent }) => textContent?.includes(name));
    (card ?? cards.at(-1))?.scrollIntoView({ block: 'center' });
    return card;
  }, name);
  await restsAtItsPlace(page);
  return page.getByText(name, { exact: true }).evaluate((text) => text.getBoundingClientRect().top);
}

/**
 * Waits instead of comparing once, because the goods have to arrive again before the place can be
 * restored. It takes the first card of that name, hidden tabs included, so the name must be unique
 * on the page.
 */
const standsAt = (page: Frame, name: string, top: number) =>
  page.waitForFunction(
    ([name, top]) => {
      const names = [...document.querySelectorAll('.goods-name')];
      const place = names.find(({ textContent }) => textContent === name)?.getBoundingClientRect();
      return place && Math.abs(place.top - top) < 3;
    },
    [name, top] as const,
  );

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
  // One step back led from the product to the tab turned to last, and one more leaves the list
  // altogether: turning tabs adds nothing to the history.
  await page.goBack();
  await page.waitForSelector('.panes nav [aria-current] >> text=母婴玩具');
  await page.goForward();

  await page.goto(page.url().replace(/index=\d/, 'index=3'));
  await page.waitForSelector('.tab-strip [aria-current] >> text=文具童书');
  // The index in the address decides which tab is open. One beyond the last tab, like 30, falls
  // back to the tab for all goods.
  await page.goto(page.url().replace(/index=\d/, 'index=30'));
  await page.waitForSelector('.tab-strip [aria-current] >> text=全部');
  await toLast(page.locator('.goods-card'));
  await page.waitForSelector('text=已经显示全部产品了');
  // column_ids is a list with commas, so it is split and compared whole; a plain search for 1050
  // would also find a longer number that contains it.
  const goods = [...shop.mall.mall.products.values()].filter(
    ({ column_ids, is_address }) => column_ids.split(',').includes('1050') && !is_address,
  );
  assert(goods.length > 10);
  assert.equal(await page.locator('.goods-card').count(), goods.length);
});

for (const setting of ['browser', 'wechat'] as const) {
  test(`whoever comes back to goods finds the row that he left in each tab (${setting})`, async () => {
    // The second setting fills the same ids again, which replaces the goods, so both runs see
    // equal lists.
    fill(1052, '小碗', 60);
    fill(1053, '铅笔', 30);
    const address = 'sortProductListShow.html?id=1052&fid=105&index=2';
    const page = await shop.visit(setting, address);
    let list = await arriveAt(page, address);
    await list.waitForSelector('.goods-card');
    const bowl = await scrollTo(list, '小碗 45');
    await list.click('.tab-strip >> text=文具童书');
    const pencil = await scrollTo(list, '铅笔 21');

    await list.click('text="铅笔 21"');
    await arriveAt(page, 'goodDetails.html?id=1053021');
    const asked = shop.asked('common/find_column_product').length;
    await page.goBack();
    list = await arriveAt(page, address);
    await standsAt(list, '铅笔 21', pencil);
    await list.click('.tab-strip >> text=喂养用品');
    await standsAt(list, '小碗 45', bowl);
    // Both tabs together may cost four requests at most, so the rows down to number 45 cannot be
    // fetched again in many small pages.
    assert(shop.asked('common/find_column_product').length - asked <= 4);

    // Going to an address is a new visit, unlike going back, and has to begin at the top. The
    // navigation can destroy the context in which evaluate runs, and that rejection goes to
    // unlessLeft.
    await list.evaluate(() => location.assign(location.href.replace('index=2', 'index=3'))).catch(unlessLeft);
    list = await arriveAt(page, address.replace('index=2', 'index=3'));
    await list.waitForSelector('text="铅笔 1"');
    assert.equal(await list.locator('.pull-down').evaluate((box) => box.scrollTop), 0);
  });
}

test('WeChat shares the part of a department to which a visitor has turned', async () => {
  const address = 'sortProductListShow.html?id=1052&fid=105&index=2';
  const phone = await shop.visit('wechat', address);
  const shares = (query: string) =>
    phone.waitForFunction((query) => {
      // An exception would end the waiting at once. As long as there is no message with a valid
      // link, the answer is false and the question is put again.
      try {
        return new URL(window.phone.shareMessage().link).search === query;
      } catch {
        return false;
      }
    }, query);
  await shares('?id=1052&fid=105&index=2');
  await (await arriveAt(phone, address)).click('.tab-strip >> text=文具童书');
  await shares('?id=1053&fid=105&index=3');
});

test('whoever comes back far down a list has it in parts, the lost one asked for again', async () => {
  fill(1051, '水杯', 320);
  const address = 'sortProductListShow.html?id=1051&fid=105&index=1';
  const page = await shop.visit('browser', address);
  const list = await arriveAt(page, address);
  await list.waitForSelector('.goods-card');
  const cup = await scrollTo(list, '水杯 285');
  await list.click('text="水杯 285"');
  await arriveAt(page, 'goodDetails.html?id=1051285');
  const before = shop.asked('common/find_column_product').length;
  // Only one request is lost, so the same one gets through when it is asked for again below.
  await page.route(/find_column_product.*[?&]x=100&/, (route) => route.abort(), { times: 1 });
  await page.goBack();
  await page.waitForSelector('text=加载失败');
  // One has gone to the head of the list meanwhile, and moves the others on.
  const { products } = shop.mall.mall;
  const all = [...products];
  const last = products.get(1051320);
  assert(last);
  products.clear();
  // A Map keeps the order of first insertion, and setting a key again doesn't move it. Number 320
  // is therefore put in first and stays in front when it turns up again in the copy; the goods
  // that stood before it move on by one place.
  for (const [id, product] of [[last.id, last] as const, ...all]) products.set(id, product);
  await page.click('text=重新加载');
  await standsAt(await arriveAt(page, address), '水杯 285', cup);
  const names = await page.locator('.tab-pager > [aria-hidden="false"] .goods-name').allTextContents();
  // After that move a part fetched later can bring goods that an earlier part has brought already.
  // Each name must still be shown once.
  assert.equal(new Set(names).size, names.length);
  const sizes = shop.asked('common/find_column_product').slice(before);
  assert(sizes.every(({ params }) => Number(params.y) <= 100));
});

test('the columns are asked for once in a while, and again after a failure', async () => {
  const page = await shop.visit('browser', 'rule.html');
  let asked = 0;
  let isDown = true;
  // The handler looks at isDown for each request, so the test can switch the failure on and off
  // without a new route. Requests that fail are counted too.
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
  await page.click('text=重新加载');
  await page.waitForSelector('.parts >> text=新鲜水果');
  const before = asked;
  await page.reload();
  await page.waitForSelector('.parts >> text=新鲜水果');
  assert.equal(asked, before);

  await page.evaluate(() => {
    // Instead of waiting, the test makes the stored columns 36 minutes older. That is enough for
    // one new request on the next visit, where the reload before needed none.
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

  const hour = 3600_000;
  const now = Date.now();
  // 30 in stock and 70 sold give 30 of 100, hence the 30% below. The case with 0 and 0 has to show
  // 0% although there is nothing to divide by.
  const running = {
    qg_start_time: now - hour,
    qg_end_time: now + hour,
    product_stock: 30,
    product_sales: 70,
  };
  const cases: [name: string, sale: Partial<Product>, words: string[], isOpen: boolean][] = [
    ['正在卖', { is_designat: 1, product_integral: 4 }, ['剩余30%', '消耗 4 红包', '立即秒杀'], true],
    ['卖光了', { product_stock: 0, product_sales: 0 }, ['剩余0%', '已抢光'], false],
    ['过去了', { qg_end_time: now - 1 }, ['已结束'], false],
    ['快到了', { qg_start_time: now + hour, qg_end_time: now + 2 * hour }, ['即将开始'], true],
    ['就要卖', { qg_start_time: now + 3000 }, ['立即秒杀'], true],
  ];
  // fill numbers from 1 and would give all five the id 1091001, each replacing the one before. The
  // id set here overrides that and gives 1091000 to 1091004.
  for (const [place, [name, sale]] of cases.entries())
    fill(1091, name, 1, { ...running, ...sale, id: 1091000 + place });
  await page.goto(page.url().replace('index.html', 'sortProductListShow.html?id=1091&fid=109&index=0'));
  for (const [name, , words, isOpen] of cases) {
    const card = page.locator('.goods-card', { hasText: name });
    for (const word of words) await card.getByText(word).waitFor({ state: 'attached' });
    assert.equal(await card.getByRole('button').isEnabled(), isOpen, name);
  }
});

test('a shopper searches, sorts by price both ways, and finds his keywords again', async () => {
  const page = await shop.visit('browser', 'search.html');
  await search(page, '  ');
  await page.waitForSelector('text=暂无历史搜索');
  await search(page, ' 鞋 ');
  const unsorted = await prices(page);
  const rising = unsorted.toSorted((a, b) => a - b);
  // Only the prices are compared, so goods of equal price may stand in either order.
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
  const history = page.locator('.search-words ul').first();
  await history.locator('li').first().waitFor();
  // The newest keyword comes first, the one with a comma stays in one piece, and the blank search
  // has left no entry.
  assert.deepEqual(await history.locator('li').allTextContents(), ['米,面', '鞋']);
  await page.click('.search-words >> text=鞋');
  await page.waitForSelector('.goods-card');
});

test('whoever comes back to a search finds it where he left it, also after another one', async () => {
  fill(1062, '茶杯', 60);
  const page = await shop.visit('browser', 'search.html');
  await search(page, '茶杯');
  await page.waitForSelector('text="茶杯 1"');
  const cup = await scrollTo(page.mainFrame(), '茶杯 38');
  await page.click('text="茶杯 38"');
  await page.waitForURL(/goodDetails/);
  await page.goto(page.url().replace(/goodDetails.*/, 'sort.html'));
  await page.click('text=请输入关键词');
  await page.waitForSelector('text=热门搜索');
  await search(page, '耳机');
  await page.waitForSelector('.goods-card >> text=耳机');

  // The history holds the search for cups, the product, the sort page and the search for
  // headphones, so three steps back lead to the first. By then the last keyword is another one,
  // yet the page must show its own.
  await page.evaluate(() => history.go(-3)).catch(unlessLeft);
  await page.waitForSelector('text="茶杯 38"');
  await standsAt(page.mainFrame(), '茶杯 38', cup);
  assert.equal(await page.inputValue('input'), '茶杯');
  await search(page, '茶杯 5');
  await page.waitForSelector('text="茶杯 50"');
  assert.equal(await page.locator('.pull-down').evaluate((box) => box.scrollTop), 0);
});

test('a list asks no more than it has to, whatever the mall answers', async () => {
  const path = 'common/find_column_product';
  const page = await shop.visit('browser', 'rule.html');
  let data: object | null = {};
  await page.route(`**/${path}.shtml*`, (route) => {
    return data ? route.fulfill({ json: { status: '0', errMsg: '', data } }) : route.fallback();
  });
  const open = (column: number) =>
    page.goto(page.url().replace(/[^/]*$/, `sortProductListShow.html?id=${column}&fid=107&index=1`));
  const questions: string[] = [];
  page.on('request', (request) => request.url().includes(path) && questions.push(request.url()));
  await open(1071);
  await page.waitForSelector('text=加载失败');
  // There is no event for a request that doesn't come, so the test leaves time for an unwanted
  // repetition before it counts.
  await page.waitForTimeout(300);
  assert.equal(questions.length, 1);

  fill(1071, '别处的茶', 90, { is_address: 1, restriction_type: 1, province_code: '' });
  data = null;
  await page.click('text=重新加载');
  await page.waitForSelector('text=点击加载更多');
  await page.waitForTimeout(300);
  // The column's own goods, then five pages of what isn't sold here.
  assert.equal(questions.length, 1 + 1 + 5);
});

test('results belong to the last search, whichever answer comes last', async () => {
  const page = await shop.visit('browser', 'search.html');
  let letGo = () => {};
  const slow = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  const keyword = (word: string) => (address: URL) => address.searchParams.get('key_word') === word;
  // Holds back the answer to the first search until letGo is called. The executor of a promise
  // runs at once, so letGo is already the real one by then.
  await page.route(keyword('草莓'), async (route) => {
    await slow;
    await route.fallback();
  });
  const first = page.waitForRequest((request) => keyword('草莓')(new URL(request.url())));
  await search(page, '草莓');
  await first;
  await search(page, '耳机');
  await page.waitForSelector('.goods-card >> text=耳机');
  // The wait is set up before the answer is let go, or it could be missed. Then the body must have
  // arrived, and a little more time lets the page draw it if it wrongly would.
  const late = page.waitForResponse((response) => keyword('草莓')(new URL(response.url())));
  letGo();
  await (await late).finished();
  await page.waitForTimeout(100);
  assert.equal(await page.locator('.goods-card >> text=草莓').count(), 0);
});

test('who clears the search box has nothing of that word before him when he searches for another', async () => {
  fill(1064, '茶壶', 30);
  const page = await shop.visit('browser', 'search.html');
  await search(page, '茶壶');
  await toLast(page.locator('.goods-card'));
  await page.waitForSelector('text="茶壶 20"');
  await page.click('[aria-label="清除"]');
  let answer = () => {};
  const after = new Promise<void>((done) => {
    answer = done;
  });
  shop.mall.next('productshow/find_search', { after });
  await search(page, '耳机');
  await page.waitForSelector('.search-results .outlines');
  assert.equal(await page.locator('.goods-card').count(), 0);
  answer();
  await page.waitForSelector('.goods-card >> text=耳机');
});

test('hot words and results that do not arrive can be asked for again', async () => {
  const page = await shop.visit('browser', 'rule.html');
  let isDown = true;
  await page.route(/esHotSearch|find_search/, (route) => (isDown ? route.abort() : route.fallback()));
  await page.goto(page.url().replace('rule', 'search'));
  await page.waitForSelector('text=加载失败');
  isDown = false;
  await page.click('text=加载失败，点击重试');
  await page.waitForSelector('text=热门搜索');
  isDown = true;
  await search(page, '耳机');
  await page.waitForSelector('text=加载失败');
  isDown = false;
  await page.click('text=重新加载');
  await page.waitForSelector('.goods-card >> text=耳机');

  // This time results of an earlier search are there when the next one fails. Asking again must
  // bring the new word's goods and leave none of the old.
  isDown = true;
  await search(page, '草莓');
  await page.waitForSelector('text=加载失败');
  isDown = false;
  await page.click('text=加载失败，点击重试');
  await page.waitForSelector('.goods-card >> text=草莓');
  assert.equal(await page.locator('.goods-card >> text=耳机').count(), 0);
});

test('the search button of the app begins a new search', async () => {
  const phone = await shop.visit('app', 'sort.html');
  const categories = await frontFrame(phone);
  // A keyword left in the storage would normally come back on the search page, as a reload shows
  // above; the button has to ignore it.
  await categories.evaluate(() => localStorage.setItem('searchkey', '草莓'));
  await categories.click('.title-bar [aria-label="搜索"]');
  await phone.waitForFunction(() => window.phone.front()?.key === 'search');
  const front = await frontFrame(phone);
  await front.waitForSelector('text=热门搜索');
  assert.equal(await front.inputValue('input'), '');
});
