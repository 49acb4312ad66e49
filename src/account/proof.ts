import { Refusal, send, toast } from 'shell';
import type { SmsCode } from '../ui/sms-code';

/** Asks the mall whether `code` is the one that it sent to this phone. After a wrong one another may be asked for. */
export async function checkCode(user_phone: string, code: string, { reset }: SmsCode): Promise<void> {
  try {
    await send('common/sms_phone_valid', { user_phone, code });
  } catch (reason) {
    if (reason instanceof Refusal && reason.status) reset();
    throw reason;
  }
}

/** Sets the login password of the member whose phone has been proven by `code`. */
export function updatePassword(user_phone: string, user_password: string, code: string): Promise<unknown> {
  return send('common/update_user_password', { user_phone, user_password, code });
}

/** Says what was done, and resolves when the page may go on. */
export function done(message: string): Promise<void> {
  toast(message, 1000);
  return new Promise((goOn) => setTimeout(goOn, 1000));
}
