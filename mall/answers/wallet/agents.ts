import type { Commission } from '../../../src/wallet/commissions';
import { type Answers, refuse } from '../../answer';
import { agentOf } from '../../data/agents';
import { fansOf } from '../../data/members';
import { cents } from '../../data/orders';
import type { Member } from '../../mall';
import { codePicture } from '../../pictures/qr-code';

/** The only question that the mall passes on to the back office, wherever the page says that this lies. */
const commissions = /^https?:\/\/[^/?#]+\/managementDraw\/findDraw\.shtml$/;

export const answers: Answers = {
  /** Agents see themselves and all who have come by them, down the whole line. */
  ferxoltv({ mall, params, member }) {
    const own = member();
    if (!commissions.test(params.ferxolTvUrl ?? '')) refuse('不支持的查询');
    const type = Number(params.type);
    // The end is the midnight that begins the last day, on the clock of the phone.
    const end = Number(params.endTime) + 86_400_000;
    const rowOf = (one: Member, referee?: Member): Commission[] => {
      const below = fansOf(mall.members.values(), one).flatMap((fan) => rowOf(fan, one));
      const sold = one.create_time < end ? soldIn(one, Number(params.startTime), type) : 0;
      const takeMoney = cents(sold * (type === 1 ? 1.5 : 0.02));
      const subordTatleMoney = cents(below.reduce((sum, row) => sum + row.takeMoney, 0));
      const { id: userId, user_account: userAccount } = one;
      return [
        {
          userId,
          userAccount,
          userRefereeId: referee?.id ?? 0,
          productNum: sold,
          subordTatleMoney,
          takeMoney,
        },
        ...below,
      ];
    };
    return rowOf(own);
  },

  /** Only for the store that the member runs, and only for the page on which customers pay it. */
  'phone/agent/order/agent_receiv_code'({ mall, params, member }) {
    const store = agentOf(mall, member())?.store;
    if (!store || String(store.id) !== params.id) refuse('您还没有可以收款的店铺');
    if (!/\/dist\/offlinePay\.html$/.test(params.url ?? '')) refuse('链接无效');
    return codePicture(mall, params.url, { id: params.id ?? '' });
  },
};

/** What the back office has counted of a member in a month: orders, or yuan in wholesale. */
function soldIn({ id, star }: Member, start: number, type: number): number {
  const orders = (id * 7 + new Date(start).getMonth() * 3) % 9;
  return type === 1 ? orders * star : orders * star * 120;
}
