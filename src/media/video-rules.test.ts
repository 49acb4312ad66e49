/*
 * Pins down the rules for counts, ages and the ends of video columns, mostly at the values where
 * one form gives way to the next. The functions get plain values, so no page or request is needed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { calc_date, endsOf, keptEnds, likeCount, playCount } from './video-rules';

test('counts are short, and none is no number', () => {
  // The two differ at exactly 10,000: plays are shortened only above it, likes from it on. 12,345
  // / 10,000 is 1.2345, cut to 1.2.
  const plays = [undefined, 0, 1, 10_000, 12_345].map(playCount);
  assert.deepEqual(plays, ['', '', '1次播放', '10000次播放', '1.2万次播放']);
  assert.deepEqual([0, 9999, 10_000, 12_345].map(likeCount), ['', '9999', '1.0w', '1.2w']);
});

test('a comment says how long ago it was written', () => {
  const minute = 60_000;
  const ages: [minutes: number, text: string][] = [
    [-5, '刚刚'],
    [59 / 60, '刚刚'],
    [61 / 60, '1分钟前'],
    [59.9, '59分钟前'],
    [60, '1小时前'],
    [25 * 60, '1天前'],
    [29.9 * 24 * 60, '29天前'],
    [30 * 24 * 60, '一个月前'],
  ];
  // One fixed moment serves both sides, so a slow run can't push an age over its boundary.
  const now = Date.now();
  for (const [minutes, text] of ages) assert.equal(calc_date(now - minutes * minute, now), text);
});

test('a column begins again after its end, which its list or the mall knows', () => {
  const rows = (count: number) => Array.from({ length: count }, (_, place) => ({ id: 100 + place }));
  // Three rows have the ids 100 to 102. Fewer than ten, so the outer end is 102, while the column
  // keeps 140.
  const short = keptEnds({ videoID: null }, { id: 7, article_id: 140 }, rows(3));
  assert.deepEqual(short, {
    videoID: { 7: { vFirstID: 100, vLastID: 140 } },
    vFirstID: 100,
    vLastID: 102,
  });
  const long = keptEnds({ videoID: short?.videoID ?? null }, { id: 8, article_id: 150 }, rows(10));
  assert.equal(long?.vLastID, 150);
  assert(long);
  assert.deepEqual(endsOf('7', long), { vFirstID: 100, vLastID: 140 });
  // Opened without a column, which the phone knows nothing about.
  assert.deepEqual(endsOf(undefined, long), { vFirstID: 100, vLastID: 150 });
  // With nothing kept, both ends fall back to the usual ones.
  assert.deepEqual(endsOf('7', { videoID: null }), { vFirstID: 596, vLastID: 333 });
  assert.equal(keptEnds({ videoID: null }, { id: 7 }, []), undefined);
  assert.equal(keptEnds({ videoID: null }, { id: 7 }, rows(2))?.videoID?.[7]?.vLastID, 101);
});
