import { randomInt } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { testAccount } from '../src/demos/test-account';
import { refuse } from './answer';
import { type Mall, partOf } from './mall';
import { lately } from './too-often';

/**
 * Says `message`, with the number and the text, for every text message that the mall sends. There is no telephone
 * network here: the developer's console and every phone in a browser tab show what would arrive.
 */
export const texts = partOf(() =>
  new EventEmitter<{ message: [number: string, text: string] }>().setMaxListeners(0),
);

const lifetime = 5 * 60_000;

interface Code {
  code: string;
  until: number;
  wrongTries: number;
}

/** The valid code of a phone, by its number. */
const codes = partOf(() => new Map<string, Code>());

const purposes: Record<string, string | undefined> = {
  1: '重置登录密码',
  6: '绑定手机号',
  7: '修改密码',
};

export function sendCode(mall: Mall, number: string, model_id = ''): void {
  const purpose = purposes[model_id] ?? refuse('短信模板不存在');
  const sendings = lately(mall, `code to ${number}`);
  if (sendings.isTooOften) refuse('获取验证码过于频繁，请10分钟后再试');
  sendings.add();

  const code = String(randomInt(1_000_000)).padStart(6, '0');
  codes(mall).set(number, { code, until: Date.now() + lifetime, wrongTries: 0 });
  const text = `【${mall.details.get(1)?.title}】验证码 ${code}，用于${purpose}，5 分钟内有效。请勿告诉他人。`;
  texts(mall).emit('message', number, text);
}

/** Refuses a code that was not sent to this number, is too old, or comes after too many wrong ones. */
export function checkCode(mall: Mall, number = '', code = ''): void {
  if (number === testAccount.user_account && code === testAccount.sms_code) return;
  const sent = codes(mall).get(number);
  if (!sent || sent.until < Date.now()) refuse('验证码已失效，请重新获取');
  if (sent.code === code.trim()) return;
  sent.wrongTries += 1;
  if (sent.wrongTries >= 5) codes(mall).delete(number);
  refuse('验证码错误');
}

/** The numbers that somebody has joined with, of whom nobody knows yet whether they are his. */
export const unprovenNumbers = partOf(() => new Set<string>());

/** For the change that the code stands for: it serves for one. Tells whether it is the first proof of this number. */
export function useCode(mall: Mall, number = '', code?: string): boolean {
  checkCode(mall, number, code);
  codes(mall).delete(number);
  return unprovenNumbers(mall).delete(number);
}
