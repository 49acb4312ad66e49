import './sms-code.css';
import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { bucket, config_id, Refusal, send, smsUrl, toast } from 'shell';
import { TextField } from './text-field';

const wait = 59;

export interface SmsCode {
  /** The code as the member types it. */
  text: Signal<string>;
  /** Whether a code may be asked for now: neither a request nor the countdown is running. */
  isClick: ReadonlySignal<boolean>;
  /** Seconds until the next code may be asked for; 59 at rest. */
  timeCount: ReadonlySignal<number>;
  /** Whether a code may have arrived since the page was opened. */
  isSent: ReadonlySignal<boolean>;
  getCode(): Promise<void>;
  /** Ends the countdown, after a code that the mall did not accept. */
  reset(): void;
}

/**
 * A code that the mall sends to a phone, to learn whether the member holds it. Draw it with `CodeField`.
 *
 * `model_id` is the text of the message: 1 for a forgotten password, 6 to bind a phone, 7 to change a password.
 * `number` gives the phone's number; when it cannot be used yet, it tells the member why and gives nothing.
 */
export function smsCode({
  model_id,
  number,
  success = (dest_mobiles) => `短信已发到${dest_mobiles}请注意查收!`,
  duration = 1000,
}: {
  model_id: 1 | 6 | 7;
  number: () => string | undefined;
  success?: (dest_mobiles: string) => string;
  /** How long `success` is shown, in ms. */
  duration?: number;
}): SmsCode {
  const text = signal('');
  const isClick = signal(true);
  const timeCount = signal(wait);
  const isSent = signal(false);
  let timer: ReturnType<typeof setInterval> | undefined;

  async function getCode(): Promise<void> {
    if (!isClick.value) return;
    const dest_mobiles = number();
    if (!dest_mobiles) return;
    isClick.value = false;
    try {
      await send(`${smsUrl}admin/sms/send_sms`, { dest_mobiles, model_id, config_id, bucket });
    } catch (reason) {
      isClick.value = true;
      if (!(reason instanceof Refusal)) throw reason;
      // Who asks for codes too fast has to learn it, or he waits for a message that does not come.
      if (reason.status) return toast(reason.message, 1000);
      // It was perhaps only the answer that got lost.
      isSent.value = true;
      return toast('网络异常。如已收到短信，请直接输入验证码', 2000);
    }
    isSent.value = true;
    toast(success(dest_mobiles), duration);
    countDown();
  }

  /** By the clock, since the page stands still while the member reads the message in another app. */
  function countDown(): void {
    reset();
    isClick.value = false;
    const end = Date.now() + wait * 1000;
    timer = setInterval(() => {
      const left = Math.round((end - Date.now()) / 1000);
      if (left > 0) timeCount.value = left;
      else reset();
    }, 1000);
  }

  function reset(): void {
    clearInterval(timer);
    timeCount.value = wait;
    isClick.value = true;
  }

  return { text, isClick, timeCount, isSent, getCode, reset };
}

/** The field for the code, with the button that asks for one. The form around it draws its line. */
export function CodeField({
  of: { text, isClick, timeCount, getCode },
  placeholder = '请输入收到的验证码',
}: {
  of: SmsCode;
  placeholder?: string;
}) {
  return (
    <div class="sms-code">
      <TextField
        text={text}
        placeholder={placeholder}
        label="短信验证码"
        inputMode="numeric"
        autocomplete="one-time-code"
      />
      <button type="button" disabled={!isClick.value} onClick={getCode}>
        {timeCount.value < wait ? `剩余${timeCount.value}秒` : '获取验证码'}
      </button>
    </div>
  );
}
