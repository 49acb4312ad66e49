/*
 * Turns the server's record of a member into the one that the phone stores, by walking a table of
 * name pairs. A field without a row there, such as the token, is left out.
 */
import type { PhoneUser, UserRecord } from '../server/records';

/** What the phone keeps of the member, in this order, and the server's name for it where that differs. */
const kept: [keyof PhoneUser, keyof UserRecord][] = [
  ['user_account', 'user_account'],
  ['user_phone', 'user_phone'],
  ['user_id', 'id'],
  ['user_name', 'user_name'],
  ['user_head', 'user_head'],
  ['user_star', 'star'],
  ['user_star_level', 'star_level'],
  ['user_star_name', 'star_name'],
  ['unionid', 'unionid'],
  ['is_wechat', 'is_wechat'],
  ['consecut_check_days', 'consecut_check_days'],
  ['signdate', 'signdate'],
  ['clientid', 'clientid'],
  ['discount', 'discount'],
  ['compass', 'compass'],
  ['user_balance', 'user_balance'],
  ['user_integral', 'user_integral'],
  ['user_contribute', 'user_contribute'],
  ['live_currency', 'live_currency'],
  ['option_stock', 'option_stock'],
  ['option_bonus', 'option_bonus'],
  ['goods_balance', 'goods_balance'],
];

export function phoneUserOf(record: UserRecord): PhoneUser {
  // A `star` of 3 becomes the pair `user_star`, 3.
  const fields = kept.map(([name, sent]) => [name, record[sent]] as const);
  // Only null and undefined are dropped, so their keys are absent from the result; a plain test
  // for truth would also lose a balance of 0.
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined && value !== null)) as PhoneUser;
}
