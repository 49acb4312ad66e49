/*
 * Takes sign-ups and memberships for a tournament, each of which counts only once it has been
 * paid. Saving stores the record as unpaid and has order keep a callback under a new order number.
 * The payment page finds that callback by the number and hands it to the cashier as deliver;
 * running it switches the record to paid. Records are stored under the phone number and shown only
 * to the visitor whose number it is.
 */
import type { SquadMember, Venue } from '../../../src/content/trainReg/sign-up';
import { checkTime, phoneFault } from '../../../src/content/trainReg/sign-up';
import { type Answers, type Question, refuse } from '../../answer';
import { way } from '../../data/payments';
import { recordsOf } from '../../fields';
import { type Mall, partOf } from '../../mall';
import { once } from '../../once';
import { cashier, notice, open } from '../checkout/gateway';

const day = 86_400_000;

interface SignUp extends Pick<Venue, 'province' | 'city'> {
  company: string;
  thirdSignRecodeMemberList: SquadMember[];
  createTime: number;
  paymentStatus: string;
  /**
   * The sum shown with the record; the payment page charges its own amount, so the two have to be
   * kept equal.
   */
  money: number;
}

const tournament = partOf(() => {
  const now = Date.now();
  // The last two arguments are days counted from the moment this data is built: -10 and 20 make a
  // venue that opened ten days ago and closes in twenty. The three below are thus one open, one
  // yet to open and one closed.
  const venue = (id: number, province: string, city: string, from: number, to: number): Venue => ({
    id,
    province,
    city,
    startTime: now + from * day,
    endTime: now + to * day,
  });
  return {
    venues: [
      venue(1, '浙江省', '杭州市', -10, 20),
      venue(2, '江苏省', '南京市', 5, 30),
      venue(3, '上海市', '上海市', -40, -5),
    ],
    /** By the leader's phone number, and the member's own. */
    signUps: new Map<string, SignUp>(),
    members: new Map<string, Record<string, unknown>>(),
    /** What is done once an order is paid. */
    unpaid: new Map<string, () => void>(),
  };
});

/** Names and numbers of a squad are told to nobody but the member whose phone number it is. */
const isOwn = ({ params, visitor }: Question) =>
  Boolean(params.cellPhone) && visitor()?.user_phone === params.cellPhone;

/**
 * Entries are not removed from unpaid here, so its size grows with each order and keeps two
 * numbers apart that are made in the same millisecond.
 */
function order(mall: Mall, deliver: () => void): { orderNumber: string } {
  const { unpaid } = tournament(mall);
  const orderNumber = `T${Date.now()}${unpaid.size}`;
  unpaid.set(orderNumber, deliver);
  return { orderNumber };
}

export const answers: Answers = {
  'thirdSignUp/getOne': () => ({ type: 1 }),
  'thirdSignAddress/list': ({ mall }) => tournament(mall).venues,

  'thirdSignRecode/save': (question) =>
    once(question, () => {
      const { mall, params } = question;
      const { signAddressId, company = '', cellPhone = '' } = params;
      const { venues, signUps } = tournament(mall);
      const venue = venues.find(({ id }) => String(id) === signAddressId) ?? refuse('参赛地点不能为空');
      // Only the first fault is reported: the venue's time is looked at once the phone number has
      // passed.
      const fault = phoneFault(cellPhone) ?? checkTime(venue, Date.now());
      if (fault) refuse(fault);
      // Only a paid sign-up blocks the number. An unpaid one is replaced by the next attempt, so
      // an abandoned payment does not shut anybody out.
      if (signUps.get(cellPhone)?.paymentStatus === '2') refuse('该手机号已报名');
      const signUp: SignUp = {
        province: venue.province,
        city: venue.city,
        company,
        thirdSignRecodeMemberList: recordsOf<SquadMember>(params.thirdSignRecodeMembers),
        createTime: Date.now(),
        paymentStatus: '1',
        money: 5,
      };
      signUps.set(cellPhone, signUp);
      // The callback changes the same object that the map holds, so getOne shows the new status
      // without a further write.
      return order(mall, () => {
        signUp.paymentStatus = '2';
      });
    }),

  'thirdSignRecode/getOne': (question) =>
    isOwn(question) ? tournament(question.mall).signUps.get(question.params.cellPhone ?? '') : undefined,

  'thirdMember/saveOrUpdate': (question) =>
    once(question, () => {
      const { mall, params } = question;
      const fault = phoneFault(params.cellPhone ?? '');
      if (fault) refuse(fault);
      const { memberName, gender, cellPhone = '', province, city, region } = params;
      // As with sign-ups, an unpaid membership, with isMember at 0, may be overwritten.
      if (tournament(mall).members.get(cellPhone)?.isMember === '1') refuse('该手机号已入会');
      const own = {
        memberName,
        gender,
        cellPhone,
        province,
        city,
        region,
        birthdate: Number(params.birthdate),
      };
      const membership = { ...own, createTime: Date.now(), isMember: '0', money: 5 };
      tournament(mall).members.set(cellPhone, membership);
      return order(mall, () => {
        membership.isMember = '1';
      });
    }),

  'thirdMember/getOne': (question) =>
    isOwn(question) ? tournament(question.mall).members.get(question.params.cellPhone ?? '') : undefined,

  /** WeChat sends the player on to this page with a code. */
  'wxpay/thirdSignUpPayment'({ mall, params }) {
    const deliver = tournament(mall).unpaid.get(params.out_trade_no ?? '');
    if (!params.code) return notice('请在微信中打开');
    if (!deliver) return notice('报名订单不存在');
    const back = () => '/dist/pubIndex.html?p=trainReg&search=1';
    // These fees belong to no order of the mall, so numbers is empty and deliver alone carries the
    // effect of the payment.
    return cashier(open(mall, { numbers: '', way: way.weChat, amount: 5, subject: '报名', back, deliver }));
  },
};
