/*
 * Checks the pure functions that read a module's content and a link, with plain values and no page
 * or network. Most tests run a table of inputs against expected results, and several pass the
 * input as the assertion's message, so that a failure tells which case broke.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { FlashSaleProduct } from '../goods/goods';
import {
  inChosenOrder,
  type PageModule,
  readBackground,
  readFields,
  readItems,
  upToWaterfall,
  withOneIconGrid,
} from './content';
import { changeUrl } from './links';

const module = (id: number, mould_id: number, content = ''): PageModule => ({
  id,
  mould_id,
  title: '',
  content,
});
const kinds = (modules: PageModule[]) => modules.map(({ mould_id }) => mould_id);

test('content that cannot be read is no content', () => {
  // Each text fails at another step: the first two don't parse, the next three parse but are no
  // list, and the rest are lists without a record. `[[]]` is refused by `readFields` because its
  // first element is a list.
  for (const content of ['', '{"a":', 'null', '7', '{}', '[null]', '[[]]', '["x"]']) {
    assert.deepEqual(readItems(content), [], content);
    assert.equal(readFields(content), undefined, content);
  }
  // The inner null is dropped, the number 2 becomes the text "2", and both a null `pic` and an
  // absent `url` become empty text.
  const [[item] = []] = readItems('[[{"title":"更多","signType":2,"pic":null},null]]');
  assert.deepEqual([item?.title, item?.signType, item?.pic, item?.url], ['更多', '2', '', '']);
});

test('products stand in the order in which they were chosen, with the picture chosen for them', () => {
  const products = [1, 2, 3].map((id) => ({ id, product_cover_image: `new${id}` }) as FlashSaleProduct);
  // Product 3 keeps "own", since it differs from the old cover. Product 9 is no longer among the
  // products and drops out. Product 1 had merely its old cover, so it gets the present one,
  // "new1".
  const chosen = [
    { id: 3, coverImage: 'own', product_cover_image: 'old' },
    { id: 9, coverImage: 'gone', product_cover_image: 'gone' },
    { id: 1, coverImage: 'old', product_cover_image: 'old' },
  ];
  const shown = inChosenOrder(products, chosen).map(({ id, coverImage }) => [id, coverImage]);
  assert.deepEqual(shown, [
    [3, 'own'],
    [1, 'new1'],
  ]);
  // Strict equality on arrays: with nothing chosen, the very same array comes back, not a copy.
  assert.equal(inChosenOrder(products, []), products);
});

test('a long column comes in batches, and its icons stand in one grid', () => {
  // Kind 15 ends a batch. It stands at positions 1 and 3, so the batches hold 2 and 4 modules;
  // there is no third, so number 3 gives all 5.
  const modules = [16, 15, 20, 15, 30].map((kind, id) => module(id, kind));
  const drawn = [1, 2, 3].map((number) => kinds(upToWaterfall(modules, number)));
  assert.deepEqual(drawn, [
    [16, 15],
    [16, 15, 20, 15],
    [16, 15, 20, 15, 30],
  ]);

  const icons = (id: number, title: string) => module(id, 17, JSON.stringify([[{ title }]]));
  const withOneGrid = withOneIconGrid([icons(1, '水果'), module(2, 20), icons(3, '粮油')]);
  assert.deepEqual(kinds(withOneGrid), [17, 20]);
  const titles = readItems(withOneGrid[0]?.content ?? '').map(([item]) => item?.title);
  assert.deepEqual(titles, ['水果', '粮油']);
});

test('a background is a colour or a picture, and nothing else', () => {
  const picture = 'url("https://files.example/a.png") center / 100% no-repeat';
  const cases: [title: string, background: string | undefined][] = [
    ['端午banner#c9302c', '#c9302c'],
    ['banner rgb(1, 2, 3)banner第二', 'rgb(1, 2, 3)'],
    [`banner${picture}`, picture],
    ['bannerurl(javascript:alert(1))', undefined],
    ['bannerurl(https://files.example/a.png), url(//other.example)', undefined],
    ['bannerred;position:fixed', undefined],
    ['端午', undefined],
  ];
  for (const [title, background] of cases) assert.equal(readBackground(title), background, title);
});

test('short links become addresses, all others stay as they are', () => {
  // Addresses with `.html`, `?`, `#` or a colon are left alone. A third part counts for
  // `sortProductListShow` only, which is why `store/1/2` stays.
  const cases: Record<string, string> = {
    flashsale: 'flashsale',
    'goodDetails/10205': 'goodDetails?id=10205',
    'sortProductListShow/1011/101/1': 'sortProductListShow?id=1011&fid=101&index=1',
    'goodDetails.html?id=5': 'goodDetails.html?id=5',
    'https://shop.example/a': 'https://shop.example/a',
    'alliance/sort': 'alliance/sort',
    'store/1/2': 'store/1/2',
    '#': '#',
  };
  for (const [link, address] of Object.entries(cases)) assert.equal(changeUrl(link), address);
});
