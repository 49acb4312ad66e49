/*
 * Runs `stamp` over a table of addresses and compares address and headers together, then checks
 * the headers alone for a guest and for a mall whose `isAnonymous` is set.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { stamp } from './session-headers';

const mall = 'https://api.shop.example/mall/';
/**
 * Only hosts are compared, so the path in `mall` plays no part. The undefined entry has to be
 * skipped, as `new URL` would throw on it.
 */
const destinations = {
  paySourceMall: 1,
  ownServers: [mall, 'https://sms.shop.example/', undefined],
  vendorHosts: ['upload.depot.example', 'map.example'],
};
const member = { account: '138', token: 'secret' };
const session = { useraccount: '138', token: 'secret' };

test('every request says which edition asks, and only the mall learns who', () => {
  // `pay_source_mall=11` stays because the parameter's presence counts, not its value.
  // `api.map.example` matches a vendor by its ending, while a known host that stands only in the
  // query changes nothing.
  const cases: [asked: string, sent: string, headers: object][] = [
    [`${mall}a/b.shtml`, `${mall}a/b.shtml?pay_source_mall=1`, session],
    [`${mall}a/b.shtml?type=2`, `${mall}a/b.shtml?type=2&pay_source_mall=1`, session],
    [`${mall}a/b.shtml?pay_source_mall=11`, `${mall}a/b.shtml?pay_source_mall=11`, session],
    [`${mall}text2audio?tex=1`, `${mall}text2audio?tex=1&pay_source_mall=1`, {}],
    ['https://upload.depot.example/put', 'https://upload.depot.example/put', {}],
    ['https://api.map.example/geo?x=1', 'https://api.map.example/geo?x=1', {}],
    [
      'https://other.example/?to=api.shop.example',
      'https://other.example/?to=api.shop.example&pay_source_mall=1',
      {},
    ],
    [
      `${mall}share.shtml?image=https://upload.depot.example/a.jpg`,
      `${mall}share.shtml?image=https://upload.depot.example/a.jpg&pay_source_mall=1`,
      session,
    ],
  ];
  for (const [asked, address, headers] of cases) {
    assert.deepEqual(stamp(asked, destinations, member), { address, headers }, asked);
  }
  assert.deepEqual(stamp(`${mall}a.shtml`, destinations, null).headers, {});
  // Now the path decides: without `/phone/` in it even a member's session stays behind.
  const anonymous = { ...destinations, isAnonymous: true };
  assert.deepEqual(stamp(`${mall}alliancesBusiness/select.shtml`, anonymous, member).headers, {});
  assert.deepEqual(stamp(`${mall}phone/user/a.shtml`, anonymous, member).headers, session);
});
