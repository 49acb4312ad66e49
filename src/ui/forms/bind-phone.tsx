import './bind-phone.css';
import { signal } from '@preact/signals';
import {
  bindReferee,
  followUp,
  goTo,
  keepSession,
  pageKey,
  phoneUser,
  pop_init,
  reload,
  type SignedIn,
  stored,
  toast,
} from 'shell';
import { oneAtATime } from '../one-at-a-time';
import { sendOnce } from '../outcome';
import { inform } from '../over/dialog';
import { Form } from './form';
import { phoneNumber } from './phone-number';
import { CodeField, smsCode } from './sms-code';
import { TextField } from './text-field';

interface Bound extends SignedIn {
  /** Somebody had joined with this number before it was proved, and can't sign in with his password any more. */
  isPasswordEnded?: boolean;
}

const passwordEnded =
  '该手机号之前注册过账号，现已与您的微信绑定。原登录密码已失效，下次用手机号登录时，请点“忘记密码”设置新密码。';

/** What follows once the phone is bound: 1 the page loads again, 2 the member centre says so, others nothing. */
type State = 1 | 2 | 5;

const phone = signal('');
const referee = signal(stored.text('userReferee') ?? '');
const sms = smsCode({
  model_id: 6,
  number: () => phoneNumber(phone.value) || missing('手机号码不能为空'),
  duration: 2000,
});
const popUp = pop_init('bind-phone', true);

let state: State = 1;
let whenBound: (() => void) | undefined;

function missing(text: string): undefined {
  toast(text, 1000);
}

/** Opened again, the form is as the member left it. */
export function open(next: State, callback?: () => void): void {
  state = next;
  whenBound = callback;
  popUp.show(<BindPhone />);
}

/** What keeps the form from being sent, in the order in which the member is told. */
function fault(user_account: string, new_user_referee: string): string | undefined {
  if (!user_account) return '账号不能为空!';
  if (!/^(?!0+$)\d{10,12}$/.test(user_account)) return '您输入的账号格式不正确，请重新输入!';
  if (!new_user_referee) return '服务顾问不能为空';
  if (!sms.isSent.value) return '请先获取验证码';
  if (!sms.text.value.trim()) return '验证码不能为空';
}

const bind = oneAtATime(async () => {
  const user_account = phoneNumber(phone.value);
  const new_user_referee = phoneNumber(referee.value) || bindReferee || '';
  const wrong = fault(user_account, new_user_referee);
  if (wrong) return toast(wrong, 1000);
  const form = {
    user_id: phoneUser.value?.user_id,
    unionid: phoneUser.value?.unionid,
    appid: stored.text('appid'),
    user_account,
    new_user_referee,
    iswx: 1,
    sms_code: sms.text.value.trim(),
  };
  // The code serves once, and the answer brings the session with which he goes on.
  const record = await sendOnce<Bound>('bind_wechat_user', form, { canRepeat: true });
  keepSession(record);
  await followUp(record.id);
  popUp.hide();
  if (record.isPasswordEnded) await inform(passwordEnded);
  if (state === 1) reload();
  if (state === 2) greet();
  whenBound?.();
});

function greet(): void {
  if (pageKey === 'setting') toast('绑定成功', 1000, '', () => goTo('personal', 'replace'));
  if (pageKey === 'personal') toast('绑定成功', 1000, '', reload);
}

function BindPhone() {
  return (
    <Form class="bind-phone" submit={bind}>
      <h2>为保证账号安全，请绑定您的手机号</h2>
      <TextField
        type="tel"
        text={phone}
        placeholder="输入您的手机号，例如：13800000000"
        label="手机号"
        autocomplete="tel-national"
      />
      <TextField
        inputMode="numeric"
        text={referee}
        placeholder={bindReferee ? '服务顾问邀请码（可不填）' : '输入服务顾问邀请码，例如：13900000000'}
        label="服务顾问邀请码"
      />
      <CodeField of={sms} placeholder="输入验证码" />
      <button type="submit" class="button wide" disabled={bind.isBusy.value}>
        提交并绑定
      </button>
    </Form>
  );
}
