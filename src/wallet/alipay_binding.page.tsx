import { type Signal, signal } from '@preact/signals';
import {
  $_GET,
  askList,
  auths,
  type DictionaryEntry,
  find_dictionary,
  isApp,
  isWxBrowser,
  phoneUser,
  ready,
  send,
  set_header,
  show,
  toast,
} from 'shell';
import type { RuntimeFailure } from '../platform/runtime';
import { chooseOne } from '../ui/forms/choose-one';
import { Form } from '../ui/forms/form';
import { Choice, Field, Row } from '../ui/forms/form-rows';
import { keepUnsent } from '../ui/forms/unsent';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { keptText, shownText } from '../ui/texts/kept-text';
import { Awaited, needed } from '../ui/waiting/needed';
import { find_cashSetting } from './payout';
import { leaveForWeChat, takeWeChatAccount } from './payout-wechat';

const titles: Record<string, [header: string, title: string] | undefined> = {
  1: ['银行卡提现绑定', '请填写银行卡信息'],
  2: ['微信提现绑定', '微信提现信息'],
  3: ['支付宝提现绑定', '请填写支付宝信息'],
};
const type = titles[$_GET.type ?? ''] ? Number($_GET.type) : 1;
/** WeChat knows its members by other names in the app, so those accounts are of a kind of their own. */
const pay_type = type === 2 && isApp() ? 4 : type;

/** An account that receives the member's money, as the mall keeps it: with its texts escaped. */
type PayoutAccount = { id: number } & Partial<Record<keyof typeof payMesg, string>>;

const payMesg = {
  /** The card's number, the Alipay account, or the name under which WeChat knows the member. */
  pay_account: signal(''),
  fullname: signal(''),
  bank: signal(''),
  bank_code: signal(''),
  deposit_bank: signal(''),
  idcard: signal(''),
};
const { pay_account, fullname, bank, bank_code, deposit_bank, idcard } = payMesg;

/** Whether the mall knows an account of this kind. */
const isBound = signal(false);

/** The member has one account of each kind: the first that the mall names. */
async function getPayMesg(): Promise<PayoutAccount | undefined> {
  const [account] = await askList<PayoutAccount>('phone/payment/find_payment', { pay_type, stauts: 1 });
  isBound.value = Boolean(account);
  return account;
}

/** The account with which he has come back from WeChat. */
let chosen: ReturnType<typeof takeWeChatAccount> = null;

const form = needed(async () => {
  const [settings, account] = await Promise.all([find_cashSetting(), getPayMesg()]);
  for (const [name, text] of Object.entries(payMesg))
    text.value ||= shownText(account?.[name as keyof typeof payMesg]);
  keepUnsent({ fullname, bank, bank_code, deposit_bank }, { secret: { pay_account, idcard } });
  if (chosen) nameWeChat(chosen);
  return settings;
});

ready(() => {
  if (!phoneUser.value) return;
  set_header('binding', titles[type]?.[0] ?? '');
  if (type === 2) chosen = takeWeChatAccount();
  show(<Binding />);
  form.ask();
});

function nameWeChat(account: { pay_account: string; fullname: string }): void {
  pay_account.value = account.pay_account;
  fullname.value = account.fullname;
}

let banks: DictionaryEntry[] | undefined;

const getBankMesg = oneAtATime(async () => {
  banks ??= await find_dictionary(3, 0, 30);
  const names = banks.map(({ name }) => name);
  const chosen = banks[(await chooseOne('选择银行', names, names.indexOf(bank.value))) ?? -1];
  if (!chosen) return;
  bank.value = chosen.name;
  bank_code.value = chosen.code;
});

/** Asks WeChat who the member is there. Nothing is saved by it. */
const subPayMesg = oneAtATime(async () => {
  if (isApp()) return get_userinfo();
  if (isWxBrowser()) return leaveForWeChat();
  toast('请在微信浏览器中绑定', 1000);
});

async function get_userinfo(): Promise<void> {
  const weChat = auths.value.find(({ id }) => id === 'weixin');
  const isAuthorised = await weChat?.login().catch(() => undefined);
  if (!weChat || isAuthorised === undefined) return toast('绑定微信失败！', 1000);
  if (!isAuthorised) return toast('未登录授权', 1000);
  try {
    const { openid = '', nickname = '' } = await weChat.userInfo();
    nameWeChat({ pay_account: openid, fullname: nickname });
    toast('绑定微信成功，不要忘记保存信息哦', 1000);
  } catch (reason) {
    const { message, code } = reason as RuntimeFailure;
    await window.runtime?.dialogs.alert(`获取用户信息失败：${message} - ${code}`);
  }
}

const areFilled = (...texts: Signal<string>[]) => texts.every((text) => text.value.trim());

/** What the member still has to do before his account can be saved. */
function faultOf(needsCard: boolean): string {
  const incomplete = '请填写完整所有信息';
  if (type === 1 && !areFilled(bank, deposit_bank)) return incomplete;
  if (needsCard && !areFilled(idcard)) return '请填写身份证号码';
  return areFilled(pay_account, fullname) ? '' : incomplete;
}

const savePayMesg = oneAtATime(async () => {
  const needsCard = !form.answer.value?.isAutomatic;
  const fault = faultOf(needsCard);
  if (fault) return toast(fault, 1000);

  // An earlier answer may have been lost on its way: what the mall knows already is changed, and not added again.
  const known = await getPayMesg();
  const kept = (text: Signal<string>) => keptText(text.value.trim());
  const fields = {
    pay_type,
    pay_account: kept(pay_account),
    fullname: kept(fullname),
    ...(type === 1 && { bank: kept(bank), bank_code: kept(bank_code), deposit_bank: kept(deposit_bank) }),
    ...(needsCard && { idcard: kept(idcard) }),
  };
  if (known) await send('phone/payment/update_payment', { id: known.id, ...fields });
  else await sendOnce('phone/payment/add_payment', { user_id: phoneUser.value?.user_id, ...fields });
  isBound.value = true;
  toast(known ? '修改成功' : '提交成功', 1000);
});

function Binding() {
  if (!form.answer.value) return <Awaited of={form} />;
  return (
    <Form class="payout" submit={savePayMesg}>
      <h2>{titles[type]?.[1]}</h2>
      <div class="form-rows">
        {type === 1 && <BankCard />}
        {type === 2 && <WeChatName />}
        {type === 3 && (
          <>
            <Field label="账号" text={pay_account} placeholder="请填写支付宝账号" />
            <Field label="姓名" text={fullname} placeholder="请填写支付宝绑定的真实姓名" />
          </>
        )}
        {!form.answer.value.isAutomatic && (
          <Field label="身份证号" text={idcard} placeholder="请填写身份证号码" />
        )}
      </div>
      <button type="submit" class="button save" disabled={savePayMesg.isBusy.value}>
        确定
      </button>
    </Form>
  );
}

const BankCard = () => (
  <>
    <Choice label="银行" placeholder="请选择银行" text={bank.value} choose={getBankMesg} />
    <Field label="开户行" text={deposit_bank} placeholder="请输入您开户的银行" />
    <Field label="卡号" text={pay_account} placeholder="请填写银行卡号" inputMode="numeric" />
    <Field label="姓名" text={fullname} placeholder="请填写银行卡绑定的真实姓名" />
  </>
);

const WeChatName = () => (
  <Row label="昵称">
    <b class="nickname">{fullname.value || <span class="placeholder">未绑定</span>}</b>
    <button
      type="button"
      class="button soft bind"
      disabled={subPayMesg.isBusy.value}
      onClick={() => subPayMesg()}
    >
      {isBound.value ? '更换微信' : '绑定微信'}
    </button>
  </Row>
);
