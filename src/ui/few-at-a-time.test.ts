/*
 * Checks the limit with twenty questions at once, some of which fail.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import { fewAtATime } from './few-at-a-time';

test('only a few questions are out at the same time, and one that fails makes room for the next', async () => {
  const inTurn = fewAtATime(3);
  let open = 0;
  let most = 0;
  const ask = async (number: number) => {
    open += 1;
    most = Math.max(most, open);
    await pause(number % 3);
    open -= 1;
    if (number % 4 === 0) throw new Error('no answer');
    return number;
  };
  const answers = await Promise.allSettled(
    Array.from({ length: 20 }, (_, number) => inTurn(() => ask(number))),
  );
  // The multiples of 4 from 0 to 16 fail, which leaves 15 of 20.
  assert.equal(answers.filter(({ status }) => status === 'fulfilled').length, 15);
  assert.equal(most, 3);
  // Had the failures kept their places, this question would wait forever.
  assert.equal(await inTurn(() => ask(1)), 1);
});
