/*
 * Checks masked phone numbers, random names, escaping, emptiness and sorting. Most of it runs in
 * Node, but decoding needs a browser's `DOMParser`, so that test opens a page and closes the
 * browser even when an assertion fails. Sorting goes by the shared `listSort`, which the last test
 * sets and leaves ascending.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { chromium } from '../../../test/browser';
import {
  htmlDecodeJQ,
  htmlEncode,
  isEmptyObject,
  listSort,
  randomString,
  set_phone,
  sortOrder,
} from './text';

test('phone numbers are shown without their middle', () => {
  const cases: [phone: string | number, shown: string][] = [
    ['13857126021', '138****6021'],
    [13857126021, '138****6021'],
    ['1385712', '138****'],
    ['13', '13****'],
  ];
  for (const [phone, shown] of cases) assert.equal(set_phone(phone), shown);
});

test('random names have the length asked for and only clear characters', () => {
  assert.equal(randomString(12).length, 12);
  assert.equal(randomString(0).length, 32);
  // 20,000 draws from 48 characters all but surely show each of them, and at two bytes a draw they
  // stay under the 65,536 bytes that `getRandomValues` fills at once.
  const seen = new Set(randomString(20_000));
  assert.equal([...seen].sort().join(''), '2345678ABCDEFGHJKMNPQRSTWXYZabcdefhijkmnprstwxyz');
});

test('random names cannot be reckoned from those before', (t) => {
  // A generator built on `Math.random` would now give the same name twice.
  t.mock.method(Math, 'random', () => 0.5);
  assert.notEqual(randomString(), randomString());
});

test('an escaped text comes back as it was, and markup never runs', async () => {
  const browser = await chromium();
  try {
    const page = await browser.newPage();
    // `evaluate` sends the function's source to the page, so `htmlDecodeJQ` can use nothing else
    // from its module.
    const decode = (text: string) => page.evaluate(htmlDecodeJQ, text);

    const typed = ' a<b & c>d\u00a0"e" &lt; ';
    assert.equal(htmlEncode(typed), ' a&lt;b &amp; c&gt;d&nbsp;"e" &amp;lt; ');
    assert.equal(await decode(htmlEncode(typed)), typed);
    assert.equal(await decode('<b>Li</b> &copy; &#20140;'), 'Li © 京');

    assert.equal(await decode('Li<img src="data:," onerror="document.title = 1">'), 'Li');
    // Leaves the broken picture time to fire `onerror`, which would change the title if it were
    // loaded in this page.
    await page.waitForTimeout(50);
    assert.equal(await page.title(), '');
  } finally {
    await browser.close();
  }
});

test('what counts as an empty object', () => {
  // JSON leaves out undefined fields, so `{ gone: undefined }` is written as {}.
  for (const empty of [{}, [], { gone: undefined }]) assert.ok(isEmptyObject(empty));
  for (const other of [null, undefined, 0, '', '{}', [null], { id: 0 }]) assert.ok(!isEmptyObject(other));
});

test('lists sort by the field that the page names, greatest first unless it says otherwise', () => {
  const records = [{ count: 9 }, { count: '10' }, { count: 1 }];
  const order = () => records.toSorted(sortOrder).map(({ count }) => Number(count));
  listSort.by = 'count';
  assert.deepEqual(order(), [10, 9, 1]);
  listSort.ascending = true;
  assert.deepEqual(order(), [1, 9, 10]);
});
