/*
 * Answers what a member's personal pages ask for: counts of orders and fans, a ranking, the daily
 * dividend, and pictures with his name on them. Counts are worked out anew from the mall's records
 * at each request, so they follow every change there. Calling `member()` is what turns guests
 * away; the star permissions and the ranking do without it. The dividend is different in that it
 * pays into the member's purses and remembers the day in `claims`.
 */
import type { Dividend, Ranked } from '../../../src/account/personal/records';
import { type Answers, refuse } from '../../answer';
import { casesOf } from '../../data/after-sale';
import { allianceOrdersOf } from '../../data/alliance-orders';
import { moveBalance } from '../../data/ledger';
import { fansOf } from '../../data/members';
import { cents, isOfEdition, ordersOf } from '../../data/orders';
import { permissionsOf } from '../../data/permissions';
import { type Member, partOf } from '../../mall';
import { typed } from '../../pictures/drawing';
import { invitationKinds, ownPicture } from '../../pictures/own-pictures';
import { ownLink } from '../../pictures/qr-code';

/**
 * The day in the server's own time zone, as text, so that two moments of one day compare equal.
 */
const dayOf = (time: number) => new Date(time).toDateString();

/** When each member has claimed the dividend of his options last, by number. */
const claims = partOf(() => new Map<number, number>());

/** What members had brought before this mall was opened: account, and how many members today and this month. */
const recommendations: [account: string, today: number, month: number][] = [
  ['13600010004', 3, 28],
  ['13600010005', 2, 19],
  ['13857126021', 1, 11],
  ['13600010007', 0, 6],
  ['13600010006', 1, 5],
  ['13600010003', 0, 2],
];

export const answers: Answers = {
  'common/find_star_user_permission': ({ params }) => permissionsOf(Number(params.star_id)),

  /** As many as the lists behind the shortcuts hold. */
  'phone/order/find_order_number'({ mall, params, member }) {
    const orders = ordersOf(mall, member()).filter((order) => isOfEdition(order, params.pay_source_mall));
    // The counts by state below look at paid orders only; `unpaid` starts from all of them.
    const paid = orders.filter(({ order_transaction_state }) => order_transaction_state === 2);
    const inState = (state: number) => paid.filter(({ order_state }) => order_state === state);
    return [
      {
        unpaid: orders.filter((order) => order.order_transaction_state === 1 && order.order_state !== 5)
          .length,
        unsent: inState(1).length,
        sent: inState(2).length,
        unreviewed: inState(4).filter(({ order_evaluate_state }) => !order_evaluate_state).length,
        returned: casesOf(mall, member()).filter(
          ({ order, order_back_state }) =>
            [1, 2, 3].includes(order_back_state) && isOfEdition(order, params.pay_source_mall),
        ).length,
      },
    ];
  },

  'phone/alliancesOrder/selectAlliancesOrderCount'({ mall, member }) {
    const states = allianceOrdersOf(mall, member()).map(({ orderState }) => orderState);
    // Lists only states that occur: 1, 3, 1 gives state 1 with count 2 and state 3 with count 1.
    // Without orders the list is empty.
    return [...new Set(states)].map((order_state) => ({
      order_state,
      count: states.filter((state) => state === order_state).length,
    }));
  },

  'phone/user/find_fan_amount'({ mall, params, member }) {
    const own = member();
    // The account in the request has to be the member's own; it cannot be used to look at
    // another's fans.
    if (params.user_account !== own.user_account) refuse('只能查看自己的粉丝');
    const team = [1, 2, 3].map((level) => fansOf(mall.members.values(), own, level));
    // Counts those above the first star, so each pair below reads as risen fans out of all fans of
    // that level.
    const risen = (level: Member[] = []) => level.filter(({ star }) => star > 1).length;
    const [first, second, third] = team;
    const counts = {
      a: risen(first),
      b: first?.length,
      c: risen(second),
      d: second?.length,
      e: risen(third),
      f: third?.length,
    };
    if (params.is_sj_ms !== '1') return [{ ...counts, sj_description: '我的粉丝（达人/全部）' }];
    // Adds up the spending of all three levels together.
    const sumTotalAmount = cents(team.flat().reduce((sum, { user_contribute }) => sum + user_contribute, 0));
    return [
      {
        ...counts,
        sj_description: '粉丝累计消费满 3000 元即可升级',
        sumTotalAmount,
        teamAllConsumption: 3000,
      },
    ];
  },

  'phone/user/find_user_top'({ mall, params }): Ranked[] {
    const counts = recommendations.map(([account, today, month]) => {
      // An account that is not in this mall gives an empty name, which the ranking shows as `**`.
      const member = [...mall.members.values()].find(({ user_account }) => user_account === account);
      return { name: member?.user_name ?? '', productNumber: params.isDay === '1' ? today : month };
    });
    // Those with 0 drop out before places are given. For today 3, 2, 1, 0, 1, 0 leave four places;
    // equal numbers keep the order of the table and still get places of their own, here 3 and 4.
    return counts
      .filter(({ productNumber }) => productNumber)
      .toSorted((a, b) => b.productNumber - a.productNumber)
      .map(({ name, productNumber }, place) => ({
        userName: `${name.slice(0, 1)}**`,
        rank: place + 1,
        productNumber,
      }));
  },

  'phone/option/user_option_info'({ mall, member }): Dividend {
    const own = member();
    const now = Date.now();
    // Both ends are excluded. Reasons for not paying go out as data, not through `refuse`.
    if (now <= own.option_start_time || now >= own.option_end_time)
      return { errorData: '现在没有可领取的分红' };
    // Who has never claimed counts as having done so at time 0, around the start of 1970, which is
    // never today.
    if (dayOf(claims(mall).get(own.id) ?? 0) === dayOf(now))
      return { errorData: '今天的分红已领取，请明天再来' };
    // A hundredth of the stock: 250 would bring 2.5. With nothing to pay it returns before the
    // claim is noted, so the day is not used up.
    const optionBonus = cents(own.option_stock / 100);
    if (!optionBonus) return { errorData: '您还没有期权，暂无分红' };
    claims(mall).set(own.id, now);
    // The same sum is entered in each of the three purses.
    for (const purse of ['user_balance', 'cumulat_income', 'option_bonus'] as const)
      moveBalance(own, purse, optionBonus, 51);
    return { optionBonus };
  },

  'phone/tgImage/list': ({ member }) =>
    member() && invitationKinds.map((_, place) => ({ id: place + 1, twoType: place + 1 })),

  /** The link in its code names the member, so that whoever joins by it is his. */
  'phone/user/add_user_tg_image'({ mall, params, member }) {
    const { user_name, user_account } = member();
    const kind = Number(params.two_type);
    // Kinds count from 1, like the ids in the list of pictures. A missing or unreadable number
    // becomes NaN, finds nothing and is refused too.
    if (!invitationKinds[kind - 1]) refuse('海报不存在');
    const link = ownLink(mall, params.return_url);
    // `set` replaces a referee that the address may already carry.
    link.searchParams.set('user_referee', user_account);
    return {
      image: mall.files + ownPicture('invitations', { kind, member: typed(user_name), link: link.href }),
    };
  },

  'phone/third/add_water_mark'({ mall, params, member }) {
    const own = member();
    if (Number(params.user_id) !== own.id) refuse('只能生成自己的证书');
    const level = mall.levels.find(({ id }) => id === own.star)?.starName ?? '';
    // Filled up to eight digits: member 1 gets `SQ00000001`. A longer number is not cut.
    const number = `SQ${String(own.id).padStart(8, '0')}`;
    const shown = { member: typed(own.user_name), phone: own.user_phone, level, number };
    return { image: mall.files + ownPicture('certificates', shown) };
  },
};
