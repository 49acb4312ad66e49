import { goTo } from 'shell';
import type { Look } from '../outcome';

/** For what is paid from the balance: its ledger tells whether it was, when no answer comes. */
export const lookAtBalance: Look = {
  text: '没有收到付款结果。请先核对余额，再决定是否重新付款。',
  lead: { name: '查看余额', follow: () => goTo('wallet?type=amount') },
};
