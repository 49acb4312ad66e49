/*
 * Checks the rounding of coins and prices, the reading of typed numbers, and the limits of a
 * broadcast's window.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { countdownText, getLiveState } from '../live/window-state';
import { coinsFor, leadingNumber, priceOf } from './coins';

test('coins are whole, and cost what the mall takes for them', () => {
  const presets = [1, 2, 3, 5, 10, 20];
  assert.deepEqual(
    presets.map((yuan) => coinsFor(yuan, 10)),
    [10, 20, 30, 50, 100, 200],
  );
  // 2.5 coins round up to 3, and 3 / 2.5 gives 1.2 yuan.
  assert.deepEqual([coinsFor(1, 2.5), priceOf(3, 2.5)], [3, 1.2]);
  assert.deepEqual(['12ab', 'ab', '1.5.2', ''].map(leadingNumber), ['12', '', '1.5', '']);
});

test('a room says how long it is until the broadcast, and where it stands without a picture', () => {
  const second = 1000;
  const day = 86_400 * second;
  assert.equal(countdownText(day + 5 * second), '倒计时 01 天 00 时 00 分 05 秒');
  assert.equal(countdownText(-1), '倒计时 00 天 00 时 00 分 00 秒');
  const book = { startTime: 10, endTime: 20 };
  // Both limits belong to the time between: 10 is no longer upcoming, 20 not yet ended.
  const states = [9, 10, 20, 21].map((now) => getLiveState(book, now));
  assert.deepEqual(states, ['upcoming', 'missing', 'missing', 'ended']);
});
