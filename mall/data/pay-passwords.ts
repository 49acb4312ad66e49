import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { fits } from './members';

/** When a member has typed a wrong payment password lately, by his number. */
const wrongTries = partOf(() => new Map<number, number[]>());
const pause = 10 * 60_000;
const allowed = 5;

/** Refuses whatever is not the member's payment password, and everything once he has been wrong too often. */
export function checkPayPassword(mall: Mall, member: Member, typed = ''): void {
  if (!member.paypassword) refuse('您还未设置支付密码');
  const tries = (wrongTries(mall).get(member.id) ?? []).filter((time) => time > Date.now() - pause);
  if (tries.length >= allowed) refuse('支付密码错误次数过多，请10分钟后再试');
  if (fits(typed, member.paypassword)) return void wrongTries(mall).delete(member.id);
  wrongTries(mall).set(member.id, [...tries, Date.now()]);
  refuse('支付密码不正确');
}
