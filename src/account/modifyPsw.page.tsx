import { computed, signal } from '@preact/signals';
import {
  $_GET,
  back,
  keyIn,
  phoneUser,
  ready,
  set_header,
  set_phone,
  set_userLogin,
  show,
  stored,
  toast,
} from 'shell';
import { Form } from '../ui/forms/form';
import { CodeField, smsCode } from '../ui/forms/sms-code';
import { oneAtATime } from '../ui/one-at-a-time';
import { DigitBoxes, Keypad } from '../ui/payment/keypad';
import { toForm } from './detour';
import { NewPassword } from './new-password';
import { done, phoneProof } from './proof';

const titles: Record<string, string | undefined> = { loginpwd: '设置登录密码', secpwd: '设置二级密码' };

/** The phone of the account. Whom WeChat has brought has one only once he has bound it. */
const number = computed(() => phoneUser.value?.user_phone ?? '');
const sms = smsCode({
  model_id: 7,
  number: () => number.value,
  success: () => `短信已发到${set_phone(number.value)}请注意查收`,
});
const proof = phoneProof(sms);
const payPassword = signal('');
const payPasswordAgain = signal('');

ready(() => {
  set_header('modifyPsw', titles[keyIn(titles, $_GET.type) ?? ''] ?? '');
  show(<PasswordChange />);
  if (phoneUser.value && !number.value) set_userLogin();
});

const next = oneAtATime(async () => {
  if (!sms.text.value.trim()) return toast('请输入短信验证码', 1000);
  await proof.give(number.value);
});

const saveLoginPassword = oneAtATime(async (user_password: string) => {
  await proof.change('common/update_user_password', { user_phone: proof.number.value, user_password });
  await done('设置登录密码成功,请重新登录!');
  toForm('login', 'replace');
});

const savePayPassword = oneAtATime(async () => {
  const user_paypassword = payPassword.value;
  if (payPasswordAgain.value.length < 6) return toast('支付密码长度6位', 1000);
  if (user_paypassword !== payPasswordAgain.value) return toast('两次密码不一致，请重新输入', 1000);
  await proof.change('phone/password/update_password', { user_paypassword });
  stored.set('secondPswExist', 'true');
  await done('设置二级密码成功');
  back();
});

function PasswordChange() {
  if (phoneUser.value && !number.value) return <MissingPhone />;
  if (!proof.number.value) return <Proof />;
  return $_GET.type === 'secpwd' ? <PayPassword /> : <NewPassword save={saveLoginPassword} mark="" />;
}

const MissingPhone = () => (
  <div class="account-form">
    <p class="note centred">您还没有绑定手机号，绑定后才能设置密码。</p>
    <button class="button wide" type="button" onClick={() => set_userLogin()}>
      绑定手机号
    </button>
  </div>
);

function Proof() {
  return (
    <Form class="account-form" submit={next}>
      <p class="note centred">
        点击获取验证码，短信将发送到
        <br />
        <b>{set_phone(number.value)}</b>手机号上。
      </p>
      <div class="field">
        <CodeField of={sms} />
      </div>
      <button class="button wide" type="submit" disabled={next.isBusy.value}>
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
          class="button wide"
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
