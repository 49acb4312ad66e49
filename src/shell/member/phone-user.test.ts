/*
 * Checks on one sample record that renamed fields arrive, that a null discount is dropped while a
 * balance of 0 stays, and that the token is not copied.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { UserRecord } from '../server/records';
import { phoneUserOf } from './phone-user';

test('keeps what the phone may know of a member, under its own names', () => {
  const sent = {
    id: 7,
    star: 3,
    star_name: '金牌',
    discount: null,
    user_balance: 0,
    unionid: '',
    token: 'secret',
  };
  assert.deepEqual(phoneUserOf(sent as unknown as UserRecord), {
    user_id: 7,
    user_star: 3,
    user_star_name: '金牌',
    unionid: '',
    user_balance: 0,
  });
});
