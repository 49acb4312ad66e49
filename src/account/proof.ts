import { type ReadonlySignal, signal } from '@preact/signals';
import { type Fields, isRefused, send, toast } from 'shell';
import type { SmsCode } from '../ui/forms/sms-code';
import { sendOnce } from '../ui/outcome';

export interface PhoneProof {
  /** The number that the member has shown to hold; null while he has still to show it. */
  number: ReadonlySignal<string | null>;
  /** Asks the mall whether the member has typed the code that it sent to this phone. */
  give(user_phone: string): Promise<void>;
  /** Sends a change that the code vouches for. */
  change(path: string, fields: Fields): Promise<void>;
}

/** Whoever changes a password shows first that he holds the phone of the account, by a code that the mall sends to it. */
export function phoneProof({ text, reset }: SmsCode): PhoneProof {
  const number = signal<string | null>(null);
  let code = '';
  const check = (user_phone: string | null) => send('common/sms_phone_valid', { user_phone, code });
  const isSpent = () => check(number.value).then(() => false, isRefused);

  return {
    number,
    async give(user_phone) {
      code = text.value.trim();
      try {
        await check(user_phone);
      } catch (reason) {
        // After a wrong code another may be asked for.
        if (isRefused(reason)) reset();
        throw reason;
      }
      number.value = user_phone;
    },
    async change(path, fields) {
      try {
        // The code serves once: who sent it anew himself would learn that it is wrong.
        await sendOnce(path, { ...fields, code }, { canRepeat: true });
      } catch (reason) {
        // A code that serves no longer leads back to where the member gets another.
        if (isRefused(reason) && (await isSpent())) {
          number.value = null;
          text.value = '';
          reset();
        }
        throw reason;
      }
    },
  };
}

/** Says what was done, and resolves when the page may go on. */
export function done(message: string): Promise<void> {
  toast(message, 1000);
  return new Promise((goOn) => setTimeout(goOn, 1000));
}
