import { type Mall, type Member, partOf } from '../mall';
import type { Store } from './merchants';
import { type Row, rows } from './traders';

/** An agent of the mall: for a province, for a city or a region in it, or with a store. */
export interface Agent {
  /** Also the number of his store, if he runs one. */
  id: number;
  member: Member;
  grade: Grade;
  /** He earns from what those below him sell, and confirms what those directly below him have paid. */
  above?: number;
  store?: Store;
  province: string;
  province_code: string;
  /** Empty for the agent of a whole province, as `region` is for that of a city. */
  city: string;
  city_code: string;
  region: string;
  region_code: string;
}

export const grades = { province: '省级代理', city: '市级代理', region: '区级代理', store: '零售店' };
export type Grade = keyof typeof grades;

export const gradeId = (grade: Grade): number => Object.keys(grades).indexOf(grade) + 1;

/** One agent of each kind, to sign in as. */
export const agentAccounts = {
  province: '13900010001',
  city: '13900010002',
  region: '13900010004',
  store: '13600010004',
} satisfies Record<Grade, string>;

const gradeOf = ([, , , , , city, region]: Row): Grade => (region ? 'region' : city ? 'city' : 'province');

/** All agents, those above before those below them. */
export const agentsOf: (mall: Mall) => readonly Agent[] = partOf(({ members, merchants }) => {
  const withMember = (agent: Omit<Agent, 'member'>, memberId: number): Agent[] => {
    const member = members.get(memberId);
    return member ? [{ ...agent, member }] : [];
  };
  const ofAreas = rows.flatMap((row) => {
    const [id, , , , above, [city, city_code] = ['', ''], [region, region_code] = ['', '']] = row;
    const area = { province: '浙江省', province_code: '330000', city, city_code, region, region_code };
    return withMember({ id, grade: gradeOf(row), above, ...area }, id);
  });
  const ofStores = [...merchants.values()].flatMap(({ store }) => {
    if (!store) return [];
    const { id, userId, province, province_code, city, city_code, region, region_code } = store;
    const above = ofAreas.find((agent) => agent.region_code === region_code)?.id;
    const area = { province, province_code, city, city_code, region, region_code };
    return withMember({ id, grade: 'store', above, store, ...area }, userId);
  });
  return [...ofAreas, ...ofStores];
});

export const agentOf = (mall: Mall, member: Member): Agent | undefined =>
  agentsOf(mall).find((agent) => agent.member === member);

/** The agents directly below one. */
export const nextAgents = (mall: Mall, { id }: Agent): Agent[] =>
  agentsOf(mall).filter(({ above }) => above === id);

/** An agent with all above him, himself first. */
export function lineOfAgent(mall: Mall, agent: Agent): Agent[] {
  const above = agentsOf(mall).find(({ id }) => id === agent.above);
  return above ? [agent, ...lineOfAgent(mall, above)] : [agent];
}

/** Whether a member is directly above an agent, and so pays for him and confirms what he has paid. */
export function isAbove(mall: Mall, member: Member, buyer: number): boolean {
  const own = agentOf(mall, member);
  return Boolean(own) && nextAgents(mall, own as Agent).some((next) => next.member.id === buyer);
}
