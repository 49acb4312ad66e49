/*
 * Checks the rules of tokens, releases and pledges as plain calculations, without a screen or a
 * server. The functions get the time as an argument, so a fixed moment can be set on or next to a
 * limit. Most tests walk through a table of cases and give the input as the message, so a failure
 * names its case. `settings` and `release` are shared as a common base and copied rather than
 * changed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import {
  accelerationsOf,
  amountFault,
  calcNumber,
  costOfSending,
  courseOf,
  offersOf,
  pledgeState,
  type Release,
  sendingFault,
  shareOf,
  type TokenSettings,
} from './rules';

const day = 86_400_000;
const now = Date.UTC(2027, 0, 10);
/**
 * The fee is 1% of the amount plus 2 tokens: 300 costs 3 + 2. The special offer is open from `now`
 * for exactly one day.
 */
const settings: TokenSettings = {
  minimum: 100,
  maximumDaily: 5000,
  minersFees: 1,
  minersFeesNum: 2,
  specialMiniNumber: 100,
  specialStartTime: now,
  specialEndTime: now + day,
};
/**
 * A ratio counts in thousandths of the whole: 1000 points with ratio 1 release 1 a day.
 */
const release: Release = {
  id: 1,
  orderNumber: 'SF1',
  allOptionPoints: 1000,
  surplusOptionPoints: 1000,
  releaseRatio: 1,
  accelerateReleaseRatio: 1,
  releaseEndTime: 0,
  releasedDays: 0,
  monoCertificate: 0,
  createTime: now,
};

test('units of the chain as tokens', () => {
  // Tokens are rounded to four places: 6 * 10 ** 7 units are 0.00006 and become 0.0001, while 4 *
  // 10 ** 7 are 0.00004 and become 0.
  const cases: [number | string, number][] = [
    [10 ** 12, 1],
    ['2500000000000', 2.5],
    [6 * 10 ** 7, 0.0001],
    [4 * 10 ** 7, 0],
    [987_654_321_000_000, 987.6543],
  ];
  for (const [units, shown] of cases) assert.equal(calcNumber(units), shown, String(units));
});

test('sending tokens: what it costs, and what keeps them here', () => {
  // A case without a fault is an amount that may be sent. The available amount is 1000, so 6000
  // breaks two rules and shows that the range is checked before the balance. The fee is expected
  // for refused amounts too, because the form shows it while typing; below the fixed fee rate's
  // minimum, as with 99, nothing is received.
  const cases: [string, fee: number, received: number, fault?: string][] = [
    ['300', 5, 295],
    ['', 2, 0, '请输入转出数量'],
    ['99', 2, 0, '转出数量需在100~5000之间'],
    ['6000', 62, 5938, '转出数量需在100~5000之间'],
    ['1500', 17, 1483, '转出数量超过你的最大Token值'],
    ['250', 4.5, 245.5, '转出数量必须是100的倍数'],
    ['150.5', 3.505, 146.995, '转出数量必须是100的倍数'],
  ];
  for (const [amount, fee, received, fault] of cases) {
    assert.deepEqual(costOfSending(amount, settings), { fee, received }, amount);
    assert.equal(sendingFault(amount, settings, 1000), fault, amount);
  }
});

test('the course of a release', () => {
  // The acceleration holds until just before its end: with 1 ms to go, ratio 4 gives 4 a day and
  // 250 days, at the end itself it is back to 1 and 1000. Without a daily amount the days are
  // null, not 0, which stands for a finished release.
  const cases: [Partial<Release>, daily: number, daysLeft: number | null][] = [
    [{}, 1, 1000],
    // Binary fractions would make 0.7000000000000001 of it, and 99 days.
    [{ allOptionPoints: 100, surplusOptionPoints: 70, releaseRatio: 7 }, 0.7, 100],
    [{ surplusOptionPoints: 0 }, 1, 0],
    [{ accelerateReleaseRatio: 4, releaseEndTime: now + 1 }, 4, 250],
    [{ accelerateReleaseRatio: 4, releaseEndTime: now }, 1, 1000],
    [{ releaseRatio: 0 }, 0, null],
  ];
  for (const [change, daily, daysLeft] of cases)
    assert.deepEqual(courseOf({ ...release, ...change }, now), { daily, daysLeft }, JSON.stringify(change));
});

test('what may be released', () => {
  const trial = '100(限时体验)';
  // Whole thousands are offered up to the points held: 2500 gives 1000 and 2000. The trial needs
  // at least 100 points, is still offered at the last moment of its time but not 1 ms later, and
  // drops out once a release of 100 is running.
  const cases: [held: number, running: number[], time: number, offered: string[]][] = [
    [2500, [100], now, ['1000', '2000']],
    [999, [], now - 1, []],
    [500, [1000], now, [trial]],
    [500, [], now + day, [trial]],
    [500, [], now + day + 1, []],
    [99, [], now, []],
    [1000, [], now, [trial, '1000']],
  ];
  for (const [held, running, time, offered] of cases) {
    const releases = running.map((allOptionPoints) => ({ allOptionPoints }));
    assert.deepEqual(
      offersOf(held, settings, releases, time).map(({ text }) => text),
      offered,
      `${held} ${running}`,
    );
  }
});

test('how far a release may be accelerated', () => {
  // Counts the steps that are open to a release of ratio 1. A ceiling of 3 leaves two, a ceiling
  // of 1 none; with a ceiling of 9, 1000 packets aren't enough for any step and 1001 are enough
  // for one.
  const possible = (ceiling: number, packets: number) =>
    accelerationsOf(release, ceiling, packets).filter(({ isPossible }) => isPossible).length;
  assert.deepEqual(
    [possible(3, 9999), possible(9, 1000), possible(9, 1001), possible(1, 9999)],
    [2, 0, 1, 0],
  );
});

test('pledges', () => {
  // A whole of 0 gives a share of 0 instead of a division by zero.
  assert.deepEqual([shareOf(20, 400), shareOf(1, 3), shareOf(5, 0)], [5, 33.3333, 0]);
  const pledge = { days: 7, surplusPledgeNumber: 30 };
  // With 2.5 of 7 days to go, 4.5 have passed, and only the 4 full ones are shown.
  assert.equal(pledgeState({ ...pledge, endTime: now + 2.5 * day }, now), '已质押4天');
  // At the very end of the term the pledge already counts as redeemable.
  assert.equal(pledgeState({ ...pledge, endTime: now }, now), '可赎回：30');
  // Both limits are tried from either side, with a most of 250.5: 250.9 passes and 251 doesn't.
  const cases: [string, string?][] = [
    ['', '请填写质押数量'],
    ['99.9', '质押数量不能小于100'],
    ['100.5'],
    // The whole part counts; for the rest the mall decides.
    ['250.9'],
    ['251', '质押数量不能大于可质押数量'],
  ];
  for (const [typed, fault] of cases)
    assert.equal(amountFault(typed, '质押', { least: 100, most: 250.5 }), fault, typed);
});
