/** Why a request brought no result. */
export class Refusal extends Error {
  constructor(
    /** The mall's status code; empty when no answer came. */
    readonly status: string,
    errMsg: string,
  ) {
    super(errMsg);
  }

  /** Tells the member, where a message that passes would not do. */
  explain?(): Promise<void>;
}

/** No connection, no answer in time, or one that is none: to the member it is the same. */
export const noAnswer = () => new Refusal('', '网络异常，请稍后再试');

/** The mall has answered, but with nothing: what was asked for is not there, or no more. */
export const noRecord = () => new Refusal('none', '内容不存在或已删除');

/** The phone keeps nothing, so that whatever leads to another page and back comes to nothing. */
export const noStorage = () => new Refusal('', '手机存储不可用，无法登录');

/** What needs a member is asked for by a guest. To whoever waits for it, it is as if the session had just ended. */
export const noSession = () => new Refusal('-999', '验证错误!,请返回登录!');

/** The mall no longer knows the session that the request came with. */
export const isOldSession = (reason: unknown) => reason instanceof Refusal && reason.status === '-999';

/** What the mall says to somebody who taps too quickly. It is no word on what he wants. */
export const tooFast = '您操作过快，请稍后在试!';
const isTooFast = (reason: unknown) => reason instanceof Refusal && reason.message === tooFast;

/** The mall has said no to what was asked for. Else it has said nothing, or has not looked at it. */
export const isRefused = (reason: unknown): reason is Refusal =>
  reason instanceof Refusal && reason.status !== '' && !isOldSession(reason) && !isTooFast(reason);

/** The mall means this refusal for the page alone: to the member it is as if no answer had come. */
export function passOver(reason: unknown): never {
  throw reason instanceof Refusal && reason.status === '-998' ? noAnswer() : reason;
}

/** Nothing was heard from the mall: what was sent may have arrived all the same. */
export const isUnanswered = (reason: unknown): reason is Refusal =>
  reason instanceof Refusal && reason.status === '';

/** The mall's own words, where it has said no. There are none for a refusal that it wants passed over. */
export function wordsOf(reason: unknown): string {
  return isRefused(reason) && reason.status !== '-998' ? reason.message : '';
}

/** The same for whoever waits for the answer: he also reads that he was only too quick. */
export const wordsInPlace = (reason: unknown): string => (isTooFast(reason) ? tooFast : wordsOf(reason));

/**
 * For requests that nobody waits for (`ask(…).catch(unlessSilent)`): no answer is no news, and neither is it that there
 * is nothing, that the visitor is a guest by now, or that the page was too quick; any other refusal still is.
 */
export function unlessSilent(reason: unknown): void {
  const isSilent = reason instanceof Refusal && ['', 'none', '-999'].includes(reason.status);
  if (!isSilent && !isTooFast(reason)) throw reason;
}

/** For requests whose failure changes nothing for the member. */
export function ignoreRefusal(reason: unknown): void {
  if (!(reason instanceof Refusal)) throw reason;
}
