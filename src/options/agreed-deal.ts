import { goTo, stored } from 'shell';
import type { Look } from '../ui/outcome';
import { inform } from '../ui/over/dialog';

/** What the member agrees to in the market, for the page on which he types his password. */
export interface AgreedDeal {
  id: number;
  type: number;
  number: number;
  /** Yuan, with two decimals. */
  amount: string;
  /** It is on its way to the mall, and he has not heard yet what became of it. */
  isSent?: true;
}

/** His deals, `replace` in place of the page with his password, so that no way back leads there again. */
export const toDeals = (how?: 'replace') => goTo('pubIndex?p=transOrder&i=1', how);

export const lookAtDeals = (how?: 'replace'): Look => ({
  text: '没有收到交易结果，期权可能已经成交。请先核对订单，再决定是否重新交易。',
  lead: {
    name: '查看订单',
    follow() {
      stored.remove('marketDeal');
      toDeals(how);
    },
  },
});

/** For whoever has gone on before the answer was there: he would else think that nothing was done, and pay twice. */
export function tellOfSentDeal(how?: 'replace'): void {
  if (!stored.record('marketDeal')?.isSent) return;
  const { text, lead } = lookAtDeals(how);
  inform(text, lead).then(() => {
    if (stored.record('marketDeal')?.isSent) stored.remove('marketDeal');
  });
}
