import {
  type Fields,
  isOldSession,
  isRefused,
  isUnanswered,
  Refusal,
  randomString,
  send,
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
 * The mark of what the member wants and what has no known end yet, by which the mall knows that it is still the same.
 * It outlasts the page: who leaves before the answer is there, or has to sign in again, would else get it twice.
 */
function openMark(wish: string): string | undefined {
  const open = stored.record('openWishes')?.[nameOf(wish)];
  return open && Date.now() - open.since < patience ? open.mark : undefined;
}

function noteWish(wish: string, mark?: string): void {
  const { [nameOf(wish)]: _, ...others } = stored.record('openWishes') ?? {};
  const recent = Object.entries(others).filter(([, { since }]) => Date.now() - since < patience);
  const own = mark ? { [nameOf(wish)]: { mark, since: Date.now() } } : {};
  stored.set('openWishes', { ...Object.fromEntries(recent), ...own });
}

/** A wish may name a bank account, which isn't written down. */
function nameOf(wish: string): string {
  let [a, b] = [5381, 52711];
  for (const letter of wish) {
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
 *       await sendOnce('phone/withdraw/add_withdraw', form, { wish: money.value, look: lookAtRecords });
 *       toast('提现申请成功', 1000);
 *     });
 */
export async function sendOnce<Answer, Found = never>(
  path: string,
  fields: Fields,
  { wish, mark, canRepeat, ...doubt }: OnceDoubt<Found> = {},
): Promise<Answer | Something<Found>> {
  const name = `${path} ${wish}`;
  const earlier = wish && openMark(name);
  const idempotency_key = earlier || (mark ?? randomString());
  const note = (isOpen: boolean) => {
    if (wish) noteWish(name, isOpen ? idempotency_key : undefined);
  };
  const sendForm = () => send<Answer>(path, { ...fields, idempotency_key });
  /** The mall may have done it already. */
  let isInDoubt = Boolean(earlier);
  const sendAgain = (reason: unknown) => {
    isInDoubt ||= isUnanswered(reason);
    if (canRepeat && isUnanswered(reason)) return sendForm();
    throw reason;
  };
  note(true);
  try {
    const answer = await outcome(sendForm().catch(sendAgain), doubt);
    note(false);
    // He may have found the first one in his records, and want a second.
    if (earlier && earlier !== mark && (mark || doubt.look)) await inform(doneOnce);
    return answer;
  } catch (reason) {
    // Without doubt nothing was done either where the mall has not looked at it, as after the end of a session.
    if (isRefused(reason) || !isInDoubt) note(false);
    throw reason;
  }
}

const doneOnce = '已成功。之前没有收到结果的那一次不会重复，一共只执行了一次。';

interface OnceDoubt<Found> extends Doubt<Found> {
  /**
   * Tells what the member wants from everything else that he may want of this form: the payee and the sum, but never a
   * password. When he got no answer and tries the same again, the mall knows that it is the same. Without it each try is
   * a wish of its own, which only browsers repeat.
   */
  wish?: string;
  /**
   * Where the wish outlives the page, as an order does, the page keeps the mark with it. Beside a `wish` it is for a new
   * one: the same of an earlier page comes first, as long as its end is not known.
   */
  mark?: string;
  /** Even a mall that knew no marks would not do it twice, as when what is due is claimed. So it is sent again at once. */
  canRepeat?: true;
}
