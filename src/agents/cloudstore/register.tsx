/*
 * Opens an account for a customer who has none, adds his address and hands the goods on to be
 * paid. These are separate requests, and the second can fail after the first has succeeded.
 * `opened` therefore remembers how far the account got, and another try takes up from there in
 * place of opening a second one.
 */
import { isRefused, noAnswer, randomString, toast } from 'shell';
import { Form } from '../../ui/forms/form';
import { Field } from '../../ui/forms/form-rows';
import { isMobileNumber, phoneNumber } from '../../ui/forms/phone-number';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { remembered } from '../../ui/remembered';
import { findPayee, type Payee } from '../../ui/transfer/payee';
import { add_user_address, missingPart, phoneFault, ReceiverFields, ReceiverRegion } from './receiver-form';
import { handedOn, set_orderInfo } from './shipment';
import { NothingChosen } from './stock';

const user_phone = remembered('user_phone', '');
const user_referee = remembered('user_referee', '');
const goods = remembered('registeredFor', handedOn());

/** The account that was opened here, by its phone number; 0 as long as nobody knows whether it was. */
const opened = remembered<{ phone: string; id: number } | null>('opened', null);

keepUnsent({ user_phone, user_referee, opened });

const detail = '请输入详细地址，如：某小区808室';

/**
 * Empty fields are named before malformed ones, so a wrong account number is not mentioned while
 * the address still lacks its street. The account and the receiver may have different phone
 * numbers, and each is checked.
 */
function fault(): string | undefined {
  if (!user_phone.value.trim()) return '请输入会员账号';
  if (!user_referee.value.trim()) return '请输入邀请人手机号';
  const missing = missingPart(detail);
  if (missing) return missing;
  if (!isMobileNumber(phoneNumber(user_phone.value))) return '请输入正确的会员账号';
  if (!isMobileNumber(phoneNumber(user_referee.value))) return '请输入正确的邀请人手机号';
  return phoneFault();
}

/** "注册并出仓": opens an account for a customer, with his address, and goes on to the payment. */
const doRegister = oneAtATime(async () => {
  if (!goods.value) return;
  const reason = fault();
  if (reason) return toast(reason, 1000);
  const phone = phoneNumber(user_phone.value);
  // Counts just for the same number: once another one is typed, the customer is a new one and the
  // check below applies again.
  const earlier = opened.value?.phone === phone ? opened.value : null;
  // Skipped for an account begun here, which would otherwise be found and turned away as existing
  // when the address failed the first time.
  if (!earlier && (await findPayee(phone))) return toast('该账号已存在', 1000);
  // A known id, say 41, is used as it is. An id of 0 is falsy, so `add_user` runs again to settle
  // whether the account was opened.
  const id = earlier?.id || (await add_user(phone));
  const receiver = await add_user_address(id, true);
  // The customer has an account now: there is nothing left to do on this page.
  set_orderInfo({ ...goods.value, userAccount: phone, receiver }, { how: 'replace' });
});

async function add_user(phone: string): Promise<number> {
  const form = {
    user_phone: phone,
    user_account: phone,
    user_name: phone,
    user_referee: phoneNumber(user_referee.value),
    // Nobody knows it: the customer proves his phone and sets his own.
    user_password: randomString(25),
  };
  // Noted before the request goes out. If the answer is lost, the next try knows that an account
  // with this number may be its own.
  opened.value = { phone, id: 0 };
  try {
    // The phone number is also the account's name, so looking it up can tell whether the account
    // came into being.
    const find = () => findPayee(phone);
    const member = await sendOnce<{ id: number } | null, Payee | null>('common/add_user', form, {
      wish: true,
      find,
    });
    if (!member?.id) throw noAnswer();
    opened.value = { phone, id: Number(member.id) };
    return Number(member.id);
  } catch (reason) {
    // A refusal means that no account was opened, so the note is withdrawn and the number is
    // checked afresh next time. After any other failure it stays, with its id of 0.
    if (isRefused(reason)) opened.value = null;
    throw reason;
  }
}

/**
 * Without goods there is nothing to hand on, so no form is offered. The region picker stands
 * outside the form, beside it.
 */
export function Register() {
  if (!goods.value) return <NothingChosen />;
  return (
    <>
      <Form class="register-customer" submit={doRegister}>
        <div class="form-rows">
          <Field label="会员账号" text={user_phone} placeholder="请输入手机号码" inputMode="tel" />
          <Field label="邀请人" text={user_referee} placeholder="请输入邀请人手机号" inputMode="tel" />
        </div>
        <div class="form-rows">
          <ReceiverFields region="请选择省市区" detail={detail} />
        </div>
        <p class="hint">客户首次登录时，在登录页点“忘记密码”，即可用短信验证码设置自己的密码。</p>
        <button type="submit" class="button save" aria-busy={doRegister.isBusy.value}>
          注册并出仓
        </button>
      </Form>
      <ReceiverRegion />
    </>
  );
}
