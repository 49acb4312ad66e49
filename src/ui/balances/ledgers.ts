import { dcmAdd, dcmSub, inYuan } from '../../shell/values/money';
import { set_phone } from '../../shell/values/text';
import type { MemberRecord } from './figures';
import { poolRatioType, recordTitleFun } from './ledger-types';

/** A line of a ledger as a member reads it. */
export interface Line {
  /** In ms. */
  time: number;
  title: string;
  /** Stands beside it, in small print. */
  note?: string;
  /** With its sign, where the ledger has signs. */
  amount: string;
  /** What was left afterwards, and what it is called. */
  rest?: [label: string, value: string];
  /** What it is called where one looks closer, if that is something else. */
  closerTitle?: string;
  order_number?: string;
  product_name?: string;
  /** With whom it had to do: his masked account, and his name. */
  source?: { account: string; name: string };
  /** What the mall has sent of it. */
  record?: unknown;
}

/** The ledger of one balance. */
export interface Ledger {
  title: string;
  /** Stands above what the member has. */
  label: string;
  /** What it is called in a sentence. */
  noun: string;
  /** The member's own field; the pools are the mall's. */
  figure?: keyof MemberRecord;
  isYuan?: true;
  /** The request that lists its movements. */
  path: string;
  question: Record<string, string | number>;
  read: (record: never) => Line;
}

/** A movement as most ledgers send it. What was left stands in another field for each balance. */
interface RebateRecord {
  create_time: number;
  type: number;
  /** 1: it came in. */
  zf_type: number;
  number: number;
  /** 3: options that went from one member to another. */
  je_jf_type?: number;
  order_number?: string;
  product_name?: string;
  /** 6: a friend has paid. */
  payment_type?: number;
  source_user_id?: number;
  source_user_account?: string;
  source_user_name?: string;
  balance?: number;
  receive_balance?: number;
  receive_time?: number;
  integral?: number;
  yj_money?: number;
  q_user_yj_money?: number;
  agent_balance?: number;
  q_user_balance?: number;
  h_user_balance?: number;
}

interface PoolRecord {
  create_time: number;
  pool_ratio_type: number;
  zf_type: number;
  money: number;
}

interface ContributionRecord {
  createTime: number;
  type: number;
  number: number;
  currentNumber: number;
}

interface QuotaRecord extends Omit<ContributionRecord, 'currentNumber'> {
  /** 1; anything else says that the order behind it was refunded. */
  state: number;
  expectedOptions: number;
  pointsHeld: number;
}

const signed = (zf_type: number, amount: number | string) => (Number(zf_type) === 1 ? '+' : '-') + amount;

/** How most ledgers differ in what they call a movement, and in what was left after it. */
interface RebateKind extends Pick<Ledger, 'title' | 'label' | 'noun' | 'figure' | 'isYuan'> {
  need: number;
  more?: Ledger['question'];
  note?: (record: RebateRecord) => string | undefined;
  name?: (record: RebateRecord) => string | undefined;
  rest?: [label: string, value: (record: RebateRecord) => number | undefined | false];
  /** Its members see no others behind a movement. */
  hasNoSource?: true;
}

function rebate(kind: string, { need, more, name, note, rest, hasNoSource, ...ledger }: RebateKind): Ledger {
  const written = (amount: number) => (ledger.isYuan ? inYuan(amount) : String(amount));
  return {
    ...ledger,
    path: 'phone/rebate/find_rebate',
    question: { need, ...more },
    read(record: RebateRecord): Line {
      const { create_time: time, type, zf_type, number, order_number, product_name } = record;
      const left = rest?.[1](record);
      return {
        time,
        title: name?.(record) ?? recordTitleFun(type, kind, time),
        note: note?.(record),
        amount: signed(zf_type, written(number)),
        rest: rest && left !== false ? [rest[0], written(left ?? 0)] : undefined,
        closerTitle: closerTitle(record),
        order_number,
        product_name,
        source: !hasNoSource && Number(record.source_user_id) ? sourceOf(record) : undefined,
      };
    },
  };
}

function sourceOf({ source_user_account: account = '', source_user_name: name = '' }: RebateRecord) {
  return { account: set_phone(account.length > 11 ? `${account.slice(0, 15)}...` : account), name };
}

/** A friend who pays is named only where one looks closer: the codes of paying and of getting the money back. */
const closerTitle = ({ payment_type, type }: RebateRecord): string | undefined =>
  Number(payment_type) === 6 ? { 81: '朋友代付', 100: '朋友代付退款' }[Number(type)] : undefined;

/** From then on the cash ledger tells what was left only after earnings. */
const changedAt = new Date(2019, 9, 25, 10).getTime();
const earnings = [
  1, 2, 3, 4, 5, 6, 7, 8, 10, 15, 20, 21, 22, 23, 25, 26, 27, 28, 30, 35, 82, 84, 86, 87, 88, 89, 90, 91,
];
const marketEarnings = [171, 172, 173, 174];
const isOne = (codes: number[], { type }: RebateRecord) => codes.includes(Number(type));

function cashLeft(record: RebateRecord): number | undefined | false {
  const { create_time, receive_time, receive_balance, balance } = record;
  if (create_time < changedAt) return receive_time ? receive_balance : balance;
  return isOne([...earnings, ...marketEarnings], record) && receive_balance;
}

function expectedLeft({ q_user_yj_money: before, yj_money, number, zf_type }: RebateRecord) {
  if (!(Number(before) > 0)) return yj_money;
  const after = (Number(zf_type) === 1 ? dcmAdd : dcmSub)(before ?? 0, number);
  return Math.trunc(after * 1000) / 1000;
}

/** Between members, the direction says more than that it was a transfer. */
const transferName = (word: string) => (record: RebateRecord) => {
  if (Number(record.type) !== 60) return undefined;
  return word + (Number(record.zf_type) === 2 ? '转出' : '转入');
};

/** Here an order holds back options, where in the cash ledger it holds back money to buy some. */
const offers: Record<number, string> = { 151: '卖出挂单', 152: '取消卖出挂单' };

function optionName(record: RebateRecord): string | undefined {
  if (isOne([102, 94, 96, 153, 154], record)) return undefined;
  const offer = offers[Number(record.type)];
  if (offer) return offer;
  if (Number(record.type) === 104) return '活动赠送期权';
  return (Number(record.je_jf_type) === 3 && transferName('期权')(record)) || '赠送期权';
}

const pool = (title: string, type: number): Ledger => ({
  title,
  label: title,
  noun: title,
  isYuan: true,
  path: 'phone/rebate/find_rebate_pool',
  question: { type },
  read: ({ create_time, pool_ratio_type, zf_type, money }: PoolRecord) => ({
    time: create_time,
    title: poolRatioType(pool_ratio_type),
    amount: signed(zf_type, inYuan(money)),
  }),
});

export const contributionTitles: Record<number, string> = {
  1: '初始统计',
  2: '下单消费',
  3: '取消消费',
  4: '退款消费',
  11: '余额转我的贡献度',
  12: '我的贡献度转余额',
  21: '期权转我的贡献度',
  22: '我的贡献度转期权',
  31: '互转',
  41: '评论赠送',
  51: '阅读奖励',
  104: '活动赠送',
};

const quotaTitles: Record<number, string> = {
  1: '消费兑换预计额度',
  2: '完成订单预计额度改实际额度',
  11: '推荐奖金预计额度',
  12: '推荐奖金预计额度改实际额度',
  21: '兑换释放通证',
  31: '充值',
  41: '充值货款余额',
  1001: '额度兑换通证',
  1002: '预计额度到账',
};

const quota = (title: string, types: string, figure: 'points_held' | 'expected_option_stock'): Ledger => ({
  title,
  label: title,
  noun: title,
  figure,
  path: 'phone/userExpectedOptions/page',
  question: { types },
  read({ createTime, type, number, state, expectedOptions, pointsHeld }: QuotaRecord): Line {
    const isHeld = figure === 'points_held';
    // What the held quota gains was taken from the expected one.
    const isGain = isHeld && [2, 12].includes(Number(type));
    const note = !isHeld && Number(state) !== 1 ? '(订单已退款)' : '';
    return {
      time: createTime,
      title: quotaTitles[type] ?? '其他',
      amount: String(isGain ? Math.abs(number) : number),
      rest: isHeld
        ? ['剩余持有额度', String(pointsHeld ?? 0)]
        : [`剩余预计额度${note}`, String(expectedOptions ?? 0)],
    };
  },
});

/** The mall counts red packets and options since then: 15 August 2018, in China. */
const is_qqg_time = 1534262400000;

/** Every ledger by the key of its balance, with what it calls its lines. */
export const ledgers = {
  amount: rebate('amount', {
    title: '金额明细',
    label: '现金余额(元)',
    noun: '金额',
    figure: 'user_balance',
    isYuan: true,
    need: 1,
    name: transferName('余额'),
    rest: ['剩余金额', cashLeft],
  }),
  integral: rebate('integral', {
    title: '红包明细',
    label: '红包余额(分)',
    noun: '红包',
    figure: 'user_integral',
    need: 2,
    more: { is_qqg_time },
    rest: ['剩余红包', ({ integral }) => integral],
    hasNoSource: true,
  }),
  earnings: rebate('earnings', {
    title: '预计收益',
    label: '预计收益(元)',
    noun: '收益',
    figure: 'user_yj_money',
    isYuan: true,
    need: 3,
    rest: ['预计金额', expectedLeft],
  }),
  cumulative: rebate('cumulative', {
    title: '累计收益',
    label: '累计收益(元)',
    noun: '收益',
    figure: 'cumulat_income',
    isYuan: true,
    need: 4,
    rest: ['剩余金额', ({ receive_balance }) => Number(receive_balance) > 0 && receive_balance],
  }),
  zr_money: rebate('zr_money', {
    title: '今日收益',
    label: '今日收益(元)',
    noun: '收益',
    figure: 'zr_money',
    isYuan: true,
    need: 5,
  }),
  stock: rebate('stock', {
    title: '赠送期权',
    label: '赠送期权',
    noun: '期权',
    figure: 'option_stock',
    need: 6,
    more: { is_qqg_time },
    name: optionName,
    hasNoSource: true,
  }),
  bonus: rebate('bonus', {
    title: '期权分红',
    label: '期权分红',
    noun: '期权分红',
    figure: 'option_bonus',
    need: 7,
    hasNoSource: true,
  }),
  agent_balance: rebate('agent_balance', {
    title: '代理商收益',
    label: '代理商收益',
    noun: '代理商收益',
    figure: 'agent_balance',
    need: 8,
    rest: ['剩余金额', ({ agent_balance }) => agent_balance],
  }),
  // Red packets are called the same before they are his.
  yj_user_integral: rebate('integral', {
    title: '预计红包',
    label: '预计红包',
    noun: '预计红包',
    figure: 'yj_user_integral',
    need: 9,
    rest: ['剩余红包', ({ q_user_balance }) => q_user_balance],
  }),
  alliances_money: rebate('alliances_money', {
    title: '商家联盟分佣总收益',
    label: '商家联盟分佣总收益',
    noun: '联盟分佣总收益',
    figure: 'alliances_money',
    need: 10,
    note: ({ source_user_name: name }) => name && `(${name})`,
    rest: ['剩余金额', (record) => isOne(earnings, record) && record.h_user_balance],
  }),
  alliances_agent_money: rebate('alliances_agent_money', {
    title: '联盟区域总收益',
    label: '联盟区域总收益',
    noun: '联盟区域总收益',
    figure: 'alliances_agent_money',
    need: 8,
    more: { bank: 1 },
  }),
  pool: pool('实际奖金池', 2),
  pool1: pool('预计奖金池', 3),
  allpool: pool('今日奖金池', 4),
  user_contribute: {
    title: '我的贡献度',
    label: '我的贡献度',
    noun: '我的贡献度',
    figure: 'user_contribute',
    path: 'phone/rebate/find_rebate_contribute',
    question: { type: '1,2,3,4,11,12,21,22,31,41,51,104' },
    read: ({ createTime, type, number, currentNumber }: ContributionRecord) => ({
      time: createTime,
      title: contributionTitles[type] ?? '其他',
      amount: String(number),
      rest: ['剩余贡献度', String(currentNumber ?? 0)],
    }),
  },
  expected_option_stock: quota('预计额度', '1,2,11,12', 'expected_option_stock'),
  points_held: quota('持有额度', '2,12,21,31,41', 'points_held'),
} satisfies Record<string, Ledger>;

export type LedgerKey = keyof typeof ledgers;

/** What a movement was about, for the picture beside it. */
export type Occasion =
  'purchase' | 'refund' | 'reward' | 'thanks' | 'transfer' | 'payout' | 'exchange' | 'topUp';

const signs: [RegExp, Occasion][] = [
  [/退款|取消|退池/, 'refund'],
  [/赠送|奖励|分红/, 'reward'],
  [/提现/, 'payout'],
  [/互转|转入|转出/, 'transfer'],
  [/感恩/, 'thanks'],
  [/支付|代付|消费|抵扣/, 'purchase'],
  [/充值/, 'topUp'],
  [/兑换|转我的|度转|挂单|买入|卖出|释放|质押|赎回/, 'exchange'],
];

export const occasionOf = (title: string): Occasion =>
  signs.find(([words]) => words.test(title))?.[1] ?? 'reward';
