import { refuse } from '../answer';
import type { Mall, Member } from '../mall';
import { lately } from '../too-often';
import { fits, hashed } from './members';

const wrongTries = (mall: Mall, { id }: Member) => lately(mall, `wrong payment password ${id}`);

/** Refuses whatever is not the member's payment password, and everything once he has been wrong too often. */
export function checkPayPassword(mall: Mall, member: Member, typed = ''): void {
  if (!member.paypassword) refuse('您还未设置支付密码');
  const tries = wrongTries(mall, member);
  if (tries.isTooOften) refuse('支付密码错误次数过多，请10分钟后再试');
  if (fits(typed, member.paypassword)) return tries.forget();
  tries.add();
  refuse('支付密码不正确');
}

/** Whoever was wrong too often can pay again with a new one. */
export function setPayPassword(mall: Mall, member: Member, typed: string): void {
  member.paypassword = hashed(typed);
  wrongTries(mall, member).forget();
}
