import { inYuan } from 'shell';
import type { Line } from '../../ui/balances/ledgers';
import { byPage, pagedRows } from '../../ui/lists/paged-list';

/** What moved the part of a member's cash that is set aside for goods. */
interface GoodsRecord {
  createTime: number;
  orderNumber: string;
  /** 1 a top-up, 2 a refund, 11 goods. */
  type: number;
  /** How it was topped up. */
  payType?: number | null;
  balance: number;
  goodsBalance: number;
}

const kinds: Record<number, string | undefined> = { 1: '充值', 2: '退款', 11: '消费' };
const ways: Record<number, string | undefined> = {
  1: '余额',
  2: '微信',
  3: '支付宝',
  4: '微信APP',
  5: '微信小程序',
};

const load = byPage<GoodsRecord>('phone/userGoodsBalance/page');

export const records = pagedRows(async (from, count) => (await load(from, count))?.map(read) ?? []);

function read({ createTime, orderNumber, type, payType, balance, goodsBalance }: GoodsRecord): Line {
  const way = Number(type) === 1 ? (ways[payType ?? 0] ?? '') : '';
  return {
    time: createTime,
    title: way + (kinds[type] ?? '其他'),
    note: orderNumber,
    amount: (Number(type) > 10 ? '-' : '+') + inYuan(balance),
    rest: ['剩余余额', inYuan(goodsBalance)],
  };
}

export const latestRecords = async () => (await load(0, 10)) ?? [];

/** Whether the mall has the money of an order. Its ledger is the only one whose word counts. */
export const isInLedger = async (orderNumber: string): Promise<boolean> =>
  (await latestRecords()).some((record) => record.orderNumber === orderNumber);
