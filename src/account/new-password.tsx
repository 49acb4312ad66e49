/*
 * Takes a new password twice and hands it to `save` once both entries are filled in and
 * `passwordFault` has nothing against them. The saving belongs to the caller, whose `isBusy`
 * signal disables the button meanwhile.
 */
import './form.css';
import { useSignal } from '@preact/signals';
import { toast } from 'shell';
import { Form } from '../ui/forms/form';
import { PasswordField } from '../ui/forms/password-field';
import type { oneAtATime } from '../ui/one-at-a-time';
import { passwordFault } from './rules';

/**
 * The keys are the answers of `passwordFault`, so each fault it can name needs its text here.
 */
const faults = {
  differ: '两次密码不一致，请重新输入',
  short: '密码长度不能少于6',
  long: '密码长度不能超过25',
};

/** The form for a new login password. `mark` ends its messages. */
export function NewPassword({
  save,
  mark,
}: {
  save: ReturnType<typeof oneAtATime<[password: string]>>;
  mark: '!' | '';
}) {
  const first = useSignal('');
  const second = useSignal('');

  const submit = () => {
    // Trimming comes before the checks: an entry of spaces counts as empty, and the password is
    // saved without spaces at its ends.
    const [password, again] = [first.value.trim(), second.value.trim()];
    if (!password) return toast(`请输入新的登录密码${mark}`, 1000);
    if (!again) return toast(`请再次确认登录密码${mark}`, 1000);
    const fault = passwordFault(password, again);
    if (fault) return toast(faults[fault] + mark, 1000);
    save(password);
  };

  return (
    <Form class="account-form" submit={submit}>
      <p class="note">密码为 6 至 25 位，设置后请用新密码登录。</p>
      <div class="field">
        <PasswordField text={first} placeholder="请输入新的登录密码" autocomplete="new-password" />
      </div>
      <div class="field">
        <PasswordField text={second} placeholder="请再次确认登录密码" autocomplete="new-password" />
      </div>
      <button class="button wide" type="submit" disabled={save.isBusy.value}>
        确定
      </button>
    </Form>
  );
}
