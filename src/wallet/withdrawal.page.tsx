/*
 * Takes a withdrawal request on one tab and lists earlier ones on the other. The settings decide
 * which kinds of account may be chosen, and a request goes out once `fault` finds nothing. The
 * records are reloaded however the sending ends; after a success the form is emptied and the
 * records are opened. Amount, password and account are signals outside the components, so they
 * outlast a change of tab.
 */
import { signal } from '@preact/signals';
import { $_GET, goTo, inYuan, isApp, phoneUser, ready, say, set_header, show, toast, whenShown } from 'shell';
import { fromBalance, refreshBalances } from '../ui/balances/figures';
import { FreeCash } from '../ui/balances/free-cash';
import type { Line } from '../ui/balances/ledgers';
import { linesOf, Movements } from '../ui/balances/movements';
import { chooseOne } from '../ui/forms/choose-one';
import { Form } from '../ui/forms/form';
import { AmountCard, PayPasswordCard, payPasswordFault } from '../ui/forms/value-form';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { Tabs } from '../ui/lists/tabs';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { inform } from '../ui/over/dialog';
import { remembered } from '../ui/remembered';
import { shownText } from '../ui/texts/kept-text';
import { Missing, needed } from '../ui/waiting/needed';
import { find_cashSetting, find_payment, type PayoutAccount, payFun } from './payout';

const names = ['用户提现', '提现记录'];
/**
 * A missing `key` parses to NaN, which is not 1, so the form is the tab to begin with.
 */
const tab = remembered('tab', Number.parseInt($_GET.key ?? '', 10) === 1 ? 1 : 0);

const settings = needed(find_cashSetting);
const number = signal('');
const password = signal('');
const account = signal<PayoutAccount | null>(null);

interface Payout {
  state: number;
  pay_type: number;
  create_time: number;
  number: number;
}

const orderStateFun: Record<number, string | undefined> = {
  1: '审核成功',
  2: '待审核',
  3: '已取消',
  4: '审核失败',
};

/**
 * `submit` sends its requests as type 80, one of the four that are asked for here.
 */
const load = byOffset<Payout>('phone/withdraw/find_withdraw', () => ({ type: '77,78,79,80' }));
/**
 * Turns a request into a line for the shared list. State 2 reads 待审核, as after `submit`; a state
 * outside the table reads 处理中, and an unknown way of payment 其他. The minus sign is added here.
 */
const read = ({ state, pay_type, create_time, number }: Payout): Line => ({
  time: create_time,
  title: '余额提现',
  note: `(${orderStateFun[state] ?? '处理中'})`,
  amount: `-${inYuan(number)}`,
  rest: ['提现方式：', payFun[pay_type] ?? '其他'],
});
const records = pagedRows(linesOf(load, read));

ready(() => {
  // The subscription runs at once as well, so the title is set on opening and even without a
  // member.
  tab.subscribe((place) => set_header('withdrawal', names[place] ?? ''));
  if (!phoneUser.value) return;
  show(<Withdrawal />);
  settings.ask();
  refreshBalances();
  whenShown(() => {
    refreshBalances();
    records.reload();
    checkChosen();
  });
});

/** The accounts that can be paid out to from here. In the app and in a browser WeChat knows the member by other names. */
async function findAccounts(): Promise<PayoutAccount[]> {
  const kinds = settings.answer.value?.kinds ?? [];
  // The kind left out here belongs to the other surroundings: 2 in the app, 4 in a browser.
  const elsewhere = isApp() ? 2 : 4;
  const accounts = await find_payment();
  return accounts.filter(({ pay_type }) => {
    const kind = Number(pay_type);
    // The settings are searched for 2 on behalf of both WeChat kinds. If they allow '2', a browser
    // keeps an account of kind 2 and the app one of kind 4. Without settings `kinds` is empty and
    // no account passes.
    return kind !== elsewhere && kinds.includes(String(kind === 4 ? 2 : kind));
  });
}

const checkPayaccount = oneAtATime(async () => {
  // The settings may have failed on opening, so they get another try here. The second check is
  // needed because asking can end without an answer.
  if (!settings.answer.value) await settings.ask();
  if (!settings.answer.value) return toast('提现设置加载失败，请稍后再试', 1000);
  const accounts = await findAccounts();
  if (!accounts.length)
    return inform('还没有可以提现的账户，请先绑定。', { name: '去绑定', follow: () => goTo('bindInfo') });
  const place = await chooseOne(
    '请选择提现账户',
    accounts.map(({ pay_type }) => payFun[pay_type] ?? '其他'),
  );
  // Place and account match because the names were listed in the same order. A choice called off
  // gives no place, and index -1 finds nothing; `??` lets place 0, the first account, through.
  const chosen = accounts[place ?? -1];
  if (!chosen) return;
  // Unless payouts are automatic, the account must carry an identity number; one without it is not
  // taken over, and an earlier choice stays.
  if (!settings.answer.value.isAutomatic && !chosen.idcard)
    return toast(`请先补全${payFun[chosen.pay_type]}提现信息，身份证号不能为空！`, 1500);
  account.value = chosen;
});

/** He may have changed the chosen account on another page. */
async function checkChosen(): Promise<void> {
  if (!account.value) return;
  // A new request brings new objects, so they are compared as text. One changed field, or an
  // account that is gone, drops the choice.
  const before = JSON.stringify(account.value);
  // A failed request proves nothing about the account, so the choice stays.
  const accounts = await find_payment().catch(() => null);
  if (accounts && !accounts.some((one) => JSON.stringify(one) === before)) account.value = null;
}

/**
 * Gives the first fault from the top of the form downwards, so the member is told of one at a
 * time.
 */
function fault(): string | undefined {
  if (!number.value.trim()) return '请输入提现金额';
  // Put as `!(… > 0)` so that NaN fails too: 'abc', '-5' and '0' are all refused, '0.5' passes.
  if (!(Number(number.value) > 0)) return '提现金额不能为0、负数、非数字';
  if (!account.value) return '请选择提现账户';
  return payPasswordFault(password.value);
}

/**
 * Checks, sends, reports and then clears. If the sending is rejected, nothing after it runs, and
 * the entries stay in the form.
 */
const submit = oneAtATime(async () => {
  const reason = fault();
  if (reason) return toast(reason, 1000);
  const { user_account, user_id, user_name, user_phone } = phoneUser.value ?? {};
  const { pay_account, pay_type } = account.value ?? {};
  const sum = Number(number.value);
  const form = {
    user_account,
    user_id,
    user_name,
    user_phone,
    source_user_account: pay_account,
    source_user_id: user_id,
    source_name: user_name,
    create_id: user_id,
    create_name: user_name,
    type: 80,
    state: 2,
    pay_type,
    je_jf_type: 1,
    number: sum,
    user_paypassword: password.value,
  };
  // For a request whose outcome is unknown: it may have been entered already, so the member is led
  // to the records before he tries again.
  const look = {
    text: '没有收到提现结果，申请可能已经提交。请先核对提现记录，再决定是否重新申请。',
    lead: { name: '查看提现记录', follow: showRecords },
  };
  const takes = fromBalance('user_balance', sum, number);
  // He learns what became of it before the list of records has come.
  await sendOnce('phone/withdraw/add_withdraw', form, { wish: true, look, takes }).finally(() => {
    // The braces matter: `finally` would wait for a returned promise and hold up the message until
    // the list had come.
    records.reload();
  });
  await say('提现申请成功,正在审核中~');
  number.value = '';
  password.value = '';
  account.value = null;
  showRecords();
});

function showRecords(): void {
  tab.value = 1;
}

const Withdrawal = () => (
  <div class="still-screen">
    <Tabs names={names} current={tab} page={(place) => (place ? <Records /> : <Operation />)} />
  </div>
);

/**
 * The fieldset is disabled while a request is under way, which keeps its entries from being
 * changed before the outcome is known. Pulling down renews the settings as well as the balances,
 * so the permitted kinds and the tip can change with it.
 */
const Operation = () => (
  <PullDown refresh={() => Promise.all([settings.ask(), refreshBalances()])}>
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <AmountCard label="提现金额" number={number}>
          <FreeCash label="可提现余额" />
        </AmountCard>
        <section class="value-card">
          <label>
            <span>提现账户</span>
            <button type="button" class="payout-account go" onClick={checkPayaccount}>
              {account.value ? (
                `您选择的是${payFun[account.value.pay_type]}提现`
              ) : (
                <span class="placeholder">选择提现账户</span>
              )}
            </button>
          </label>
          {account.value && <Chosen of={account.value} />}
          {settings.isMissing.value && <Missing of={settings} />}
        </section>
        <PayPasswordCard password={password} />
        <button type="submit" class="button wide">
          确定
        </button>
      </fieldset>
      {settings.answer.value?.tip && <p class="notice">{settings.answer.value.tip}</p>}
    </Form>
  </PullDown>
);

function Chosen({ of }: { of: PayoutAccount }) {
  const { pay_account, fullname, bank, deposit_bank } = of;
  // Kind 1 shows the bank details and kind 3 the account with its name. The remaining kinds have
  // no entry and show `fullname` as a nickname.
  const kinds: Record<number, [string, string | undefined][]> = {
    1: [
      ['银行：', bank],
      ['开户行：', deposit_bank],
      ['卡号：', pay_account],
      ['姓名：', fullname],
    ],
    3: [
      ['账号：', pay_account],
      ['姓名：', fullname],
    ],
  };
  const lines = kinds[of.pay_type] ?? [['昵称：', fullname]];
  return (
    <div class="seen">
      <div>
        {lines.map(([name, text]) => (
          <p key={name}>
            {name}
            {shownText(text)}
          </p>
        ))}
        <p class="reminder">请确认提现账户无误后在申请提现！</p>
      </div>
    </div>
  );
}

const Records = () => <Movements of={records} empty="暂无提现记录哦~" end="没有提现记录了" />;
