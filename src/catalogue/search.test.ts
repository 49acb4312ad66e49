/*
 * Checks the history, the chips and the sort order of a search as plain functions, without storage
 * or a page.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type Order, orderAfter, readHistory, readOrder, remember, shorten, writeHistory } from './search';

test('the history keeps every keyword whole, the newest first', () => {
  assert.deepEqual(remember('b', ['a', 'b', 'c']), ['b', 'a', 'c']);
  assert.equal(writeHistory(['b', 'a', 'c']), 'b,a,c');
  assert.deepEqual(readHistory('跑鞋,100%棉,'), ['跑鞋', '100%棉']);
  assert.deepEqual(readHistory(null), []);
  // The keyword %2C is written as %252C and must come back as itself, not as a comma; that works
  // because commas are decoded before percent signs.
  const odd = ['米,面', '100%', '%2C', '%25,', ' a  b '];
  assert.deepEqual(readHistory(writeHistory(odd)), odd);
});

test('a chip shows the first ten characters of a long keyword', () => {
  assert.equal(shorten('一二三四五六七八九十'), '一二三四五六七八九十');
  assert.equal(shorten('一二三四五六七八九十一二'), '一二三四五六七八九十...');
  // The strawberry takes two UTF-16 units but counts as one character, so it stays whole as the
  // tenth.
  assert.equal(shorten('一二三四五六七八九🍓酱'), '一二三四五六七八九🍓...');
});

test('prices rise at the first tap and turn with each further one', () => {
  // Going from prices to sales drops the direction, so the last tap on 3 starts at asc again.
  const taps = [3, 3, 3, 2, 2, 3];
  const orders: Order[] = [];
  let order = readOrder(null, null);
  for (const type of taps) {
    order = orderAfter(type, order);
    orders.push(order);
  }
  assert.deepEqual(
    orders.map(({ typeid, typeDesc }) => typeid + typeDesc),
    ['3asc', '3desc', '3asc', '2', '2', '3asc'],
  );
  assert.deepEqual(readOrder('3', 'desc'), { typeid: 3, typeDesc: 'desc' });
  assert.deepEqual(readOrder('9', 'up'), { typeid: 1, typeDesc: '' });
});
