import type { MemberRecord } from '../../ui/balances/figures';
import { type Permission, rightsOf } from '../../ui/rights';

/** What a tool does that is no page of the mall. */
export type ToolAction = 'showQrCode' | 'showCertificate' | 'toAgentSite';

interface Tool {
  code: number;
  title: string;
  icon: string;
  /** A page, or an action of the centre's own. */
  opens: string | { action: ToolAction };
}

const agentEntry = 30;
const settlement = 31;
const commission = 38;

/** Some tools are for some members, or lead to what not every tenant has. */
interface Circumstances {
  isMerchant: boolean;
  hasAgentSite: boolean;
  hasBackOffice: boolean;
}

const table: [code: number, title: string, icon: string, opens: Tool['opens']][] = [
  [7, '修改密码', 'locked-with-key', 'modifyPsw_list'],
  [1, '现金互转', 'yen-banknote', 'cash'],
  [5, '红包互转', 'red-envelope', 'integral'],
  [6, '我的期权', 'gem-stone', 'stock'],
  [8, '收货地址', 'round-pushpin', 'shoppingAddress'],
  [2, '用户提现', 'money-bag', 'withdrawal'],
  [9, '二维码', 'mobile-phone', { action: 'showQrCode' }],
  [10, '授权证书', 'scroll', { action: 'showCertificate' }],
  [11, '信息绑定', 'link', 'bindInfo'],
  [12, '意见反馈', 'memo', 'feedback'],
  [13, '个人信息', 'identification-card', 'amendUserInfo'],
  [agentEntry, '代理商入口', 'briefcase', { action: 'toAgentSite' }],
  [4, '市场业绩', 'chart-increasing', 'buycount'],
  [29, '我的贡献度', 'glowing-star', 'exchange'],
  [settlement, '入驻申请', 'convenience-store', 'opentype'],
  [33, '核销入口', 'check-mark-button', 'verify'],
  [35, '指南针', 'compass', 'compass'],
  [37, '经销授权', 'crown', 'applyAuthorize'],
  [commission, '业绩抽成', 'bar-chart', 'pubIndex?p=perBonus'],
  [39, '交易市场', 'currency-exchange', 'pubIndex?p=transaction'],
  [41, '我的通证', 'coin', 'pubIndex?p=purse&com=1'],
];

/** A merchant whom the mall has approved has a way to the agents' site; the others may apply. */
export const isMerchant = ({ is_uog, uog_state }: Pick<MemberRecord, 'is_uog' | 'uog_state'>) =>
  Number(is_uog) === 1 && Number(uog_state) === 1;

/** The tools that a level allows, in the operator's order. Those to which he has given no place come last. */
export function toolsOf(permissions: readonly Permission[], member: Circumstances): Tool[] {
  const rights = rightsOf(permissions);
  const places = new Map(
    permissions.map(({ dict_code, preorder }) => [Number(dict_code), placeOf(preorder)]),
  );
  const isHis = (code: number) => {
    if (code === agentEntry) return member.isMerchant && member.hasAgentSite;
    if (code === commission) return member.hasBackOffice;
    return code !== settlement || !member.isMerchant;
  };
  return (
    table
      .filter(([code]) => rights.get(code) && isHis(code))
      .map(([code, title, icon, opens], row) => ({ tool: { code, title, icon, opens }, row }))
      // Old phones sort equal places as they please.
      .sort((a, b) => comparePlaces(places.get(a.tool.code), places.get(b.tool.code)) || a.row - b.row)
      .map(({ tool }) => tool)
  );
}

function placeOf(preorder: Permission['preorder']): number {
  const place = Number.parseFloat(String(preorder ?? ''));
  return Number.isNaN(place) ? Number.MAX_VALUE : place;
}

const comparePlaces = (a = Number.MAX_VALUE, b = Number.MAX_VALUE) => a - b;
