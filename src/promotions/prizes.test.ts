/*
 * Pins down the pure rules behind the draws: how winnings are summed up, how names are given a
 * picture and cut to two lines, when a period is open and where the wheel stops. No page or server
 * is involved, and times are passed in, so the real clock plays no part.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { isRealPrize, linesOf, type Period, pictureOf, stateOf, wonText } from './prizes';
import { elevenPeriod, stopAngle } from './wheel-angle';

test('prizes are counted by their names, in the order in which they were won', () => {
  const won = (...names: string[]) => names.map((prize_name) => ({ prize_name, prizes_id: 12 }));
  assert.equal(wonText([]), '');
  assert.equal(wonText(won('A', 'B', 'A')), '2 * A、B');
  const none = { prize_name: '谢谢参与', prizes_id: 6 };
  assert.equal(wonText([none, ...won('100期权', '100期权')].filter(isRealPrize)), '2 * 100期权');
});

test('a prize has the picture that fits its name, and its name fits the wheel', () => {
  const names = ['10元红包', '手工月饼', '谢谢参与', '秦岭土蜂蜜 500g', '神秘大礼'];
  assert.deepEqual(names.map(pictureOf), [
    'red-envelope',
    'moon-cake',
    'bouquet',
    'honey-pot',
    'wrapped-gift',
  ]);
  // Two digits count as one character, so 88888888元 measures 4 + 1 = 5 and stays on one line. The
  // third name needs three lines: its second, 七八九十十一, is full at six and gives up its last
  // character for the "…".
  const cases: [name: string, lines: string[]][] = [
    ['手工月饼', ['手工月饼']],
    ['价值元的礼11111元', ['价值元的礼', '11111元']],
    ['一二三四五六七八九十十一十二', ['一二三四五六', '七八九十十…']],
    ['88888888元', ['88888888元']],
    ['一二三四五六88888888元购物红包', ['一二三四五六', '88888888元…']],
    ['', ['']],
  ];
  for (const [name, lines] of cases) assert.deepEqual(linesOf(name), lines);
});

test('an activity is open from its first second to its last', () => {
  const period: Period = ['2027/09/21 00:00:00', '2027/10/08 23:59:59'];
  // The period and the moment are both read without a time zone, so the test holds wherever it
  // runs.
  const at = (text: string) => stateOf(period, new Date(text).getTime());
  assert.deepEqual(
    ['2027/09/20 23:59:59', '2027/09/21 00:00:00', '2027/10/08 23:59:59', '2027/10/09 00:00:00'].map(at),
    ['coming', 'open', 'open', 'over'],
  );
});

test('the disc stops with the prize under the pointer', () => {
  const stops = (prizes: number) => Array.from({ length: prizes }, (_, place) => stopAngle(place, prizes));
  // Eight sectors are 45° wide and the pointer aims at the middle of one: place 1 gives 45 − 22.5
  // = 22.5, and place 0 gives −22.5, written as 337.5. With six the half sector is 30°.
  assert.deepEqual(stops(8), [337.5, 22.5, 67.5, 112.5, 157.5, 202.5, 247.5, 292.5]);
  assert.deepEqual(stops(6), [330, 30, 90, 150, 210, 270]);
});

test('the draw of 11 November follows on its rehearsal', () => {
  const begin = (text: string) => elevenPeriod(new Date(text).getTime())[0];
  // Ten o'clock sharp still belongs to the rehearsal. One second later the period of the real draw
  // is returned.
  assert.equal(begin('2019/11/01 10:00:00'), '2019/10/31 10:00');
  assert.equal(begin('2019/11/01 10:00:01'), '2019/11/01 11:11');
});
