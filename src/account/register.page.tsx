/*
 * Registers a new member and signs him in straight away. The fields live as signals in `form`,
 * which the inputs write and `register` reads through `textOf`. `register` tests everything it can
 * on the phone, then asks whether the number is new, adds the account, logs in with the same
 * number and password, and leaves for `home`. A visitor who turns out to be signed in already
 * never sees the form.
 */
import './form.css';
import { signal } from '@preact/signals';
import {
  $_GET,
  ask,
  beginAfresh,
  bindReferee,
  bindWeChat,
  isApp,
  isDetourOver,
  isRefused,
  joinsByWeChat,
  keepSession,
  mallDetail,
  openAppId,
  pop_init,
  ready,
  type SignedIn,
  say,
  send,
  set_footer,
  show,
  stored,
  toast,
} from 'shell';
import { Form } from '../ui/forms/form';
import { PasswordField } from '../ui/forms/password-field';
import { isMobileNumber, phoneNumber } from '../ui/forms/phone-number';
import { TextField } from '../ui/forms/text-field';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { Agreement } from './agreement';
import { goOn, toLoginForm } from './detour';
import { passwordFault } from './rules';

/**
 * The order of the keys counts: `firstEmpty` goes through them as they stand here, and so decides
 * which missing field is named first. The referee in the address goes before the one that is
 * stored.
 */
const form = {
  user_name: signal(''),
  user_phone: signal(''),
  user_password: signal(''),
  firstPsw2: signal(''),
  user_referee: signal(sharer() || stored.text('userReferee') || ''),
};
type Field = keyof typeof form;

const hasAgreed = signal(false);
const agreement = pop_init('agreement-pop');
const home = $_GET.alliance ? 'personal?alliance=1' : 'index';

ready(() => {
  // He has signed in on another page meanwhile.
  if (isDetourOver()) return goOn(home);
  set_footer('register');
  show(<Registration />);
});

/** The member whose link or poster has brought the visitor here. */
function sharer(): string | undefined {
  // An address put together without a referee can carry the word 'undefined' as text. It counts as
  // none, so that `form` falls back on the stored one.
  return $_GET.user_referee === 'undefined' ? undefined : $_GET.user_referee;
}

const textOf = (field: Field) => form[field].value.trim();

/**
 * A function, not a constant, because the example in the last text comes from `mallDetail`, which
 * may change after the page has loaded. The same texts serve as the messages for empty fields.
 */
const placeholders = (): Record<Field, string> => ({
  user_name: '请输入注册昵称',
  user_phone: '请输入手机号码',
  user_password: '请输入登录密码',
  firstPsw2: '再次输入登录密码',
  user_referee: bindReferee ? '服务顾问邀请码（可不填）' : `请输入服务顾问邀请码${example()}`,
});

function example(): string {
  const referee = mallDetail.value?.default_referee;
  return referee ? `,如：${referee}` : '';
}

/** The first field that still has to be filled in. */
function firstEmpty(): Field | undefined {
  // A field with nothing but blanks counts as empty, since `textOf` trims. The referee may be left
  // out only where `bindReferee` offers one in its place.
  const fields = Object.keys(form) as Field[];
  return fields.find((field) => !textOf(field) && !(field === 'user_referee' && bindReferee));
}

/**
 * The keys are the faults that `passwordFault` returns; a new one there needs its text here.
 */
const faults = {
  differ: '两次登录密码输入不一致',
  short: '密码长度不能少于6位',
  long: '密码长度不能超过25位',
};

/**
 * The tests that need no network come first, and each one that fails ends the run with its
 * message, so a single fault is shown at a time.
 */
const register = oneAtATime(async () => {
  const empty = firstEmpty();
  if (empty) return toast(placeholders()[empty], 1000);
  // Both passwords are trimmed before they are compared and measured: ' abc123 ' counts as 6
  // characters and passes, and 'abc123' is what gets sent.
  const [user_phone, user_password] = [phoneNumber(textOf('user_phone')), textOf('user_password')];
  const fault = passwordFault(user_password, textOf('firstPsw2'));
  if (fault) return toast(faults[fault], 1000);
  if (!isMobileNumber(user_phone)) return toast('请输入正确的电话号码', 1000);
  if (!hasAgreed.value) return toast('请同意注册条款', 1000);

  // When the question itself fails, `isNew` throws, and nothing is registered.
  if (!(await isNew(user_phone))) return toast('您的手机号已经注册过,请直接登录', 1000);
  // The phone number doubles as the account name, which is why `logIn` can be called with it
  // below.
  const own = {
    user_phone,
    user_account: user_phone,
    user_password,
    user_referee: phoneNumber(textOf('user_referee')) || bindReferee,
    user_name: textOf('user_name'),
  };
  // The number was new a moment ago, so if `find` sees it taken now, the account has been added
  // even if the reply to the request was lost.
  await outcome(send('common/add_user', own), { find: async () => !(await isNew(user_phone)) });
  beginAfresh();
  await say('注册成功', 500);
  await logIn(user_phone, user_password);
  if (joinsByWeChat && isApp()) await bindWeChat(openAppId);
  goOn(home);
});

/**
 * A refusal is the answer that the number is taken. Other failures say nothing about the number
 * and are passed on; taken for an answer, a lost connection would tell a new visitor that he has
 * an account.
 */
async function isNew(user_phone: string): Promise<boolean> {
  try {
    await ask('common/find_is_user', { user_phone });
    return true;
  } catch (reason) {
    if (isRefused(reason)) return false;
    throw reason;
  }
}

async function logIn(user_account: string, user_password: string): Promise<void> {
  keepSession(await send<SignedIn>('user_login', { user_account, user_password }));
  stored.set('secondPswExist', 'false');
}

/**
 * While a field is empty the button is only marked as disabled for assistive technology. It can
 * still be pressed, and `register` then names what is missing.
 */
function Registration() {
  const texts = placeholders();
  return (
    <Form class="account-form registration" submit={register}>
      <h1>快速注册</h1>
      <FormField name="user_name" label="昵称" autocomplete="nickname" />
      <FormField name="user_phone" label="手机号码" inputMode="tel" autocomplete="tel-national" />
      <div class="field">
        <PasswordField
          text={form.user_password}
          placeholder={texts.user_password}
          label="登录密码"
          autocomplete="new-password"
        />
      </div>
      <div class="field">
        <PasswordField
          text={form.firstPsw2}
          placeholder={texts.firstPsw2}
          label="再次输入登录密码"
          autocomplete="new-password"
        />
      </div>
      <p class="hint">密码为 6 至 25 位</p>
      <FormField name="user_referee" label="服务顾问邀请码" inputMode="numeric" autocomplete="off" />
      <button
        class="button wide"
        type="submit"
        disabled={register.isBusy.value}
        aria-disabled={Boolean(firstEmpty())}
      >
        立即注册
      </button>
      <p class="consent">
        <label>
          <input
            type="checkbox"
            checked={hasAgreed}
            onChange={(event) => {
              hasAgreed.value = event.currentTarget.checked;
            }}
          />
          我已阅读并同意
        </label>
        <button type="button" onClick={() => agreement.show(<Agreement />)}>
          《用户隐私协议》
        </button>
      </p>
      <button type="button" class="to-login" onClick={toLoginForm}>
        已有账号 返回登录&gt;&gt;
      </button>
    </Form>
  );
}

/**
 * `name` picks both the signal and the placeholder, so that an input can't show one field's hint
 * and write to another. The remaining properties go to `TextField` as they are.
 */
function FormField({
  name,
  label,
  ...kind
}: {
  name: Field;
  label: string;
  inputMode?: 'tel' | 'numeric';
  autocomplete: string;
}) {
  return (
    <div class="field">
      <TextField {...kind} text={form[name]} placeholder={placeholders()[name]} label={label} />
    </div>
  );
}
