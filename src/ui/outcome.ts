import type { Signal } from '@preact/signals';
import {
  type Fields,
  get_datetime,
  isOldSession,
  isRefused,
  isUnanswered,
  phoneUser,
  Refusal,
  randomString,
  sendWhole,
  stored,
} from 'shell';
import { inform, type Lead } from './over/dialog';

/** How somebody learns what became of something whose answer got lost. */
interface Doubt<Found> {
  /**
   * Asks the mall what holds now, and gives what was made of it: the answer that got lost, or just `true`. Nothing
   * means that it was not done.
   */
  find?: () => Promise<Found>;
  /** Where the member sees for himself when the mall doesn't tell. Without it he may simply try again. */
  look?: Look;
}

type Something<Found> = Exclude<Found, false | null | undefined>;

export interface Look {
  /** That it may have been done, and what he should do before he tries again. */
  text: string;
  lead: Lead;
}

/**
 * Waits until the mall has done something, also when its answer gets lost, or when it refuses because it has been done
 * before: the page then goes on as after any other success. All else ends the operation, and the member reads why.
 *
 *     const cancel = oneAtATime(async ({ order_number }: Order) => {
 *       await outcome(send('phone/order/cancel', { order_number }), { find: () => isClosed(order_number) });
 *       toast('取消订单成功', 1000);
 *     });
 *
 * What moves money or goods is sent by `sendOnce`.
 */
export async function outcome<Answer, Found = never>(
  sending: Promise<Answer>,
  { find, look }: Doubt<Found>,
): Promise<Answer | Something<Found>> {
  try {
    return await sending;
  } catch (reason) {
    if (isOldSession(reason)) throw reason;
    const found = await (find?.() ?? Promise.reject()).catch((later) => {
      if (!isUnanswered(reason)) throw reason;
      if (isRefused(later)) throw later;
      throw look ? new Unsettled(look) : reason;
    });
    if (found) return found as Something<Found>;
    throw reason;
  }
}

/** It may have been done or not, and nobody can tell. */
class Unsettled extends Refusal {
  constructor({ text, lead }: Look) {
    super('', text);
    this.explain = () => inform(text, lead);
  }
}

/** After this time somebody who wants the same once more means another one, in ms. */
const patience = 60 * 60_000;

/**
 * What a member wants and what has no known end yet. By its mark the mall knows that it is still the same. It outlasts
 * the page and the session: who leaves before the answer is there, or signs in again, would else get it twice.
 */
export interface OpenWish {
  mark: string;
  /** When it was first sent, and when last, in ms. */
  since: number;
  last?: number;
  /**
   * The mall has refused it. That may be no word on it: when the connection breaks, a browser sends the form again, and
   * the mall turns that one away as too quick after it has done the first.
   */
  isRefused?: true;
  /** Not only what the page asks for now was sent under this mark: nobody knows which of them the mall has done. */
  isMixed?: boolean;
}

const isRecent = ({ since, last = since }: OpenWish) => Date.now() - last < patience;

function openWish(name: string): OpenWish | undefined {
  const open = stored.record('openWishes')?.[digestOf(name)];
  return open && isRecent(open) ? open : undefined;
}

function noteWish(name: string, wish?: OpenWish): void {
  const { [digestOf(name)]: _, ...others } = stored.record('openWishes') ?? {};
  const recent = Object.entries(others).filter(([, other]) => isRecent(other));
  stored.set('openWishes', { ...Object.fromEntries(recent), ...(wish && { [digestOf(name)]: wish }) });
}

/** A name for what outlasts the session: it may be about a bank account, which isn't written down. */
export function digestOf(text: string): string {
  let [a, b] = [5381, 52711];
  for (const letter of text) {
    const code = letter.codePointAt(0) ?? 0;
    a = Math.imul(a, 33) ^ code;
    b = Math.imul(b, 31) ^ code;
  }
  return `${a >>> 0}${b >>> 0}`;
}

/**
 * The same for a form that moves something of value. It carries a mark by which the mall does it once, however often it
 * arrives: a browser may repeat it by itself, and a member who got no answer tries again.
 *
 *     const withdraw = oneAtATime(async () => {
 *       const form = { money: money.value, user_paypassword };
 *       const takes = fromBalance('user_balance', money.value, money);
 *       await sendOnce('phone/withdraw/add_withdraw', form, { wish: true, look: lookAtRecords, takes });
 *       toast('提现申请成功', 1000);
 *     });
 */
export async function sendOnce<Answer, Found = never>(
  path: string,
  fields: Fields,
  doubt: OnceDoubt<Found> = {},
): Promise<Answer | Something<Found>> {
  const { wish, mark, canRepeat, takes, look } = doubt;
  const name = `${phoneUser.value?.user_id} ${path} ${wish === true ? wishIn(fields) : wish}`;
  const earlier = wish ? openWish(name) : undefined;
  // Who changes his form after a refusal wants something else, of which the mall's answer to the first says nothing.
  const own = wish && mark ? `${mark} ${digestOf(wishIn(fields))}` : mark;
  const idempotency_key = earlier?.mark ?? own ?? randomString();
  const isMixed = Boolean(earlier && (earlier.isMixed || earlier.mark !== own));
  /** Keeps what is known of the wish; nothing once it has its end. */
  const note = (open?: Omit<OpenWish, 'mark' | 'isMixed'>) => {
    // In another window the member may want one more by now.
    const isLatest = (openWish(name)?.mark ?? idempotency_key) === idempotency_key;
    if (wish && isLatest) noteWish(name, open && { mark: idempotency_key, isMixed, ...open });
  };
  let isRepeated = false;
  // By its number the mall tells what the browser has sent again by itself from what the member has.
  const form = { ...fields, idempotency_key, attempt: randomString() };
  const sendForm = async () => {
    const reply = await sendWhole<Answer>(path, form);
    isRepeated = Boolean(reply.isRepeated);
    return reply.data;
  };
  /** The mall may have done it already, or be about to. */
  let isInDoubt = Boolean(earlier && !earlier.isRefused);
  const sendAgain = (reason: unknown) => {
    isInDoubt ||= isUnanswered(reason);
    if (canRepeat && isUnanswered(reason)) return sendForm();
    throw reason;
  };
  const last = Date.now();
  const since = earlier?.since ?? last;
  // What was refused was rarely done: if the mall has done one in the end, it is rather this one.
  note({ since: earlier?.isRefused ? last : since, last });
  try {
    const answer = await outcome(sendForm().catch(sendAgain), doubt);
    // One that was refused has done nothing, unless this is its answer.
    const isEarlier = earlier && (isRepeated || !earlier.isRefused);
    // The page may have heard of what the earlier try took.
    if (isEarlier) takes?.renew();
    else takes?.lower();
    // He may have found the first one in his records, and want a second.
    const isUnclear = Boolean(isEarlier && isMixed && (own || look));
    if (!isUnclear || canRepeat || !isRepeated) {
      // As long as he has not read so, he may try again.
      if (isUnclear) await inform(doneOnce);
      note();
      return answer;
    }
  } catch (reason) {
    // Whatever this try was refused for, an earlier one may still be on its way. The mall does anew what it has refused.
    if (!isInDoubt) note({ since: last, isRefused: true });
    if (takes?.number && isUnanswered(reason)) takes.number.value = '';
    // There may be less left than the page shows.
    if (!isOldSession(reason)) takes?.renew();
    throw reason;
  }
  // Only who says so pays another time. Whoever has read it may have forgotten by his next try.
  if (await wantsAnother(since, look)) {
    note();
    // Under the page's own mark the mall may have done something already.
    return sendOnce(path, fields, { ...doubt, mark: mark && randomString() });
  }
  if (takes?.number) takes.number.value = '';
  throw new DoneBefore();
}

/**
 * Tells the member that the mall has done what he had sent at that time, and resolves with whether he wants it once more.
 * What was done may have been undone since, so that this is no success.
 */
async function wantsAnother(since: number, look?: Look): Promise<boolean> {
  let isWanted = false;
  const again = {
    name: '再来一次',
    follow() {
      isWanted = true;
    },
  };
  const text = `${get_datetime(since).date8} 提交的那一次没有收到成功的结果，但其实已经成功。这次没有重复，一共只执行了一次。`;
  await inform(text, look?.lead, again);
  return isWanted;
}

/** What a form asks for: all but its passwords. An amount is the same whether it was typed as "9.9" or as "9.90". */
const wishIn = (fields: Fields) =>
  JSON.stringify(fields, (name, value) => {
    if (/password/i.test(name)) return undefined;
    return typeof value === 'string' ? value.replace(/^(\d+(?:\.\d*[1-9])?)\.?0*$/, '$1') : value;
  });

const doneOnce = '已成功。之前没有收到结果的那一次不会重复，一共只执行了一次。';

/** An earlier try has done it. The member has read so, and wants no other one. */
export class DoneBefore extends Refusal {
  constructor() {
    super('', '');
  }
  override explain = () => Promise.resolve();
}

interface OnceDoubt<Found> extends Doubt<Found> {
  /**
   * What the member wants has a name that outlasts the page. When he got no answer and tries the same again, the mall
   * knows by it that it is the same. `true`: all that the form says, but for passwords. Only where the form changes from
   * try to try, or lacks a part of the wish, the page tells it from everything else that he may want of this form.
   * Without it each try is a wish of its own, which only browsers repeat.
   */
  wish?: true | string;
  /**
   * Where the wish outlives the page, as an order does, the page keeps the mark with it. Beside a `wish` it is for a new
   * one: the same of an earlier page comes first, as long as its end is not known.
   */
  mark?: string;
  /** Even a mall that knew no marks would not do it twice, as when what is due is claimed. So it is sent again at once. */
  canRepeat?: true;
  takes?: Taking;
}

/** What a form takes from the member, wherever pages show what he has. */
export interface Taking {
  /** Shows what is left, and asks the mall. */
  lower(): void;
  /** Asks the mall what is left. */
  renew(): void;
  /** The field with the amount. It is emptied once that may have gone, so that nobody sends it again unawares. */
  number?: Signal<string>;
}
