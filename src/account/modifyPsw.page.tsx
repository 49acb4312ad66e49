import { signal } from '@preact/signals';
import {
  $_GET,
  back,
  openPage,
  phoneUser,
  ready,
  send,
  set_header,
  set_phone,
  set_userLogin,
  show,
  stored,
  toast,
} from 'shell';
import { Form } from '../ui/form';
import { DigitBoxes, Keypad } from '../ui/keypad';
import { oneAtATime } from '../ui/one-at-a-time';
import { CodeField, smsCode } from '../ui/sms-code';
import { NewPassword } from './new-password';
import { checkCode, done, updatePassword } from './proof';

const titles: Record<string, string | undefined> = { loginpwd: '设置登录密码', secpwd: '设置二级密码' };

const number = phoneUser.value?.user_phone ?? '';
const sms = smsCode({
  model_id: 7,
  number() {
    // Whom WeChat brought has a phone only once he has bound one.
    if (!number) set_userLogin();
    return number;
  },
  success: () => `短信已发到${set_phone(number)}请注意查收`,
});
/** The code by which the member has shown that he holds his phone. */
const accepted = signal('');
const payPassword = signal('');
const payPasswordAgain = signal('');

ready(() => {
  set_header('modifyPsw', titles[$_GET.type ?? ''] ?? '');
  show(<PasswordChange />);
});

const next = oneAtATime(async () => {
  const code = sms.text.value;
  if (!code) return toast('请输入短信验证码', 1000);
  await checkCode(number, code, sms);
  accepted.value = code;
});

const saveLoginPassword = oneAtATime(async (password: string) => {
  await updatePassword(number, password, accepted.value);
  await done('设置登录密码成功,请重新登录!');
  openPage('login.html');
});

const savePayPassword = oneAtATime(async () => {
  const user_paypassword = payPassword.value;
  if (payPasswordAgain.value.length < 6) return toast('支付密码长度6位', 1000);
  if (user_paypassword !== payPasswordAgain.value) return toast('两次密码不一致，请重新输入', 1000);
  await send('phone/password/update_password', { user_paypassword, code: accepted.value });
  stored.set('secondPswExist', 'true');
  await done('设置二级密码成功');
  back();
});

function PasswordChange() {
  if (!accepted.value) return <Proof />;
  return $_GET.type === 'secpwd' ? <PayPassword /> : <NewPassword save={saveLoginPassword} mark="" />;
}

function Proof() {
  return (
    <Form class="account-form" submit={next}>
      <p class="note centred">
        点击获取验证码，短信将发送到
        <br />
        <b>{set_phone(number)}</b>手机号上。
      </p>
      <div class="field">
        <CodeField of={sms} />
      </div>
      <button class="button" type="submit" disabled={next.isBusy.value}>
        下一步
      </button>
    </Form>
  );
}

function PayPassword() {
  return (
    <div class="pay-password">
      <div class="account-form">
        <h2>请输入新的二级密码</h2>
        <DigitBoxes of={payPassword} label="新的二级密码" />
        <h2>请再次确认二级密码</h2>
        <DigitBoxes of={payPasswordAgain} label="再次确认二级密码" />
        <button
          type="button"
          class="button"
          disabled={savePayPassword.isBusy.value}
          onClick={() => savePayPassword()}
        >
          确定
        </button>
      </div>
      <Keypad rows={[payPassword, payPasswordAgain]} />
    </div>
  );
}
