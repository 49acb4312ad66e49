import './password-sheet.css';
import { type Signal, signal } from '@preact/signals';
import {
  check_paypassword,
  drawLayer,
  goTo,
  isOldSession,
  phoneUser,
  Refusal,
  stored,
  tell,
  toast,
} from 'shell';
import { Price } from '../goods/price';
import { confirm } from '../over/dialog';
import { Sheet } from '../over/sheet';
import { DigitBoxes, Keypad } from './keypad';

export interface PasswordQuestion {
  /** Pays with the six digits. When it is refused, the member learns why and types anew. */
  submit(password: string): Promise<unknown>;
  /**
   * What will be paid, with two decimals. Without it, nothing is paid here: the sheet closes at the sixth digit, the page
   * itself waits, and a refusal is the caller's.
   */
  amount?: string;
  title?: string;
  /** Who is paid, as a line of its own. */
  payee?: string;
  /** What is bought, as another one. */
  detail?: string;
  /** What the sheet says while the payment is on its way. */
  waiting?: string;
}

/**
 * Asks for the payment password. Resolves with whether something was paid with it; not when the member closes it. Where
 * nobody can tell, the sheet closes, and the `Refusal` that explains it is the caller's.
 */
export function payWithPassword({
  submit,
  amount,
  title = '请输入支付密码',
  payee,
  detail,
  waiting = '正在支付请稍后',
}: PasswordQuestion): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const isOpen = signal(true);
    const isPaying = signal(false);
    const digits = signal('');

    const pay = async (password: string) => {
      if (isPaying.value) return;
      isPaying.value = true;
      if (!amount) {
        resolve(submit(password).then(() => true));
        isOpen.value = false;
        return;
      }
      try {
        await submit(password);
        resolve(true);
        isOpen.value = false;
      } catch (reason) {
        if (reason instanceof Refusal && reason.explain) {
          reject(reason);
          isOpen.value = false;
          return;
        }
        digits.value = '';
        isPaying.value = false;
        if (!isOpen.value) resolve(false);
        if (!(reason instanceof Refusal)) throw reason;
        if (isOldSession(reason)) tell(reason);
        else toast(reason.message, 1500);
      }
    };
    // Who closes the sheet while his payment is on its way still learns how it ends.
    isOpen.subscribe((open) => open || isPaying.value || resolve(false));

    drawLayer(
      'pay-password',
      <Sheet key={Date.now()} isOpen={isOpen} title={title} class="password-sheet" isFirm>
        {payee && <p class="payee">向 {payee} 付款</p>}
        {amount && <Price amount={amount} />}
        {detail && <p class="payee">{detail}</p>}
        <DigitBoxes of={digits} label="支付密码" />
        <Progress isPaying={isPaying} text={waiting} />
        <Keypad rows={[digits]} full={pay} />
      </Sheet>,
    );
  });
}

/** As long as it says something, the keys rest. */
const Progress = ({ isPaying, text }: { isPaying: Signal<boolean>; text: string }) => (
  <p role="status">{isPaying.value ? text : ''}</p>
);

/** Whether the member has a payment password. One who has none is offered to set it. */
export async function hasPayPassword(): Promise<boolean> {
  const isKnown = () => stored.text('secondPswExist') === 'true';
  // He may have set it on another phone since he signed in here.
  if (!isKnown() && phoneUser.value) await check_paypassword(phoneUser.value.user_id);
  if (isKnown()) return true;
  if (await confirm('您还未设置支付密码，是否前往设置?')) goTo('modifyPsw?type=secpwd');
  return false;
}
