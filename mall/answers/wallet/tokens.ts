/*
 * Runs the token wallet: the account, transfers, releases of held points, pledges for a term and
 * their redemption, and the events as the token chain would report them. Amounts occur in two
 * measures, whole tokens and the smaller units of which `unitsOfToken` make one token; available
 * tokens and records are in units, pledges and redemptions in tokens. Requests that spend
 * something check the amount first, then the payment password, and only then change the account.
 * The `back-office` routes play the chain's answer and the passing of a day.
 */
import {
  accelerationsOf,
  amountFault,
  calcNumber,
  costOfSending,
  offersOf,
  sendingFault,
  unitsOfToken,
} from '../../../src/wallet/purse/rules';
import { type Answers, type Question, refuse } from '../../answer';
import { moveBalance } from '../../data/ledger';
import { checkPayPassword } from '../../data/pay-passwords';
import {
  accelerate,
  accountAt,
  endedPledges,
  frozenIn,
  moveTokens,
  openTokenAccount,
  type Pledge,
  passDay,
  pledge,
  pledgesOf,
  redeem,
  startRelease,
  type TokenAccount,
  terms,
  tokenAccountOf,
  tokenSettings,
} from '../../data/tokens';
import { numberedPage } from '../../lists';

/** Who has never opened his token wallet has no account. */
const accountOf = ({ mall, member }: Question): TokenAccount =>
  tokenAccountOf(mall, member()) ?? refuse('您还没有通证账户');

/**
 * The account as the wallet pages get it, with the frozen amounts beside the available one.
 * Available tokens stay in units here.
 */
const sent = (account: TokenAccount) => ({
  monoAccount: account.monoAccount,
  availableTokenNumber: account.available,
  ...frozenIn(account),
});

/**
 * The total counts the rows before they are cut into pages, so callers must filter first.
 */
const listed = <Row>(rows: Row[], params: Record<string, string>) => ({
  records: numberedPage(rows, params),
  total: rows.length,
});

/**
 * Without a term every row passes. With one, a row that has no term drops out.
 */
const ofTerm = <Row extends { pledgeConfigId?: number }>(
  rows: Row[],
  { pledgeConfigId }: Record<string, string>,
) => rows.filter((row) => !pledgeConfigId || String(row.pledgeConfigId) === pledgeConfigId);

/**
 * `send` is used here as a value before its place in the file, which works only because it is a
 * function declaration. The helpers further down that are constants are read when a request comes.
 */
export const answers: Answers = {
  'phone/monoUser/getOne'({ mall, member }) {
    const account = tokenAccountOf(mall, member());
    // A member without a wallet is an ordinary case here and gets null, where `accountOf` would
    // refuse.
    return account ? sent(account) : null;
  },

  'phone/monoUser/getOneOne'({ mall, member }) {
    const own = member();
    const account = tokenAccountOf(mall, own);
    if (!account) return null;
    const { monoAccount, available: free } = account;
    // Pledges are counted in tokens, so they are converted to stand beside `free`, which is in
    // units.
    const reserved = frozenIn(account).pledgeNumber * unitsOfToken;
    return { userId: own.id, monoAccount, getBalanceMap: { free, reserved } };
  },

  'phone/monoUser/applyAccount': ({ mall, member }) => sent(openTokenAccount(mall, member())),
  'phone/monoConfig/list': ({ mall }) => [tokenSettings(mall)],

  'phone/monoRecode/page'(question) {
    const { params } = question;
    // An empty `types` gives way to `type`. Splitting an empty text yields one empty entry, which
    // has to be dropped, or no record would match when no type is asked for.
    const types = (params.types || params.type || '').split(',').filter(Boolean);
    const rows = accountOf(question).records.filter(
      ({ type }) => !types.length || types.includes(String(type)),
    );
    return listed(rows, params);
  },

  'phone/monoUser/applyTransfer': send,
  'phone/monoUser/applyTransferOne': send,

  'phone/monoPointsRelease/page'(question) {
    const { params } = question;
    // Type 2 asks for the releases that are used up; anything else, or nothing, for those with
    // points left.
    const isRunning = params.type !== '2';
    const rows = (tokenAccountOf(question.mall, question.member())?.releases ?? []).filter(
      ({ surplusOptionPoints }) => surplusOptionPoints > 0 === isRunning,
    );
    return listed(rows, params);
  },

  'phone/monoPointsRelease/save'({ mall, params, member }) {
    const own = member();
    // Unlike the other requests that spend, this one opens the wallet if there is none yet.
    const account = openTokenAccount(mall, own);
    const running = account.releases.filter(({ surplusOptionPoints }) => surplusOptionPoints > 0);
    const offers = offersOf(own.points_held, tokenSettings(mall), running, Date.now());
    const points = Number(params.allOptionPoints);
    // The offers are worked out anew from the points held now, so an amount from a page that has
    // gone stale is refused, as is one that is no number.
    if (!offers.some(({ value }) => value === points)) refuse('释放额度不正确');
    checkPayPassword(mall, own, params.userPaypassword);
    moveBalance(own, 'points_held', -points, 21);
    startRelease(account, points);
  },

  'phone/monoPointsRelease/accelerateRelease'(question) {
    const { mall, params, member } = question;
    const own = member();
    const release = accountOf(question).releases.find(({ id }) => String(id) === params.id);
    // A release with no points left is treated like an unknown one.
    if (!release?.surplusOptionPoints) return refuse('释放记录不存在');
    // A member whose level is not found gets a ceiling of 0.
    const ceiling = mall.levels.find(({ id }) => id === own.star)?.accelerateReleaseNumber ?? 0;
    // The page names only the cost. How much faster the release becomes is taken from the matching
    // choice, never from the request.
    const chosen = accelerationsOf(release, ceiling, own.user_integral).find(
      ({ cost, isPossible }) => isPossible && cost === Number(params.integral),
    );
    if (!chosen) return refuse('您的红包不足或已达到最大加速值');
    checkPayPassword(mall, own, params.userPaypassword);
    moveBalance(own, 'user_integral', -chosen.cost, 161);
    accelerate(release, chosen.by);
  },

  /** What a release has brought, day by day. */
  'monoApplyTransfer/page'(question) {
    const { params } = question;
    const { records, monoAccount } = accountOf(question);
    if (params.target !== monoAccount) refuse('账户信息不符');
    // The first test matters: without it, a request lacking an order number would match all
    // records that lack one as well.
    const rows = records
      .filter(({ orderNumber }) => orderNumber && orderNumber === params.orderNumber)
      .map(({ id, createTime, token: amount }) => ({ id, createTime, amount }));
    return listed(rows, params);
  },

  /** Each term with what all members have set aside in it. */
  'phone/monoPledgeConfig/list'({ mall, params, member }) {
    const own = tokenAccountOf(mall, member())?.pledges ?? [];
    // The sum starts from the term's own figure and adds what this member has in it: 1000 with
    // pledges of 200 and 300 gives 1500. `dailyDividend` is taken out and not sent.
    return terms
      .filter(({ id }) => !params.id || String(id) === params.id)
      .map(({ dailyDividend: _, ...term }) => ({
        ...term,
        pledgeNumber: own
          .filter(({ pledgeConfigId }) => pledgeConfigId === term.id)
          .reduce((sum, { surplusPledgeNumber }) => sum + surplusPledgeNumber, term.pledgeNumber),
      }));
  },

  /** With `endTime` only those that have ended by then. */
  'phone/monoPledgeList/page'(question) {
    const { params } = question;
    const rows = ofTerm(accountOf(question).pledges, params);
    // A pledge that ends exactly at `endTime` is included.
    return listed(
      rows.filter(({ endTime }) => !params.endTime || endTime <= Number(params.endTime)),
      params,
    );
  },

  'phone/monoRedeemList/page': (question) =>
    listed(ofTerm(accountOf(question).redemptions, question.params), question.params),

  'phone/monoPledgeBonusRecode/page'(question) {
    const { params } = question;
    const rows = ofTerm(
      accountOf(question).records.filter(({ type }) => type === 5),
      params,
    ).map(({ id, createTime, token }) => ({ id, createTime, amount: token / unitsOfToken }));
    // These amounts have been turned into tokens, while `monoApplyTransfer/page` sends its amounts
    // in units.
    return listed(rows, params);
  },

  'phone/monoPledgeList/applyPledge'(question) {
    const { mall, params, member } = question;
    const account = accountOf(question);
    const { id, miniPledgeNumber: least } = termOf(params);
    // The least comes from the chosen term, the most from what is available, converted from units
    // to tokens.
    const fault = amountFault(params.pledgeNumber ?? '', '质押', {
      least,
      most: calcNumber(account.available),
    });
    if (fault) refuse(fault);
    checkPayPassword(mall, member(), params.userPaypassword);
    pledge(account, id, Number(params.pledgeNumber));
  },

  'phone/monoRedeemList/applyRedeem'(question) {
    const { mall, params, member } = question;
    const account = accountOf(question);
    const { id, miniRedeemNumber: least } = termOf(params);
    const number = Number(params.redeemNumber);
    // Only pledges of this term that have ended can be redeemed here; `applyStakeWithdrawn` has no
    // such limit.
    const most = sumOf(endedPledges(account, id));
    const fault = amountFault(params.redeemNumber ?? '', '赎回', { least, most });
    // The comparison with `most` stands beside the fault of the shared rule and supplies its own
    // message when that rule reports nothing.
    if (fault || number > most) refuse(fault ?? '赎回数量不能大于可赎回数量');
    checkPayPassword(mall, member(), params.userPaypassword);
    redeem(account, id, number);
  },

  'monoUser/getTransferEvents'(question) {
    const { direction = '' } = question.params;
    // Records of type 5, the dividends, are no transfers and stay out. Type 2 is outgoing and gets
    // direction 1; the other types get 0.
    const events = ownAt(question)
      .records.filter(({ type }) => type <= 4)
      .map(({ type, createTime, token }) => ({
        createdAt: createTime,
        direction: type === 2 ? 1 : 0,
        amount: token,
      }))
      .filter((event) => !direction || String(event.direction) === direction);
    return eventPage(events, question.params);
  },

  /** 0 pledged, 1 redeemed, 2 back among the available tokens, 4 a dividend. */
  'staking/getStakingEvents'(question) {
    const { records, pledges, redemptions } = ownAt(question);
    const category = Number(question.params.category || 0);
    const eventOf = (createdAt: number, units: number) => ({ createdAt, category, data: { amount: units } });
    // Category 1 shows every redemption, the others only those that have reached the account. The
    // lists for 1 and 2 below therefore look alike, but each is right only when its own category
    // was asked for.
    const redeemed = redemptions.filter(({ isToAccount }) => category === 1 || isToAccount);
    const events = {
      0: pledges.map((one) => eventOf(one.createTime, one.pledgeNumber * unitsOfToken)),
      1: redeemed.map((one) => eventOf(one.createTime, one.redeemNumber * unitsOfToken)),
      2: redeemed.map((one) => eventOf(one.createTime, one.redeemNumber * unitsOfToken)),
      4: records.filter(({ type }) => type === 5).map((one) => eventOf(one.createTime, one.token)),
    }[category];
    // A category without a list, such as 3, gives an empty page and no refusal.
    return eventPage(events ?? [], question.params);
  },

  'staking/getLedger'(question) {
    const { pledgeNumber, redeemNumber } = frozenIn(ownAt(question));
    // What is being redeemed still counts as pledged, so it is subtracted: 1000 pledged and 200 in
    // redemption leave 800 active and 200 withdrawing, each sent in units.
    const active = (pledgeNumber - redeemNumber) * unitsOfToken;
    return { active, withdrawing: redeemNumber * unitsOfToken };
  },

  /** The chain knows no terms: it gives back whatever is pledged. */
  'monoPledgeRecord/applyStakeWithdrawn'(question) {
    const { mall, params, member } = question;
    const account = ownAt(question);
    const { pledgeNumber, redeemNumber } = frozenIn(account);
    const most = pledgeNumber - redeemNumber;
    const fault = amountFault(params.amount ?? '', '赎回', { least: 100, most });
    let missing = Number(params.amount);
    if (fault || missing > most) refuse(fault ?? '赎回数量不能大于可赎回数量');
    checkPayPassword(mall, member(), params.userPaypassword);
    // The amount is taken term by term in the order of `terms`. If 300 are asked for and the first
    // two terms hold 100 and 250, they give 100 and 200, and later terms are skipped because their
    // part is 0.
    for (const { id } of terms) {
      const pledged = pledgesOf(account, id);
      const part = Math.min(sumOf(pledged), missing);
      if (part) redeem(account, id, part, pledged);
      missing -= part;
    }
  },

  /** The block explorer of the token chain, which knows what everybody has staked. */
  graphql() {
    const totalStaking = terms.reduce((sum, { pledgeNumber }) => sum + pledgeNumber, 0) * unitsOfToken;
    return Response.json({ data: { stakeProcess: { one: { totalStaking, totalParticipants: 386 } } } });
  },

  /** The chain answers to the transfer of the member that has waited longest. */
  'back-office/answer-transfer'(question) {
    const account = accountOf(question);
    // A transfer waits as long as its result is empty.
    const transfer = account.records.findLast(({ type, result }) => type === 2 && !result);
    if (!transfer) return refuse('没有待确认的转出');
    const { token, target = '' } = transfer;
    const isDone = question.params.step === 'confirm';
    // `send` searches this text for 502 to leave failed transfers out of the day's total, so the
    // code must stay in it.
    transfer.result = JSON.stringify({ code: isDone ? 200 : 502 });
    const payee = accountAt(question.mall, target);
    // A failure returns the whole amount, fee included. On success the payee, if his address
    // belongs to this mall, gets the amount less the fee; for an address elsewhere nothing more is
    // booked.
    if (!isDone) account.available += token;
    else if (payee) moveTokens(payee, token - feeOf(question, token), { type: 1 });
    return `转出 ${calcNumber(token)} Token ${isDone ? '已确认' : '失败，已退回'}`;
  },

  /** For the tokens of the member it is tomorrow. */
  'back-office/pass-day'(question) {
    passDay(accountOf(question));
    return '通证的释放、质押和赎回已过一天';
  },
};

/**
 * Adds what is left of the pledges, in tokens; 0 for an empty list.
 */
const sumOf = (pledges: Pledge[]) => pledges.reduce((sum, one) => sum + one.surplusPledgeNumber, 0);

/** The chain is asked by address. The mall passes on what a member asks of his own. */
function ownAt(question: Question): TokenAccount {
  // The address in the request has to be that of the member who is signed in, so nobody reads
  // another's events by naming his address.
  const account = accountOf(question);
  return question.params.account === account.monoAccount ? account : refuse('账户信息不符');
}

/**
 * Chain pages name their paging `pageNo` and `pageSize`, which are translated here for
 * `numberedPage`.
 */
const eventPage = <Event>(events: Event[], { pageNo = '1', pageSize = '10' }: Record<string, string>) => ({
  events: numberedPage(events, { page: pageNo, perpage: pageSize }),
  totalRecords: events.length,
});

/**
 * Ids are compared as text, so a missing id matches no term and is refused.
 */
const termOf = ({ pledgeConfigId }: Record<string, string>) =>
  terms.find(({ id }) => String(id) === pledgeConfigId) ?? refuse('质押期限不存在');

/**
 * The rule for the cost reckons in tokens, so units are converted on the way in and the fee on the
 * way out.
 */
const feeOf = ({ mall }: Question, token: number) =>
  costOfSending(calcNumber(token), tokenSettings(mall)).fee * unitsOfToken;

/** The fee is a part of what is sent. Until the chain has confirmed it, it is neither here nor there. */
function send(question: Question): void {
  const { mall, params, member } = question;
  const account = accountOf(question);
  const { target = '', amount = '' } = params;
  if (!/^[0-9a-z]{20,64}$/i.test(target)) refuse('转出地址不正确');
  // A transfer to oneself would otherwise lose the fee on its way back.
  if (target === account.monoAccount) refuse('不能转给自己!');
  const settings = tokenSettings(mall);
  const fault = sendingFault(amount, settings, calcNumber(account.available));
  if (fault) refuse(fault);
  const midnight = new Date().setHours(0, 0, 0, 0);
  // Transfers that still wait count towards the day's limit, as do confirmed ones; a failed one
  // frees its share again. The day begins at midnight on this server's clock.
  const today = account.records
    .filter((one) => one.type === 2 && one.createTime >= midnight && !one.result.includes('502'))
    .reduce((sum, { token }) => sum + token, 0);
  // Reaching the limit is allowed. With a maximum of 1000 and 700 sent today, 300 passes and 301
  // is refused.
  if (calcNumber(today) + Number(amount) > settings.maximumDaily) refuse('超过每日最高转出量');
  checkPayPassword(mall, member(), params.userPaypassword);
  // The tokens leave the available amount now, in units and with a minus sign. `answer-transfer`
  // later credits the payee or puts them back.
  moveTokens(account, -Number(amount) * unitsOfToken, { type: 2, target });
}
