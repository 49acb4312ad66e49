import { roundFixed } from '../../src/shell/values/money';
import { refuse } from '../answer';
import type { Member } from './members';

/** What a member holds, by the field of his record, and what he reads when there is too little of it. */
const purses = {
  user_balance: '余额不足',
  user_integral: '红包不足',
  user_contribute: '贡献度不足',
  option_stock: '期权不足',
  option_bonus: '期权分红不足',
  goods_balance: '货款余额不足',
  live_currency: '直播币不足',
  compass: '指南针不足',
  points_held: '持有额度不足',
  expected_option_stock: '预计额度不足',
  user_yj_money: '预计收益不足',
  cumulat_income: '收益不足',
  yj_user_integral: '预计红包不足',
  agent_balance: '代理商收益不足',
  alliances_money: '联盟收益不足',
  alliances_agent_money: '联盟区域收益不足',
};
export const cents = (yuan: number) => roundFixed(yuan, 2);

export type Purse = keyof typeof purses;

/** What the ledgers tell of a movement beside its sum. */
export interface Occasion {
  /** Of what happened before; else it is now. */
  create_time?: number;
  order_number?: string;
  product_name?: string;
  /** 6: a friend has paid. In the goods balance, how it was topped up: 1 from cash, 2 WeChat, 3 Alipay, 4 the app's. */
  payment_type?: number;
  /** 3: options sent from one member to another. */
  je_jf_type?: number;
  /** The member with whom it has to do. */
  source?: Pick<Member, 'id' | 'user_account' | 'user_name'>;
  /** What one contribution was worth of the balance that it was turned into, or came from. */
  contribute?: number;
  /** What was given for it. */
  givenNumber?: number;
}

export interface Movement extends Occasion {
  create_time: number;
  id: number;
  purse: Purse;
  /** The code by which ledgers name it; contribution and quotas have codes of their own. */
  type: number;
  /** Below 0 for what was taken. */
  number: number;
  /** What the member had then. */
  after: number;
}

/**
 * Gives a member something of a balance, or takes it below 0, and writes that down. Everything that moves a balance
 * does so here, so that each ledger adds up. Refuses to take more than there is; what is set aside for goods is a part of
 * the cash balance that nothing else can take.
 */
export function moveBalance(
  member: Member,
  purse: Purse,
  number: number,
  type: number,
  { source, ...occasion }: Occasion = {},
): void {
  const after = cents(member[purse] + number);
  const least = purse === 'user_balance' ? member.goods_balance : 0;
  if (number < 0 && after < least) refuse(purses[purse]);
  if (!number) return;
  member[purse] = after;
  member.movements.push({
    id: member.movements.length + 1,
    purse,
    type,
    create_time: Date.now(),
    number: cents(number),
    after,
    ...occasion,
    // Of the other member only what a ledger tells: his own movements name others in turn.
    source: source && { id: source.id, user_account: source.user_account, user_name: source.user_name },
  });
}

/** Pays for goods, from what is set aside for them first. */
export function payGoods(member: Member, amount: number, occasion: Occasion): void {
  if (member.user_balance < amount) refuse(purses.user_balance);
  moveBalance(member, 'goods_balance', -Math.min(member.goods_balance, amount), 11, occasion);
  moveBalance(member, 'user_balance', -amount, 81, occasion);
}

/** Gives money for goods back to where it came from. */
export function refundGoods(member: Member, amount: number, { order_number }: Occasion): void {
  const ofOrder = ledgerOf(member, 'goods_balance').filter(
    (movement) => movement.order_number === order_number,
  );
  const spent = cents(-ofOrder.reduce((sum, { number }) => sum + number, 0));
  moveBalance(member, 'goods_balance', Math.min(Math.max(spent, 0), amount), 2, { order_number });
  moveBalance(member, 'user_balance', amount, 100, { order_number });
}

/** The movements of a balance, the latest first. */
export const ledgerOf = ({ movements }: Member, purse: Purse) =>
  movements.filter((movement) => movement.purse === purse).reverse();

/** What the member has earned since midnight. */
export const earnedToday = (member: Member) =>
  cents(
    ledgerOf(member, 'cumulat_income')
      .filter(({ create_time }) => create_time >= new Date().setHours(0, 0, 0, 0))
      .reduce((sum, { number }) => sum + number, 0),
  );

/** How a balance came about in the time before the mall opened: the codes of what came in, and of what went out. */
const past: Partial<Record<Purse, [came: number[], went: number[]]>> = {
  user_balance: [
    [5, 88, 6, 70],
    [81, 81, 78],
  ],
  user_integral: [[51, 91, 61, 56], [85]],
  user_contribute: [
    [2, 2, 11, 41],
    [12, 4],
  ],
  option_stock: [[94, 104], [96]],
  option_bonus: [[51], []],
  goods_balance: [[1], [11]],
  points_held: [[2, 12], [21]],
  expected_option_stock: [[1, 11], [2]],
  user_yj_money: [[1, 89, 10], [201]],
  cumulat_income: [[5, 88, 15], [25]],
  yj_user_integral: [[41, 42], [141]],
  alliances_money: [[131], [132]],
  alliances_agent_money: [[131], []],
};

/** Parts of a balance, which together are all of it. */
const shares = [0.4, 0.2, -0.1, 0.3, -0.15, 0.05, 0.3];
const rounds = 2;

/** Writes down what a member had when the mall opened, as movements since he joined; some of his earnings are of today. */
export function recallPast(member: Member, now: number, today: number): void {
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  for (const [purse, [came, went]] of Object.entries(past) as [Purse, [number[], number[]]][]) {
    const unit = purse === 'user_integral' || purse === 'option_stock' ? 1 : 0.01;
    const fresh = purse === 'cumulat_income' ? Math.min(today, member[purse]) : 0;
    const old = member[purse] - fresh;
    const count = shares.length * rounds;
    let after = 0;
    const note = (number: number, type: number, create_time: number) => {
      after = cents(after + number);
      if (!number) return;
      member.movements.push({
        id: member.movements.length + 1,
        purse,
        type,
        create_time,
        number: cents(number),
        after,
      });
    };
    for (let place = 0; place < count; place += 1) {
      const share = shares[place % shares.length] ?? 0;
      const kinds = share < 0 ? went : came;
      const type = kinds[place % kinds.length];
      // What never goes out again only grows.
      if (type === undefined) continue;
      const isLast = place === count - 1;
      const number = isLast ? old - after : Math.round((old * share) / rounds / unit) * unit;
      const days = (count - place) / (count + 1);
      note(number, type, Math.min(now - days * (now - member.create_time), midnight - 60_000));
    }
    note(fresh, 5, Math.max(midnight, now - 3_600_000));
  }
}
