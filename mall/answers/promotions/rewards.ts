/*
 * Hands out what members get for coming back: red packets, rewards for sharing a page and for
 * signing in daily, with the adverts and settings that go with them. Packets and shares live in
 * `services(mall)`, while sign-ins are kept on the member himself. Each grant first refuses a
 * repetition, then marks the packet, page or day as used, and last moves the money through
 * `moveBalance`. A new grant should keep that order, or the same reward could be had twice.
 */
import { createHash, randomBytes } from 'node:crypto';
import { daysAfter } from '../../../src/shell/values/dates';
import { signInReward } from '../../../src/ui/daily-sign-in';
import { type Answers, type Question, refuse } from '../../answer';
import { moveBalance } from '../../data/ledger';
import { type Mall, type Member, partOf } from '../../mall';

/** A red packet that waits for its member. */
interface Packet {
  id: number;
  /** Its ledger code; 92 for the one that a new member gets. */
  type: number;
  /**
   * The amount that is added to the member's balance on receipt.
   */
  number: number;
  /** 1 received, 2 not yet. */
  state: 1 | 2;
}

const registerPacket = 92;
/**
 * Both the text of the share advert and the amount credited come from this number, so they cannot
 * drift apart.
 */
const shareReward = 2;

/**
 * The packets below take their ids from `lastPacket`, which is declared further down, so this
 * function must not run while the module is still loading.
 */
export const services = partOf((mall: Mall) => ({
  opened: Date.now(),
  /** By member. */
  packets: new Map<number, Packet[]>([
    [2, [packet(registerPacket, 5)]],
    [3, [packet(5, 12.6), packet(56, 3.5), packet(171, 0.88)]],
  ]),
  /** 1: members open their commission packets themselves. */
  isClickCollect: 1,
  /** The pages for which a member has had a reward, by member. */
  shares: new Map<number, Map<string, object>>(),
  adverts: [
    {
      image: advert(mall, 'honey-pot', ['山里的第一口', '当季土蜂蜜'], '会员价再享 9 折', '去尝尝'),
      url: 'goodDetails?id=10205',
    },
  ],
  share: {
    is_sign: 1,
    signbg_front: advert(mall, 'wrapped-gift', ['谢谢你的分享'], `送你 ${shareReward} 元购物红包`, '领取'),
    signbg_back: advert(mall, 'party-popper', ['红包到账'], '购物时可抵扣', '去看看'),
    sign_style: '',
    ismidurl: 1,
    midurl: 'order?key=4',
    mid_start_time: 0,
    mid_end_time: 0,
  },
  signIn: {
    is_sign: 1,
    signbg_front: advert(mall, 'calendar', ['每日签到'], '连续签到，红包更多', '签到'),
    signbg_back: advert(mall, 'party-popper', ['签到成功'], '明天再来', '好的'),
    sign_style: '',
    ismidurl: 0,
    midurl: '',
    midpic: '',
    mid_start_time: 0,
    mid_end_time: 0,
  },
}));

/**
 * One counter serves every mall in the process, so a packet's id is never given twice.
 */
let lastPacket = 0;

export function packet(type: number, number: number): Packet {
  lastPacket += 1;
  return { id: lastPacket, type, number, state: 2 };
}

/**
 * Every part is escaped by itself, so a slash or a comma in a text cannot split the path. The
 * headline may have one or more lines; the last two segments are the line and the button.
 */
function advert({ files }: Mall, icon: string, headline: string[], line: string, button: string): string {
  return `${files}/adverts/${[icon, ...headline, line, button].map(encodeURIComponent).join('/')}.svg`;
}

/** Who joined while the mall was running finds a red packet as well. */
function packetsOf(mall: Mall, member: Member): Packet[] {
  // The list is stored even when it is empty or newly made. Without that, a new member would get a
  // fresh packet at each request, and a packet marked as received would be forgotten.
  const { packets, opened } = services(mall);
  const own = packets.get(member.id) ?? (member.create_time > opened ? [packet(registerPacket, 5)] : []);
  packets.set(member.id, own);
  return own;
}

/**
 * Leaves out the packet for new members, which is received only by its id through `updateById`. It
 * has to stand above `answers`, which uses it as a value while the module loads.
 */
const waiting = ({ mall, member }: Question) =>
  packetsOf(mall, member()).filter(({ type, state }) => type !== registerPacket && state === 2);

/** The package of pages signs itself with the app's key; this signature is for the WeChat browser. */
function signPage(address: string, appId: string) {
  // Whole seconds, not milliseconds.
  const timestamp = String(Math.floor(Date.now() / 1000));
  const nonceStr = randomBytes(8).toString('hex');
  // The hash depends on the order and spelling of these fields, and the page gets the same nonce
  // and timestamp back to repeat them.
  const text = `noncestr=${nonceStr}&timestamp=${timestamp}&url=${address}`;
  return { appId, timestamp, nonceStr, signature: createHash('sha1').update(text).digest('hex') };
}

/**
 * Broken escapes and text that is no absolute URL both throw and end in the same refusal, as does
 * a missing address, since an empty text is no URL.
 */
function addressOf(escaped = ''): URL {
  try {
    return new URL(decodeURIComponent(escaped));
  } catch {
    return refuse('页面地址不正确');
  }
}

export const answers: Answers = {
  'wxpay/share'({ mall, params }) {
    const { href } = addressOf(params.shareUrl);
    return signPage(href, mall.paymentWays.find(({ dict_code }) => dict_code === 2)?.app_id ?? '');
  },

  'common/find_sign': ({ mall, params }) =>
    params.type === '2' ? services(mall).share : services(mall).signIn,

  'phone/shareRecord/findUserShare': ({ mall, params, member }) =>
    services(mall)
      .shares.get(member().id)
      ?.get(params.shareUrl ?? ''),

  'phone/shareRecord/addShareIntegral'({ mall, params, member }) {
    const own = member();
    const { shareUrl, platformType, shareType } = params;
    if (!shareUrl || !['1', '2', '3'].includes(shareType ?? '')) refuse('分享信息不完整');
    // A page counts once per member by its exact address: the same page with another query is a
    // new one.
    const { shares } = services(mall);
    const had = shares.get(own.id) ?? new Map<string, object>();
    if (had.has(shareUrl)) refuse('您已经领取过该页面的分享奖励');
    shares.set(own.id, had.set(shareUrl, { shareUrl, platformType, shareType, create_time: Date.now() }));
    moveBalance(own, 'user_integral', shareReward, 61);
  },

  'common/find_lbt_lm': ({ mall, params }) => (params.type === '5' ? services(mall).adverts : []),

  /** Signs the member in for today, and grants what the day of his streak brings. */
  'phone/user/sign'({ member }) {
    const own = member();
    const day = (time: number) => new Date(time).toDateString();
    const now = Date.now();
    // Who has never signed in counts as last seen in 1970, which is neither today nor yesterday,
    // so his streak starts at 1.
    const last = own.signs.at(-1)?.time ?? 0;
    if (day(last) === day(now)) refuse('今天您已经签到过，请明天再来!');
    // Calendar days count, not 24 hours. After a streak of 3 that ended yesterday this gives 4;
    // after a gap of a day or more it gives 1.
    own.consecut_check_days = day(daysAfter(last, 1)) === day(now) ? own.consecut_check_days + 1 : 1;
    const integral = signInReward(own.consecut_check_days);
    own.signs.push({ time: now, integral });
    moveBalance(own, 'user_integral', integral, 91);
    return integral;
  },

  'phone/rebate/getOne': ({ mall, params, member }) =>
    packetsOf(mall, member()).find(
      ({ type, state }) => type === Number(params.type) && state === Number(params.state),
    ),

  'phone/rebate/updateById'({ mall, params, member }) {
    const own = member();
    // The search covers only the member's own packets, so the id of somebody else's is answered
    // like an unknown one.
    const found = packetsOf(mall, own).find(({ id }) => id === Number(params.id));
    if (!found || found.state === 1) return refuse('红包不存在或已领取');
    if (params.state !== '1') refuse('状态不正确');
    found.state = 1;
    // A packet opened singly goes to `user_integral`, whereas `rebate_receive` pays into
    // `user_balance`. The packet's type becomes the code of the movement.
    moveBalance(own, 'user_integral', found.number, found.type);
  },

  'phone/rebate/find_rebate_receive': waiting,

  'phone/rebate/find_click_collect': ({ mall, member }) => {
    member();
    return { isClickCollect: services(mall).isClickCollect };
  },

  'phone/rebate/rebate_receive'(question) {
    // The list is new but holds the stored packets themselves, so setting their state here lasts.
    const packets = waiting(question);
    if (!packets.length) refuse('没有待领取的红包');
    for (const one of packets) {
      one.state = 1;
      moveBalance(question.member(), 'user_balance', one.number, one.type);
    }
  },
};
