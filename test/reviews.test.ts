/*
 * Follows reviews from both ends: written in the browser for a completed order, listed and praised
 * by others, and sent straight to the mall without a page. The tests set up orders and reviews in
 * the mall's own data, let chosen requests fail, and then count requests, rewards and stored
 * reviews to show that a retry repeats nothing. `own` is the live record of the member who writes,
 * so its `user_integral` is noted before a test and compared afterwards.
 */
import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { allOrders, receive } from '../mall/data/orders';
import { signedIn, visit } from '../mall/visit';
import { addressIn, openSharedShop, submitLogin, tapBeside, toLast, told, until } from './browser';

const shop = await openSharedShop();
const own = shop.member();

const open = (page: Page, address: string) => page.goto(addressIn('browser', address, shop.mall.port).whole);

/**
 * The bytes are no real picture, which is enough where nothing has to be drawn. The dot and the
 * comma in the name are there to trouble whatever builds an address from it.
 */
const png = { name: 'a.b,c.png', mimeType: 'image/png', buffer: Buffer.from('a picture') };

/** The mall's film, said to last as long. */
async function film(seconds: number) {
  // Read afresh for each call, so the new length changes a copy in memory and not the film on
  // disk. It is written in milliseconds: 15.9 becomes 15900.
  const buffer = await readFile(new URL('../mall/films/honey-pot.webm', import.meta.url));
  // The length stands behind its name and size.
  buffer.writeDoubleBE(seconds * 1000, buffer.indexOf(Buffer.from([0x44, 0x89, 0x88])) + 3);
  return { name: 'film.webm', mimeType: 'video/webm', buffer };
}

test('an order is reviewed with pictures and a video; a second try sends only what has not arrived', async () => {
  const order = allOrders(shop.mall.mall).find(
    ({ order_state, order_evaluate_state }) => order_state === 4 && !order_evaluate_state,
  );
  assert.equal(order?.product_list.length, 2);
  const ids = order?.product_list.map(({ product_id }) => product_id) ?? [];
  const packets = own.user_integral;
  // Counts the requests that reached the mall, refused ones included, which is how the test tells
  // a retry from a repetition.
  const posts = () => shop.asked('phone/product/add_comment');

  const page = await shop.visit('browser', 'order.html?key=4', 'member');
  await page.click('.order-card >> text="评价"');
  const [first, second] = [page.locator('fieldset').first(), page.locator('fieldset').last()];
  const choose = (block: typeof first, kind: '图片' | '视频', files: (typeof png)[]) =>
    block.locator(`[aria-label=添加${kind}]`).setInputFiles(files);

  await choose(first, '图片', [png, png, png]);
  // Three and three make six, one too many. The second batch is refused as a whole, so three
  // remain and not five.
  await choose(first, '图片', [png, png, png]);
  await told(page, '图片不能超过五张');
  assert.equal(await first.locator('.look').count(), 3);
  await choose(second, '视频', [await film(16)]);
  await told(page, '视频时长不能超过15s');
  await choose(second, '视频', [{ ...png, name: 'none.mp4' }]);
  await told(page, '视频无法读取，请换一个');
  // The limit goes by whole seconds: 15.9 still passes as 15, while 16 was refused.
  await choose(second, '视频', [await film(15.9)]);
  await second.locator('text=添加图片').click();
  await page.click('text=确定');

  await first.locator('textarea').fill('很好用，五分');
  // Five characters, one short of the six required; the first text has exactly six with its comma.
  // One short text holds back both reviews.
  await second.locator('textarea').fill('五个字不够');
  await page.click('text=发布');
  await told(page, '每个宝贝请至少填写6个字评论内容');
  assert.equal(posts().length, 0);
  await second.locator('textarea').fill('梳子很顺手，木纹也漂亮');
  await second.locator('[aria-label^="3 星"]').click();

  // `times: 1` cuts a single upload and lets the others through. Reviews must wait for their
  // files, so none has been posted after this attempt.
  await page.context().route('http://upload.localhost*/**', (route) => route.abort(), { times: 1 });
  await page.click('text=发布');
  await told(page, '没有上传成功，请重试或删除');
  assert.equal(posts().length, 0);

  shop.mall.next('phone/product/add_comment', { refuse: '系统繁忙，请稍后再试' });
  await page.click('text=发布');
  await told(page, '系统繁忙，请稍后再试');
  // Both reviews were posted and one was refused. The next click posts just that one again, which
  // makes three and not four.
  assert.equal(posts().length, 2);
  assert.equal(await page.locator('text=已评价').count(), 1);
  await page.click('text=发布');
  await page.click('[aria-label=收下红包]');
  await page.waitForURL('**/order.html?key=4');
  assert.equal(posts().length, 3);
  // Each accepted review earns 2, and the refused attempt earned nothing.
  assert.equal(own.user_integral, packets + 4);
  assert.equal(order?.order_evaluate_state, 1);

  const reviews = ids.map((id) => shop.mall.mall.reviews.find(({ product_id }) => product_id === id));
  // The stars of the first were never touched and stand at 5. Its three pictures stay three in
  // spite of the comma in their names.
  assert.deepEqual(
    reviews.map((review) => [review?.comment_points, review?.order_product.length, Boolean(review?.video)]),
    [
      [5, 3, false],
      [3, 0, true],
    ],
  );
  assert.match(reviews[1]?.video ?? '', new RegExp(`/product/comment/video/${ids[1]}/\\w{12}\\.webm$`));

  await open(page, `goodDetails.html?id=${ids[1]}`);
  await page.waitForSelector('.reviews >> text=梳子很顺手，木纹也漂亮');
});

test('a review that the mall has is not asked for again, also after a reload', async () => {
  const order = allOrders(shop.mall.mall).find(
    ({ user_id, order_state, product_list }) =>
      user_id === own.id && order_state === 1 && product_list.length === 2,
  );
  assert(order);
  // Set directly, so that the order can be reviewed without being paid and received first.
  order.order_state = 4;
  const page = await shop.visit('browser', 'order.html?key=4', 'member');
  const write = async () => {
    await page.waitForSelector('textarea');
    // `all` takes what is there without waiting, hence the wait before it. After the reload the
    // reviewed product's fieldset is disabled and is passed over.
    for (const text of await page.locator('fieldset:enabled textarea').all())
      await text.fill('很好用，下次还来');
    await page.click('text=发布');
  };
  await page.click('.order-card >> text="评价"');
  shop.mall.next('phone/product/add_comment', { refuse: '系统繁忙，请稍后再试' });
  await write();
  await told(page, '系统繁忙，请稍后再试');
  await page.reload();
  await page.waitForSelector('text=已评价');
  await write();
  await page.waitForURL('**/order.html?key=4');
  assert.equal(order.order_evaluate_state, 1);
});

test('reviews come ten at a time; a guest who praises one signs in and finds it done', async () => {
  const { reviews } = shop.mall.mall;
  const [model] = reviews.filter(({ product_id }) => product_id === 10205);
  assert(model);
  const product_id = 10801;
  const texts = Array.from({ length: 25 }, (_, place) => `第${place + 1}条`);
  // Each copy needs its own id and its own set of admirers; with a shared set, praise for one
  // would count for all 25.
  const own = texts.map((comment_content, place) => ({
    ...model,
    id: 5_000_000 + place,
    product_id,
    comment_content,
    false_praise: 0,
    praisedBy: new Set<number>(),
  }));
  // The product's former reviews are left out, so the list holds exactly 25 and ends after pages
  // of ten, ten and five.
  shop.mall.mall.reviews = [...own, ...reviews.filter((review) => review.product_id !== product_id)];

  const page = await shop.visit('browser', `goodCommentList.html?goodId=${product_id}`);
  await page.waitForSelector('text=25人评价');
  const rows = page.locator('.review-list > li');
  // Further pages are dropped until the plain `next` below lifts this. The first round therefore
  // ends in the failure and its retry, the second at the end of the list.
  shop.mall.next('productshow/find_comment', { drop: true, always: true });
  for (const end of ['加载失败，点击重试', '已经显示全部评论了']) {
    await until(end, async () => {
      await toLast(rows);
      return page.isVisible(`text=${end}`);
    });
    shop.mall.next('productshow/find_comment');
    if (end.includes('重试')) await page.click(`text=${end}`);
  }
  // Comparing the whole list in order shows that the failed page was neither skipped nor added
  // twice.
  assert.deepEqual(await rows.locator('.text').allInnerTexts(), texts);

  await rows.nth(1).locator('text=点赞').click();
  await submitLogin(page);
  const praise = page.locator('.review-list > li').nth(1).locator('[aria-pressed=true]');
  await praise.waitFor();
  assert.equal(await praise.innerText(), '1');
  // The praise was already given on the guest's behalf after signing in, so this click must not
  // send a second request.
  await praise.click();
  const praises = shop.asked('phone/praise/add_praise');
  assert.deepEqual([...(own[1]?.praisedBy ?? [])], [1]);
  assert.equal(praises.length, 1);
});

test('an anonymous author is shown by neither picture nor name, and the mall does not name him', async () => {
  const { reviews } = shop.mall.mall;
  const product_id = 10205;
  const [named, anonymous] = reviews.filter((review) => review.product_id === product_id);
  assert(named && anonymous);
  Object.assign(named, { is_anonymous: 0, user_head: `${shop.mall.mall.files}/avatars/fox.svg` });
  // The unusual name and number cannot turn up in the answer by chance, so finding either there
  // would mean that the author was given away.
  Object.assign(anonymous, {
    is_anonymous: 1,
    user_head: named.user_head,
    user_name: '不愿具名',
    user_id: 987654,
  });

  const answer = await visit(shop.mall)<object[]>('productshow/find_comment', { product_id, x: 0, y: 10 });
  const { user_id, user_name, user_head, order_number } = anonymous;
  const sent = Object.values(answer.data[1] ?? {});
  assert.deepEqual(
    [user_id, user_name, user_head, order_number].filter((fact) => sent.includes(fact)),
    [],
  );

  // An older mall may still tell.
  const page = await shop.newVisitor('browser');
  // These raw reviews still carry the author's name and picture, so the page has to hide them by
  // itself.
  await page.route('**/find_comment.shtml*', (route) =>
    route.fulfill({ json: { status: '0', errMsg: '', total: 2, data: [named, anonymous] } }),
  );
  for (const [address, list] of [
    ['goodCommentList.html?goodId=10205', '.review-list'],
    [`goodDetails.html?id=${product_id}`, '.reviews'],
  ] as const) {
    await open(page, address);
    const rows = page.locator(`${list} li:has(.head-picture)`);
    await rows.first().scrollIntoViewIfNeeded();
    assert.match((await rows.first().locator('img').first().getAttribute('src')) ?? '', /fox\.svg/);
    assert.match((await rows.last().locator('img').first().getAttribute('src')) ?? '', /head\.svg/);
    assert.equal(await rows.last().locator('b').first().innerText(), '匿名用户');
  }
});

test("a review's pictures open large, and its video plays or is saved", async () => {
  const page = await shop.visit('browser', 'goodCommentList.html?goodId=10205');
  const video = page.locator('[aria-label=播放视频]').first();
  await video.click();
  // Time that moves on shows that the film plays; the element alone would not.
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await tapBeside(page.locator('[aria-label=关闭视频]'));
  assert.equal(await page.locator('video').count(), 0);

  // Waiting for the download begins together with the press, or a quick one could be missed. The
  // press of 700 ms saves the film where a short tap plays it.
  const [file] = await Promise.all([page.waitForEvent('download'), video.click({ delay: 700 })]);
  assert.equal(file.suggestedFilename(), 'honey-pot.webm');
  assert.equal(await page.locator('video').count(), 0, 'the tap that ends the press plays nothing');

  const pictures = page.locator('li:has([aria-label="查看图片 2"])').first();
  await pictures.locator('[aria-label="查看图片 2"]').click();
  await page.waitForSelector('.viewer >> text=2/2');
});

test('the mall takes one review for each line of a completed order, from its buyer', async () => {
  const { mall } = shop.mall;
  const order = allOrders(mall).find(({ order_state }) => order_state === 2);
  const [line] = order?.product_list ?? [];
  assert(order && line);
  const [buyer, stranger] = [await signedIn(shop.mall), await signedIn(shop.mall, '13600010003')];
  const packets = own.user_integral;
  const usual = {
    obj_type: 1,
    order_number: order.order_number,
    product_id: line.product_id,
    product_attribute: line.product_attribute,
    comment_content: '质地清爽，吸收很快',
    comment_points: 5,
    image: `${mall.files}/a.png`,
  };
  // A case that names nobody passes undefined here, and the default makes the buyer ask.
  const review = async (fields: object, as = buyer) =>
    (await as('phone/product/add_comment', { ...usual, ...fields })).errMsg;
  assert.equal(await review({}), '订单完成后才能评价');
  receive(mall, order);
  // The order matters: the refusals come before the accepted review, and its repetitions after it.
  // The same review again is answered as a success but brings no second reward, while a different
  // text is refused.
  const cases: [fields: object, refusal: string, as?: typeof buyer][] = [
    [{}, '订单不存在', stranger],
    [{ product_id: 10205 }, '订单中没有该商品'],
    [{ comment_points: 50 }, '请选择评分'],
    [{ image: 'https://elsewhere.example/a.png' }, '文件地址不正确'],
    [{}, ''],
    // Its answer may have been lost on the way.
    [{}, ''],
    [{ comment_content: '再说一次，还是很好' }, '您已经评价过该商品'],
  ];
  for (const [fields, refusal, as] of cases) assert.equal(await review(fields, as), refusal);
  assert.equal(own.user_integral, packets + 2, 'one review, one reward');
});
