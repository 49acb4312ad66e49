/*
 * Checks which questions `conversation` puts a time above.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { conversation } from './questions';

test('a conversation shows the time where it goes on after more than half an hour', () => {
  const cases: [minutes: number[], withTime: number[]][] = [
    [
      [0, 20, 31],
      [0, 31],
    ],
    [[0, 20, 30], [0]],
    [
      [0, 29, 58, 61],
      [0, 58],
    ],
  ];
  for (const [minutes, withTime] of cases) {
    // Reversed because `conversation` expects the newest first. Minute 30 gets no time, as the
    // pause must be exceeded; 58 gets one, as it is measured from 0, not from 29.
    const sent = minutes.map((minute) => ({ content: '', create_time: minute * 60_000 })).reverse();
    const shown = conversation(sent).filter(({ hasTime }) => hasTime);
    assert.deepEqual(
      shown.map(({ create_time }) => create_time / 60_000),
      withTime,
      String(minutes),
    );
  }
});
