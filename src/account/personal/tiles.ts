import type { MemberRecord } from '../../ui/balances/figures';
import type { Pools } from '../../ui/balances/pools';
import type { Rights } from '../../ui/rights';

/** One of the member's balances, or of the mall's pools. Its kind names the ledger behind it. */
export interface Tile {
  kind: string;
  title: string;
  unit: string;
  /** As the mall has sent it; empty where it hasn't. */
  amount: string;
}

type Row = [
  /** The permission that it needs; 0 for none. */
  code: number,
  title: string,
  kind: string,
  of: keyof MemberRecord | keyof Pools,
  more?: { unit?: string; isHis?: (record: Partial<MemberRecord>) => boolean },
];

const yuan = { unit: '元' };

const table: Row[] = [
  [0, '现金红包', 'amount', 'user_balance', yuan],
  [0, '预计收益', 'earnings', 'user_yj_money', yuan],
  [14, '累计收益', 'cumulative', 'cumulat_income', yuan],
  [15, '今日收益', 'zr_money', 'zr_money', yuan],
  [16, '购物红包', 'integral', 'user_integral'],
  [17, '赠送期权', 'stock', 'option_stock'],
  [0, '预计额度', 'expected_option_stock', 'expected_option_stock'],
  [18, '期权分红', 'bonus', 'option_bonus'],
  [19, '今日奖金池', 'allpool', 'allpool'],
  [20, '实际奖金池', 'pool', 'pool'],
  [21, '预计奖金池', 'pool1', 'pool1'],
  [22, '代理商收益', 'agent_balance', 'agent_balance', { isHis: ({ is_uog }) => Number(is_uog) === 1 }],
  [28, '我的贡献度', 'user_contribute', 'user_contribute'],
  [32, '预计红包', 'yj_user_integral', 'yj_user_integral'],
  [34, '联盟分佣总收益', 'alliances_money', 'alliances_money'],
  [
    0,
    '联盟区域总收益',
    'alliances_agent_money',
    'alliances_agent_money',
    { isHis: ({ alliancesAgentCount: count }) => count === undefined || count === null || Number(count) > 0 },
  ],
];

export function tilesOf(rights: Rights, record: Partial<MemberRecord>, pools: Pools | null): Tile[] {
  const amounts = { ...record, ...pools };
  return table
    .filter(([code, , , , more]) => (!code || rights.get(code)) && (more?.isHis?.(record) ?? true))
    .map(([, title, kind, of, more]) => ({
      title,
      kind,
      unit: more?.unit ?? '',
      amount: String(amounts[of as keyof typeof amounts] ?? ''),
    }));
}

/** The ledger behind a tile; that of the whole pool has a page of its own. It finds an amount itself that is unknown here. */
export const ledgerOf = ({ kind, amount }: Pick<Tile, 'kind' | 'amount'>) =>
  `${kind === 'pool' ? 'walletGroup' : 'wallet'}?type=${kind}&param=${encodeURIComponent(amount)}`;

/** In fours, as many as a slide holds. */
export const inSlides = <T>(tiles: readonly T[]): T[][] =>
  Array.from({ length: Math.ceil(tiles.length / 4) }, (_, place) => tiles.slice(place * 4, place * 4 + 4));
