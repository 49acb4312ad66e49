/*
 * Puts chosen modules into the mall's own arrangement of the home page, opens the page in a
 * browser and checks how they are drawn, where taps lead and how sales keep up with the clock and
 * the stock. `kept` gathers the original modules once at the start; the tests pick from it by kind
 * and hand their choice to `visitWith`. Products, columns and topics are changed in the mall's
 * live data, which all tests share, so a change stays in force until something sets it back.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { arrangements } from '../mall/answers/home/modules';
import type { PageModule } from '../mall/data/modules';
import { frontFrame, openSharedShop, told, until } from './browser';

const shop = await openSharedShop();
const arranged = () => arrangements(shop.mall.mall);
/** All that the operator has arranged for the home page. */
const kept = [...arranged().columns.values()].flat();

/**
 * The second part may be a descendant selector or a further step: `block(25, '>> text=…')` gives
 * `.module[data-kind="25"] >> text=…`.
 */
const block = (kind: number, inside = '') => `.module[data-kind="${kind}"] ${inside}`;

/** The column on the home page's third tab holds these modules from now on. */
async function visitWith(modules: PageModule[]): Promise<Page> {
  // The column keeps this list until the next call. `kept` was flattened earlier and still holds
  // the modules that stood here before.
  arranged().columns.set(231, modules);
  const page = await shop.visit('browser', 'index.html?p=3');
  await page.waitForSelector('.modules:not(.awaited)');
  return page;
}

test('every kind of module is drawn, whatever stands broken between them', async () => {
  // A later module replaces an earlier one of the same kind, so one of each remains.
  const byKind = new Map(kept.map((module) => [module.mould_id, module]));
  // Each content fails at another depth: no text, no list, an empty entry, a nested one, broken
  // JSON inside the strings, and an object in place of a list.
  const broken = [
    '',
    'null',
    '[null]',
    '[[null]]',
    '[{"chooseProduct":"[","chooseArticle":"[null]"}]',
    '{"a":1}',
  ];
  // Six contents for 26 kinds make 156 broken modules. The kinds are below 100, so the ids do not
  // collide: the third content for kind 24 gets 324.
  const spoilt = broken.flatMap((content, place) =>
    [...byKind.keys()].map((mould_id) => ({
      id: 100 * (place + 1) + mould_id,
      mould_id,
      title: '',
      content,
    })),
  );
  // Compared as numbers, because the default order is that of text and would put 10 before 5.
  const expected = [...byKind.keys()].sort((a, b) => a - b);
  // Guards the test itself: a kind missing from the arrangement would otherwise go untested
  // without a sign.
  assert.deepEqual(
    expected,
    [5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 24, 25, 26, 27, 28, 29, 30, 31],
  );
  const errors: string[] = [];
  // The broken modules come first, so the good ones are reached only if drawing goes on past all
  // of them.
  const page = await visitWith([...spoilt, ...byKind.values()]);
  page.on('pageerror', ({ message }) => errors.push(message));

  const drawn = () =>
    page.$$eval('.module', (modules) => {
      // An element for a module proves little, since it may have stayed empty. It counts once it
      // has a picture, a heading, a spacer or some text.
      const full = modules.filter(
        (module) => module.querySelector('img, b, h2, .spacer') || module.textContent,
      );
      return [...new Set(full.map((module) => Number(module.getAttribute('data-kind'))))].sort(
        (a, b) => a - b,
      );
    });
  // They are drawn one after another.
  await until('every kind', async () => (await drawn()).length >= expected.length);
  assert.deepEqual(await drawn(), expected);
  assert.deepEqual(errors, []);
});

test('a banner keeps the shape that the operator gave it', async () => {
  // The first module of each of the three kinds; one that is not found adds nothing to the list.
  const banners = [16, 28, 29].flatMap((kind) => kept.find(({ mould_id }) => mould_id === kind) ?? []);
  // Rewrites the height in the picture addresses and keeps the width: `/tiles/750x300/` would
  // become `/tiles/750x160/`. A shape fixed in the page would then no longer fit.
  const higher = ({ content, ...module }: PageModule) => ({
    ...module,
    content: content.replace(/\/tiles\/(\d+)x\d+\//g, '/tiles/$1x160/'),
  });
  const page = await visitWith(banners.map(higher));
  const pictures = page.locator('img.shot');
  const shapes = () =>
    pictures.evaluateAll((all) =>
      (all as HTMLImageElement[]).map(({ naturalWidth, naturalHeight, clientWidth, clientHeight }) => [
        naturalHeight / naturalWidth,
        clientHeight / clientWidth,
      ]),
    );
  await until('all pictures', async () => {
    const found = await shapes();
    // Until a picture has loaded, its natural size is 0 by 0 and the ratio is NaN, which counts as
    // false here. More pictures than banners are expected, so one banner at least has several.
    return found.length > banners.length && found.every(([own]) => own);
  });
  // The sizes on screen are whole pixels, so the two ratios may differ a little.
  for (const [own = 0, shown = 0] of await shapes())
    assert(Math.abs(own - shown) < 0.02, `${shown} instead of ${own}`);
});

test('a tap leads where the operator says', async () => {
  const take = (kind: number) => kept.filter(({ mould_id }) => mould_id === kind);
  // Picked by its content, as its second button must point to a mini program.
  const advert = take(20).find(({ content }) => content.includes('toMiniPro')) as PageModule;
  const modules = [...take(10), ...take(25), ...take(18), advert, ...take(15).slice(0, 1)];
  const links: [selector: string, address: RegExp][] = [
    [block(10, '.half >> nth=0'), /\/goodDetails\.html\?id=\d+$/],
    [block(25, '>> text=粮油调味'), /\/sortProductListShow\.html\?id=1024&fid=102&index=4$/],
    [block(18, '.now button'), /\/mallInforDetail\.html\?id=309$/],
    [block(15, '.goods-card button'), /\/goodDetails\.html\?id=\d+$/],
  ];
  const page = await visitWith(modules);
  // This tap gives a message and leaves the page where it is, so it needs no reload before it.
  await page.click(block(20, 'button >> nth=1'));
  await told(page, '请用小程序打开');
  for (const [selector, address] of links) {
    // The tap before has led away, so the page is opened again for each link. The column still
    // holds the same modules.
    await page.goto(`${shop.mall.url}/dist/index.html?p=3`);
    await page.click(selector);
    await page.waitForURL(address);
  }
});

test('a flash sale closes before the shopper’s eyes, one question at a time', async () => {
  const sale = kept.filter(({ mould_id }) => mould_id === 31);
  const asked = () => shop.asked('common/find_product_list');
  const page = await visitWith(sale);
  const first = page.locator(block(31, '.goods-card button')).first();
  await first.waitFor();
  assert(await first.isEnabled());

  // The question carries its ids as one text with commas; the first of them belongs to the first
  // card.
  const [id = ''] = (asked().pop()?.params.id ?? '').split(',');
  const product = shop.mall.mall.products.get(Number(id));
  assert(product);
  // Changed in the mall alone, without a reload. The button can close only because the page goes
  // on asking by itself.
  product.product_stock = 0;
  await page.waitForSelector(block(31, '.goods-card:first-child button:disabled'));

  const before = asked().length;
  // The answer takes 2500 ms and the check comes 1500 ms after the question was seen. It is still
  // outstanding then, so a second question would show as `before + 2`.
  shop.mall.next('common/find_product_list', { delay: 2500 });
  await until('the next question', () => asked().length > before);
  await page.waitForTimeout(1500);
  assert.equal(asked().length, before + 1);
});

test('a sale that begins while the mall is busy is asked for until there is an answer', async () => {
  const sale = kept.filter(({ mould_id }) => mould_id === 24).slice(0, 1);
  // Parsed in two steps: the content is a list, and `chooseProduct` within its first entry is
  // itself JSON in a string. The defaults cover a missing module.
  const [{ chooseProduct } = { chooseProduct: '' }] = JSON.parse(sale[0]?.content ?? '[]');
  const product = shop.mall.mall.products.get(JSON.parse(chooseProduct)[0].id);
  assert(product);
  const { product_shop_money: price, qg_start_time: start } = product;
  // The sale starts in ten minutes. The odd price tells later whether the card still shows the old
  // answer.
  Object.assign(product, { product_stock: 20, product_shop_money: 555, qg_start_time: Date.now() + 600_000 });
  const page = await visitWith(sale);
  // The clock is replaced first and the page loaded again, so that its timers and dates run on the
  // new clock from the beginning.
  await page.clock.install();
  await page.reload();
  const card = page.locator(block(24, '.goods-card')).first();
  await card.locator('text=即将开始').waitFor();

  // With `always` every further question is refused, until `next` is called for this path without
  // options.
  shop.mall.next('common/find_product_list', { refuse: '系统繁忙', always: true });
  await page.clock.fastForward(600_000);
  // The card opens by the clock alone, although the mall refuses to answer.
  await card.locator('text=马上抢').waitFor();
  await page.waitForTimeout(1200);
  assert.match((await card.textContent()) ?? '', /555/);
  // The old price returns to the record while questions are still refused, so the first answer
  // after that is bound to differ from 555.
  Object.assign(product, { product_shop_money: price, qg_start_time: start });
  shop.mall.next('common/find_product_list');
  await card.locator('text=555').waitFor({ state: 'detached' });
  // The page has asked in the background; its failed questions are not to trouble the shopper with
  // a message.
  assert.equal(await page.locator('.toast').count(), 0);
});

test('the long column draws its modules in batches, then its goods', async () => {
  const page = await shop.visit('browser', 'index.html?p=2');
  await page.waitForSelector(block(15, '.goods-card'));
  const all = arranged().columns.get(230)?.length ?? 0;
  const count = () => page.locator('.module').count();
  // Taken before any scrolling, when a good part of the column must still be undrawn.
  assert((await count()) < all - 3);
  // Scrolled to the bottom again and again, since every new batch makes the box longer and moves
  // its end away.
  await until('the goods below them', async () => {
    await page.evaluate(() => {
      for (const box of document.querySelectorAll('.pull-down')) box.scrollTo(0, box.scrollHeight);
    });
    return page.locator('.feed-heading').count();
  });
  // The icons of two modules stand in one grid.
  assert.equal(await count(), all - 1);
});

test('a topic brings its title, its ground and the texts to share', async () => {
  const share = async (address: string, as?: 'member') => {
    const page = await shop.visit('wechat', address, as);
    // The texts to share come after the page itself, so they are read only once the description is
    // filled.
    await page.waitForFunction(() => window.phone.shareMessage().desc);
    const frame = await frontFrame(page);
    return { frame, ...(await page.evaluate(() => window.phone.shareMessage())) };
  };
  const { frame, title, desc, link, imgUrl } = await share('pubIndex.html?p=duanwu&id=5', 'member');
  assert.equal(await frame.title(), '端午好物');
  assert.match(title, /^端午安康/);
  assert.match(desc, /^米、茶、鲜果/);
  assert.match(imgUrl, /rice-ball/);
  // The shared link keeps the topic and its `id`, and names the member who shares as the referee.
  assert.match(link, /\/pubIndex\.html\?p=duanwu&refer=1&id=5&user_referee=13857126021$/);
  const ground = frame.locator('.topic .ground').evaluate((topic) => getComputedStyle(topic).backgroundColor);
  assert.equal(await ground, 'rgb(228, 241, 220)');

  shop.mall.next('common/find_column_personal', { drop: true, always: true });
  const page = await shop.visit('browser', 'pubIndex.html?p=duanwu&id=5');
  const retry = await page.waitForSelector('text=重新加载');
  // Lifted before the click, so that the retry gets an answer.
  shop.mall.next('common/find_column_personal');
  await retry.click();
  await page.waitForFunction(() => document.title === '端午好物');

  const [first] = arranged().pages.get(3) ?? [];
  assert(first);
  // Split at `##` this gives two names and two empty parts, which leaves no texts to share, so
  // general ones must step in.
  first.title = '会员日##会员日####';
  const plain = await share('pubIndex.html?p=duanwu&user_referee=88');
  assert.equal(await plain.frame.title(), '会员日');
  assert.match(plain.title, /^全新升级/);
  // A visitor without an account passes on the referee he came with, here 88; the member above put
  // his own account there.
  assert.match(plain.link, /\/pubIndex\.html\?p=duanwu&refer=1&user_referee=88$/);
});
