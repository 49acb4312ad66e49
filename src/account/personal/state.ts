import { computed, signal } from '@preact/signals';
import {
  $_GET,
  adminBaseUrl,
  agentDomain,
  ask,
  askList,
  askWhole,
  asList,
  ignoreRefusal,
  memberCentre,
  paySourceMall,
  phoneUser,
  send,
  stored,
} from 'shell';
import { findAgent } from '../../ui/agent';
import { pools, userInfo } from '../../ui/balances/figures';
import { findPermissions } from '../../ui/permissions';
import { matters, rightsOf } from '../../ui/rights';
import { findRules } from '../../ui/texts/rules';
import { type Needed, needed } from '../../ui/waiting/needed';
import {
  allianceCounts,
  type Counts,
  mallCounts,
  type Period,
  rankingsOf,
  type TokenAccount,
  tokensIn,
} from './figures';
import { layoutOf } from './layout';
import type { Fans, FansGoal, Ranked } from './records';
import { isMerchant, toolsOf } from './tools';

export const inAlliance = Boolean($_GET.alliance);
export const layout = layoutOf({ edition: paySourceMall, inAlliance });

const account = () => ({ user_id: phoneUser.value?.user_id, user_account: phoneUser.value?.user_account });

/** What his level allows. Until the mall has said so, it is what it was last time. */
export const permissions = needed(async () => {
  const list = await findPermissions();
  stored.set('user_permission', list);
  return list;
});
permissions.answer.value = stored.list('user_permission');

export const rights = computed(() => rightsOf(permissions.answer.value ?? []));

export const tools = computed(() => {
  const list = permissions.answer.value;
  const record = userInfo.answer.value ?? {
    is_uog: stored.text('is_uog') ?? '',
    uog_state: stored.text('uog_state') ?? '',
  };
  if (!list) return null;
  return toolsOf(list, {
    isMerchant: isMerchant(record),
    hasAgentSite: Boolean(agentDomain),
    hasBackOffice: Boolean(adminBaseUrl),
  });
});

export const orderCounts = needed(async (): Promise<Counts> => {
  if (inAlliance) return allianceCounts(await askList('phone/alliancesOrder/selectAlliancesOrderCount'));
  const [record] = asList<Record<string, unknown>>(await send('phone/order/find_order_number', account()));
  return mallCounts(record);
});

const fansOf = <T>(more?: { is_sj_ms: 1 }) =>
  askList<T>('phone/user/find_fan_amount', { user_account: account().user_account, ...more });

export const fans = needed(async () => (await fansOf<Fans>())[0] ?? null);

/** What the member's team still has to reach. Only who looks at his team asks for it. */
export const fansGoal = needed(async () => (await fansOf<FansGoal>({ is_sj_ms: 1 }))[0] ?? null);

/** The tokens that the member has. Nobody of the first level has any. */
export const tokenCount = needed(async () => {
  if (Number(phoneUser.value?.user_star) === 1) return 0;
  return tokensIn(
    (await ask<TokenAccount | null>(memberCentre.tokenAccount, { unixtime: Date.now() })) ?? {},
  );
});

/** The mall's rules, of which the ranking has one. */
export const ruleDict = needed(findRules);

const hasPools = computed(() => matters.pools.some((code) => rights.value.get(code)));

/** The rankings that he may see, and the one that he looks at. */
export const periods = computed(() =>
  permissions.answer.value ? rankingsOf(rights.value, memberCentre.ranking) : [],
);
const chosen = signal<Period | null>(null);
export const period = computed(
  () => periods.value.find((one) => one === chosen.value) ?? periods.value[0] ?? null,
);

const ranking = (isDay: 0 | 1) => needed(() => askList<Ranked>('phone/user/find_user_top', { isDay }));
export const rankings: Record<Period, Needed<Ranked[]>> = { day: ranking(1), month: ranking(0) };

export function getUserTop(wanted = period.value): Promise<void> | undefined {
  chosen.value = wanted;
  return wanted ? rankings[wanted].ask() : undefined;
}

/** The member as an agent, in the agents' mall; null for those who are none. */
export const agent = needed(findAgent);

/** Orders that an agent's own customers have placed, by their state: to be confirmed, to be sent, on their way. */
export const customersCounts = needed(async (): Promise<Counts> => {
  const states = [
    [1, 1],
    [2, 1],
    [2, 2],
  ];
  return Promise.all(
    states.map(async ([order_transaction_state, order_state]) => {
      const question = { order_transaction_state, order_state, x: 0, y: 10 };
      return Number((await askWhole('phone/agent/order/find_next_agent_order', question)).total ?? 0);
    }),
  );
});

/** An agent for a region has customers who order from him. */
export const hasCustomers = computed(() => {
  const grade = agent.answer.value?.operatGrade;
  return Boolean(grade) && Number(grade?.is_retail_store) === 0;
});

/** Asks for all that the page shows of the member. What was there stays until its answer comes. */
export async function refresh(): Promise<void> {
  await Promise.all([
    refreshMember(),
    orderCounts.ask(),
    fans.ask(),
    (fansGoal.answer.value || fansGoal.isMissing.value) && fansGoal.ask(),
    layout.isForAgents ? refreshAgent() : ruleDict.ask(),
    tokenCount.ask(),
  ]);
}

async function refreshMember(): Promise<void> {
  const star = phoneUser.value?.user_star;
  const isKnown = Promise.all([userInfo.ask(), permissions.ask()]).then(async () => {
    // He has risen to another level since the phone heard of him last.
    if (phoneUser.value?.user_star !== star) await permissions.ask();
  });
  // What the mall refuses to say of him keeps nothing else from coming.
  await isKnown.catch(ignoreRefusal);
  await Promise.all([isKnown, ...(layout.isForAgents ? [] : [hasPools.value && pools.ask(), getUserTop()])]);
}

async function refreshAgent(): Promise<void> {
  await agent.ask();
  if (hasCustomers.value) await customersCounts.ask().catch(ignoreRefusal);
}

/** What has not come, or is older than it should be, as far as the member sees it. */
export const stale = computed(() => {
  const parts: Needed<unknown>[] = [userInfo, permissions, orderCounts, fans, agent];
  if (hasPools.value) parts.push(pools);
  // Without any answer the board says so in its place.
  const ranking = period.value && rankings[period.value];
  if (ranking?.answer.value) parts.push(ranking);
  if (hasCustomers.value) parts.push(customersCounts);
  return parts.filter(({ isMissing }) => isMissing.value);
});
