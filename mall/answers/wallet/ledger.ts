import { type Answers, Reply, refuse } from '../../answer';
import { ledgerOf, type Movement, type Purse } from '../../data/ledger';
import { poolRecords, sumsOf } from '../../data/pools';
import { counted, numberedPage, page } from '../../lists';
import type { Member } from '../../mall';

/** The ledgers that are asked for by number; the fifth is that of today's earnings. */
const ledgers: Record<string, Purse> = {
  1: 'user_balance',
  2: 'user_integral',
  3: 'user_yj_money',
  4: 'cumulat_income',
  5: 'cumulat_income',
  6: 'option_stock',
  7: 'option_bonus',
  8: 'agent_balance',
  9: 'yj_user_integral',
  10: 'alliances_money',
};

/** A row of a ledger. What is left after it stands in a field of its own for each balance. */
function rowOf({ source, purse: _, ...movement }: Movement) {
  const { number, after, create_time } = movement;
  return {
    ...movement,
    zf_type: number > 0 ? 1 : 2,
    number: Math.abs(number),
    source_user_id: source?.id ?? 0,
    source_user_account: source?.user_account,
    source_user_name: source?.user_name,
    // Agents read under these names whose order it was.
    user_phone: source?.user_account,
    user_name: source?.user_name,
    balance: after,
    receive_balance: after,
    receive_time: create_time,
    integral: after,
    yj_money: after,
    agent_balance: after,
    q_user_balance: after,
    h_user_balance: after,
  };
}

/** Both ends are part of the range, the last second as a whole; without any it is all time. */
const within = <Row extends { create_time: number }>(
  rows: Row[],
  { start_time, end_time }: Record<string, string>,
): Row[] =>
  rows.filter(
    ({ create_time }) =>
      create_time >= Number(start_time || 0) &&
      create_time < (end_time ? Number(end_time) + 1000 : Number.POSITIVE_INFINITY),
  );

/** The kinds of records that each list of the pool's shows: 2 the actual pool, 3 the expected one, 4 all of it. */
const poolKinds: Record<string, number[] | undefined> = { 2: [1, 3, 5], 3: [2, 4] };

const ofTypes = (rows: Movement[], types = '') =>
  rows.filter(({ type }) => !types || types.split(',').includes(String(type)));

function ledgerAskedFor(member: Member, params: Record<string, string>): Movement[] {
  const { need = '', bank } = params;
  if (need === '8' && bank === '1') return ledgerOf(member, 'alliances_agent_money');
  const rows = ledgerOf(member, ledgers[need] ?? refuse('账单不存在'));
  if (need === '5') return within(rows, { start_time: String(new Date().setHours(0, 0, 0, 0)) });
  return need === '8' ? within(rows, params) : rows;
}

export const answers: Answers = {
  'phone/rebate/find_rebate': ({ params, member }) =>
    counted(ledgerAskedFor(member(), params).map(rowOf), params),

  /** The sums are those of the whole time that was asked for, whichever of its records are listed. */
  'phone/rebate/find_rebate_pool'({ mall, params, member }) {
    member();
    const records = within(poolRecords(mall), params);
    const kinds = poolKinds[params.type ?? ''];
    const listed = records.filter(({ pool_ratio_type }) => !kinds || kinds.includes(pool_ratio_type));
    return new Reply({ ...sumsOf(records), list: page(listed, params) }, { total: listed.length });
  },

  'phone/rebate/find_rebate_contribute'({ params, member }) {
    const rows = ofTypes(ledgerOf(member(), 'user_contribute'), params.type);
    const sent = rows.map(
      ({ id, create_time: createTime, type, number, after, contribute, givenNumber, source }) => ({
        id,
        createTime,
        type,
        number,
        currentNumber: after,
        // Of what was before the mall opened, only the sums are known.
        contribute: contribute ?? (type === 12 || type === 11 ? 0.05 : 0.5),
        givenNumber,
        sourceUserAccount: source?.user_account,
      }),
    );
    return new Reply(numberedPage(sent, params), { total: sent.length });
  },

  /** What is expected of the quota, and what is held of it, in one list by their codes. */
  'phone/userExpectedOptions/page'({ params, member }) {
    const purse = params.types?.split(',').includes('21') ? 'points_held' : 'expected_option_stock';
    const rows = ofTypes(ledgerOf(member(), purse), params.types);
    const records = rows.map(({ id, create_time: createTime, type, number, after }) => ({
      id,
      createTime,
      type,
      number,
      state: 1,
      expectedOptions: after,
      pointsHeld: after,
    }));
    return { records: numberedPage(records, params), total: records.length };
  },
};
