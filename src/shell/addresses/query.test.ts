/*
 * Checks the parameter reader and the table lookup against inputs where a simpler reading would go
 * wrong.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { keyIn, parseQuery } from './query';

test('reads the parameters of an address without decoding them', () => {
  // Each piece is cut at every "=" and only the first two parts count, so "a=1=2" gives "1". A
  // name without "=" gets an empty text.
  const cases: [string, Record<string, string>][] = [
    ['goodDetails.html?id=12&user_referee=abc#top', { id: '12', user_referee: 'abc' }],
    ['login.html?redirect=goodDetails?id=5', { redirect: 'goodDetails' }],
    ['page.html?a=1=2&x=%E4%B8%AD+', { a: '1', x: '%E4%B8%AD+' }],
    ['page.html?flag&other=', { flag: '', other: '' }],
    ['page.html?a=1&a=2', { a: '2' }],
    ['page.html', {}],
  ];
  for (const [address, query] of cases) assert.deepEqual(parseQuery(address), query, address);
});

test('an address names no key that its table lacks', () => {
  const table = { home: 1, recharge: 2 };
  // The two names in the middle can be reached on a plain object by inheritance, so a lookup with
  // `in` would accept them.
  const names = ['recharge', 'constructor', '__proto__', undefined];
  assert.deepEqual(
    names.map((name) => keyIn(table, name)),
    ['recharge', undefined, undefined, undefined],
  );
});
