/*
 * Resets a forgotten password in two steps on one page. The visitor first proves by an SMS code
 * that the phone number is his; once `proof.number` is filled, the form gives way to the fields
 * for the new password. After the change he is led to the login page to sign in with it.
 */
import { signal } from '@preact/signals';
import { ready, set_header, show, toast } from 'shell';
import { Form } from '../ui/forms/form';
import { isMobileNumber, phoneNumber } from '../ui/forms/phone-number';
import { CodeField, smsCode } from '../ui/forms/sms-code';
import { TextField } from '../ui/forms/text-field';
import { oneAtATime } from '../ui/one-at-a-time';
import { toLoginForm } from './detour';
import { NewPassword } from './new-password';
import { done, phoneProof } from './proof';

const typedNumber = signal('');
/**
 * The number is handed over as a function, so that it is read and checked when it is needed, not
 * while the page loads and the field is still empty.
 */
const sms = smsCode({ model_id: 1, number: validNumber });
const proof = phoneProof(sms);

ready(() => {
  set_header('forgetPsw', '忘记密码');
  show(<ForgottenPassword />);
});

/** The number of the form, or nothing once the visitor has been told what is wrong with it. */
function validNumber(): string | undefined {
  const number = phoneNumber(typedNumber.value);
  if (isMobileNumber(number)) return number;
  toast(number ? '请输入正确手机号码!' : '请输入手机号码!', 1000);
  return undefined;
}

const next = oneAtATime(async () => {
  const number = validNumber();
  if (!number) return;
  // A code typed before one was requested gets this message, not a complaint about the code.
  if (!sms.isSent.value) return toast('请先获取短信验证码!', 1000);
  if (!sms.text.value.trim()) return toast('请输入短信验证码!', 1000);
  await proof.give(number);
});

const save = oneAtATime(async (user_password: string) => {
  // Takes the number that was proved, not what the first form's field holds.
  await proof.change('common/update_user_password', { user_phone: proof.number.value, user_password });
  await done('修改登录密码成功,请重新登录!');
  toLoginForm();
});

function ForgottenPassword() {
  // Reading the signal here makes the page change to the second step by itself.
  if (proof.number.value) return <NewPassword save={save} mark="!" />;
  return (
    <Form class="account-form" submit={next}>
      <p class="note">我们会向您注册的手机发送验证码。</p>
      <div class="field">
        <TextField
          type="tel"
          text={typedNumber}
          placeholder="请输入手机号码"
          label="手机号码"
          autocomplete="tel-national"
        />
      </div>
      <div class="field">
        <CodeField of={sms} />
      </div>
      <button class="button wide" type="submit" disabled={next.isBusy.value}>
        下一步
      </button>
    </Form>
  );
}
