import assert from 'node:assert/strict';
import { test } from 'node:test';
import { isRealPrize, type Period, stateOf, wonText } from './prizes';

test('prizes are counted by their names, in the order in which they were won', () => {
  const won = (...names: string[]) => names.map((prize_name) => ({ prize_name, prizes_id: 12 }));
  assert.equal(wonText([]), '');
  assert.equal(wonText(won('A', 'B', 'A')), '2 * A、B');
  const none = { prize_name: '谢谢参与', prizes_id: 6 };
  assert.equal(wonText([none, ...won('100期权', '100期权')].filter(isRealPrize)), '2 * 100期权');
});

test('an activity is open from its first second to its last', () => {
  const period: Period = ['2027/09/21 00:00:00', '2027/10/08 23:59:59'];
  const at = (text: string) => stateOf(period, new Date(text).getTime());
  assert.deepEqual(
    ['2027/09/20 23:59:59', '2027/09/21 00:00:00', '2027/10/08 23:59:59', '2027/10/09 00:00:00'].map(at),
    ['coming', 'open', 'open', 'over'],
  );
});
