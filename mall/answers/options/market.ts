/*
 * Answers requests about the market in options: prices, orders, holdings, records and transfers
 * between members. Requests that change something first check the member, the order or merchant
 * and the numbers, then the pay password where one is asked for, and only then call the market's
 * data functions. Orders are changed in place, so what is left of one can be read right after a
 * deal. The back-office requests play the other side of a trade, with a second member as partner.
 */
import { currentPrice } from '../../../src/options/market';
import type { MarketOrder, OptionRecord, Side } from '../../../src/options/records';
import { type Answers, type Question, refuse } from '../../answer';
import {
  deal,
  dealFault,
  type KeptOrder,
  market,
  merchantOf,
  optionsOf,
  placeOrder,
  pricesOf,
  sendOptions,
  takeBack,
} from '../../data/market';
import { checkPayPassword } from '../../data/pay-passwords';
import { numberedPage } from '../../lists';
import type { Mall, Member } from '../../mall';

/**
 * The total counts the rows before they are cut into pages, so filter them first.
 */
const listed = <Row>(rows: Row[], params: Record<string, string>) => ({
  records: numberedPage(rows, params),
  total: rows.length,
});

function shownOrder(mall: Mall, order: KeptOrder): MarketOrder {
  // An order whose member is no longer found is still shown, with an empty name and picture.
  const { user_name = '', user_head = '' } = mall.members.get(order.userId) ?? {};
  return { ...order, userName: user_name, userHead: user_head, merchant: merchantOf(mall, order.merchantId) };
}

/** Open to everybody are open orders only: the others are their owner's. */
function ordersAskedFor({ mall, params, member }: Question): KeptOrder[] {
  const own = member();
  const { userId, merchantId, type, state = '1' } = params;
  // Whoever names a userId must name his own. Another member's number gets the same answer as an
  // order that doesn't exist.
  if (userId && Number(userId) !== own.id) refuse('订单不存在');
  // Without a userId, state 1 brings the open orders of all members, while state 2, for example,
  // brings only the member's own. With a userId, only his own come in either state. Filters left
  // out of the request let everything through, except state, which is then 1.
  const found = market(mall).orders.filter(
    (order) =>
      String(order.state) === state &&
      (userId || state === '1' || order.userId === own.id) &&
      (!userId || order.userId === own.id) &&
      (merchantId === undefined || String(order.merchantId) === merchantId) &&
      (!type || String(order.type) === type),
  );
  // Of those that one can deal with, the best price stands first.
  return userId
    ? found
    : found.sort((a, b) => (a.type === 1 ? b.unitPrice - a.unitPrice : a.unitPrice - b.unitPrice));
}

/** What a member has of merchants' options. */
function holdingsOf({ mall, member }: Question) {
  const own = member();
  // Holdings that have run down to 0 are left out.
  return market(mall)
    .holdings.filter(({ userId, userOption }) => userId === own.id && userOption > 0)
    .map(({ userId: _, ...holding }) => ({
      ...holding,
      merchant: merchantOf(mall, holding.merchantId),
      merchantOptionMoneys: pricesOf(mall, holding.merchantId).slice(0, 10),
    }));
}

/**
 * 0 names the platform's own options, which have prices but need no merchant, so it passes without
 * a search.
 */
const optionAskedFor = (mall: Mall, merchantId = ''): number =>
  merchantId === '0' ? 0 : (merchantOf(mall, Number(merchantId))?.id ?? refuse('商家不存在'));

/**
 * Ids are compared as text, so a missing id finds nothing and "07" isn't taken for 7.
 */
const orderAskedFor = ({ mall, params }: Question): KeptOrder =>
  market(mall).orders.find(({ id }) => String(id) === params.id) ?? refuse('订单不存在');

export const answers: Answers = {
  /** What a thousand of the platform's options bring, and what one is worth. */
  'phone/option/find_option_info'({ mall, member }) {
    member();
    return { money: 3.52166, option_value: currentPrice(pricesOf(mall, 0)) };
  },

  'merchant/selectList': ({ mall, params }) =>
    market(mall).merchants.filter(({ merchantName }) => merchantName.includes(params.merchantName ?? '')),

  'merchant/heatDynamic'({ mall, params }) {
    // Merchants without a price are left out, and the total leaves them out as well.
    const rows = market(mall).merchants.filter(({ id }) => pricesOf(mall, id).length);
    // Missing amounts count as 0. With 1000 options in all and 400 left, 600 / 50 gives the text
    // "12.00".
    const records = rows.map(({ id, merchantName, allOption = 0, residOption = 0 }) => ({
      id,
      merchantName,
      productActualMoney: ((allOption - residOption) / 50).toFixed(2),
      merchantOptionMoneys: pricesOf(mall, id),
    }));
    return listed(records, params);
  },

  'merchantOptionMoney/page': ({ mall, params }) =>
    listed(pricesOf(mall, optionAskedFor(mall, params.merchantId)), params),

  'userOptionOrder/page'(question) {
    const orders = ordersAskedFor(question).map((order) => shownOrder(question.mall, order));
    return listed(orders, question.params);
  },

  'phone/userMerchantOption/page'(question) {
    const { merchantId } = question.params;
    // The test is for undefined because "0" is a merchantId that can be asked for.
    const rows = holdingsOf(question).filter(
      (one) => merchantId === undefined || String(one.merchantId) === merchantId,
    );
    return listed(rows, question.params);
  },

  'phone/userOptionOrder/save'({ mall, params, member }) {
    const own = member();
    const [unitPrice, totalOptionNumber] = [Number(params.unitPrice), Number(params.totalOptionNumber)];
    if (!['1', '2'].includes(params.type ?? '')) refuse('订单类型不正确');
    // The text itself is tested, since Number would also accept "1e3" or "1.234". "3" and "12.50"
    // pass; "0.00" has the right form but is stopped by the second test.
    if (!/^\d+(\.\d\d?)?$/.test(params.unitPrice ?? '') || !unitPrice) refuse('单价不正确');
    if (!Number.isSafeInteger(totalOptionNumber) || totalOptionNumber < 1) refuse('期权数量须为正整数');
    const merchantId = optionAskedFor(mall, params.merchantId);
    placeOrder(mall, own, { merchantId, type: Number(params.type) as Side, unitPrice, totalOptionNumber });
  },

  'phone/userOptionOrder/businessOption'(question) {
    const { mall, params, member } = question;
    const own = member();
    const order = orderAskedFor(question);
    const number = Number(params.option);
    // dealFault gives the reason against the deal, if there is one. It is asked before the
    // password, so a hopeless deal ends with its real reason.
    const fault = dealFault(own, order, number);
    if (fault) refuse(fault);
    checkPayPassword(mall, own, params.payPassword);
    deal(mall, own, order, number);
  },

  'phone/userOptionOrder/cancelOptionList'(question) {
    const own = question.member();
    const order = orderAskedFor(question);
    if (order.userId !== own.id) refuse('订单不存在');
    // Only an open order, in state 1, has something to take back.
    if (order.state !== 1) refuse('该订单已完成或已撤回');
    takeBack(question.mall, own, order);
  },

  'phone/merchantOptionRecode/page'({ mall, params, member }) {
    const own = member();
    const { merchantId, optionTypes } = params;
    // "1,3" becomes [1, 3]. Without optionTypes the list is undefined, and records of all types
    // are shown.
    const types = optionTypes?.split(',').map(Number);
    const rows = market(mall)
      .records.filter(({ userId }) => userId === own.id)
      .filter((record) => !types || types.includes(record.optionType))
      .filter((record) => merchantId === undefined || String(record.merchantId) === merchantId)
      .map(
        ({ userId: _, ...record }): OptionRecord => ({
          ...record,
          merchant: merchantOf(mall, record.merchantId),
        }),
      );
    return listed(rows, params);
  },

  'phone/userMerchantOption/interconv'({ mall, params, member }) {
    const own = member();
    const number = Number(params.option);
    const merchantId = optionAskedFor(mall, params.merchantId);
    // The receiver may be named by account or by phone number. Testing userAccount first keeps a
    // request without one from matching anybody.
    const to = [...mall.members.values()].find(
      ({ user_account, user_phone }) =>
        params.userAccount && [user_account, user_phone].includes(params.userAccount),
    );
    // The platform's options, merchantId 0, can't be sent on, though optionAskedFor lets them
    // through. When both are wrong, the account is the one named.
    if (!to || !merchantId) return refuse(to ? '商家不存在' : '转入账户不存在');
    // Compares the objects themselves, so member() has to give the very object that mall.members
    // holds.
    if (to === own) refuse('不能转给自己');
    if (!Number.isSafeInteger(number) || number < 1) refuse('期权值须为正整数');
    checkPayPassword(mall, own, params.userPaypassword);
    sendOptions(mall, own, to, merchantId, number);
  },

  /** Somebody deals with the newest open order of the member: with all of it, or with a part. */
  'back-office/take-market-order'({ mall, params, member }) {
    const own = member();
    // The first match is taken, so this relies on the market listing new orders first.
    const order = market(mall).orders.find(({ userId, state }) => userId === own.id && state === 1);
    if (!order) return refuse('没有未完成的挂卖订单');
    const left = order.remainOptionNumber;
    // Rounded up, so a part is never 0: of 10 left it takes 4, and of 1 it takes 1.
    const number = params.step === 'part' ? Math.ceil(left / 3) : left;
    deal(mall, otherThan(mall, own), order, number);
    // Read after deal has changed the order, so this is what is still left. The number dealt was
    // fixed before.
    return `已成交 ${number} 股，剩余 ${order.remainOptionNumber} 股`;
  },

  'back-office/send-options'({ mall, member }) {
    const own = member();
    const merchantId = 2;
    sendOptions(mall, otherThan(mall, own), own, merchantId, 5);
    return `收到 5 股，现有 ${optionsOf(mall, own, merchantId)} 股`;
  },
};

/** A member who can afford to deal. */
const otherThan = (mall: Mall, own: Member): Member =>
  [4, 5].flatMap((id) => mall.members.get(id) ?? []).find((member) => member !== own) ?? own;
