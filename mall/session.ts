import { randomBytes } from 'node:crypto';
import type { Mall, Member } from './mall';

/** The member as every answer about him shows him: without his passwords, with his level's name and discounts. */
export function userRecord(mall: Mall, member: Member) {
  const { password, paypassword, movements, signs, addresses, notices, dynamics, ...rest } = member;
  const { favorites, follows, trail, ...own } = rest;
  const level = mall.levels.find(({ id }) => id === member.star);
  return {
    ...own,
    star_level: level?.starSort,
    star_name: level?.starName,
    discount: level?.discount,
    signdate: signs.at(-1)?.time,
    user_favorite: favorites.length,
    user_follow: follows.length,
    user_trail: trail.length,
  };
}

/** The account of a member whom WeChat has brought, until he has bound his phone. */
export const weChatAccount = (id: number) => `wx${100000 + id}`;

/** Ends the member's sessions, but for the one that asks for it. */
export function endSessions({ sessions }: Mall, { id }: Member, asking?: string): void {
  for (const [token, holder] of sessions) {
    if (holder === id && token !== asking) sessions.delete(token);
  }
}

/** Begins a session. The token is in the record that the member gets, and nowhere else. */
export function logIn(mall: Mall, member: Member) {
  const token = randomBytes(24).toString('hex');
  mall.sessions.set(token, member.id);
  return { ...userRecord(mall, member), token };
}
