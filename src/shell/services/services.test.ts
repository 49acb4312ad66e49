/*
 * Checks two pure functions by tables: `readPush` on payloads of several forms, and `cprVersion`
 * on pairs of versions.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { readPush } from './push-payload';
import { cprVersion } from './versions';

test('a push message is read in each form that phones deliver, and never run', () => {
  const cases: [payload: unknown, type: unknown][] = [
    [{ title: '包裹', type: 4 }, 4],
    ['{"title":"it\'s here","type":"1"}', '1'],
    [`{'title':'a "new" one','type':'3'}`, '3'],
    [`{'title':'it\\'s','type':2}`, 2],
    ['{type: alert(1)}', null],
    ['[', null],
    ['5', null],
    [undefined, null],
  ];
  // `?? null` lets a payload that is no record and a record without a type both count as null.
  for (const [payload, type] of cases) assert.equal(readPush(payload)?.type ?? null, type, String(payload));
});

test('versions are compared part by part', () => {
  // Parts are padded to four digits: 3.10.0 becomes 000300100000, which sorts after 000300090009.
  // 3.8 becomes 00030008, the beginning of 000300080000, and so sorts before 3.8.0.
  const cases: [old: string, offered: string, isNewer: boolean][] = [
    ['3.8.0', '3.8.1', true],
    ['3.8.1', '3.8.1', false],
    ['3.9.9', '3.10.0', true],
    ['3.10.0', '3.9.9', false],
    ['3.8', '3.8.0', true],
    ['3.8.0', '3.8', false],
  ];
  for (const [old, offered, isNewer] of cases)
    assert.equal(cprVersion(old, offered), isNewer, `${old} ${offered}`);
});
