/*
 * Lets a member give part of a balance to another member, and lists what he gave and got before.
 * `transferOf` builds the signals that the form and the records share, and its `submit` leads a
 * gift through its steps: check the fields, fetch the rule again, check the sum against it, ask
 * for consent, send, and then reload the records. The cost shown while typing and the cost agreed
 * to both come from `costOf`, so they differ only if the rule has changed in between.
 */
import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { inYuan, noAnswer, phoneUser, say, send, toast, whole } from 'shell';
import { fromBalance, held, refreshBalances, userInfo } from '../balances/figures';
import { FreeCash } from '../balances/free-cash';
import type { Line } from '../balances/ledgers';
import { linesOf, Movements } from '../balances/movements';
import { Form } from '../forms/form';
import { keepUnsent } from '../forms/unsent';
import { AmountCard, PayPasswordCard, payPasswordFault } from '../forms/value-form';
import { byOffset, type PagedRows, pagedRows } from '../lists/paged-list';
import { PullDown } from '../lists/pull-down';
import { oneAtATime } from '../one-at-a-time';
import { sendOnce, type Taking } from '../outcome';
import { confirm } from '../over/dialog';
import { Missing, type Needed, needed } from '../waiting/needed';
import { costOf, type TransferKind, type TransferRule, transferRuleCheck } from './kinds';
import { type Payee, PayeeCard, payeeSearch } from './payee';

/**
 * Taken as it stands, this rule allows no sum: its negative bounds close the range, and "-1"
 * leaves the list empty.
 */
const blankRule: TransferRule = {
  hz_multiple: 0,
  zd_number: -1,
  zg_number: -1,
  wkh_number: '-1',
  hz_money: 0,
  remark: '',
};

/** What the mall allows and charges when members give each other of this balance. */
export const ys_hzcs = ({ je_jf_type }: TransferKind): Needed<TransferRule> =>
  needed(async () => {
    const sent = await send<TransferRule | null>('phone/huzhuan/yzhzcs', { je_jf_type });
    // Thrown so that `needed` counts the rule as missing. A null returned from here would clear
    // `isMissing` and leave no rule to read.
    if (!sent) throw noAnswer();
    return whole(blankRule, sent);
  });

/** The rule of now: a member agrees to what is charged then, and not when the page was opened. None if it doesn't come. */
export async function ruleOfNow(rule: Needed<TransferRule>): Promise<TransferRule | null> {
  await rule.renew();
  // After a failure `answer` still holds the earlier rule, so `isMissing` has to be looked at
  // first; else he would agree to old charges.
  return rule.isMissing.value ? null : rule.answer.value;
}

interface Sent {
  payee: Payee;
  number: number;
  password: string;
  /** Leads to where the member sees whether it has gone through. */
  look: () => void;
  /**
   * What `agreedTaking` gave back for this same gift.
   */
  takes: Taking;
}

/** Sends what the member has agreed to. */
export function add_hu_zhuan_je(
  { je_jf_type, word }: TransferKind,
  { payee, number, password, look, takes }: Sent,
): Promise<unknown> {
  const { user_account, user_id, user_name, user_phone } = phoneUser.value ?? {};
  const form = {
    user_account,
    user_id,
    user_name,
    user_phone,
    user_paypassword: password,
    number,
    type: 60,
    je_jf_type,
    source_user_account: payee.user_account,
    source_user_id: payee.id,
    source_user_name: payee.user_name,
    source_user_star: payee.star,
  };
  return sendOnce('phone/huzhuan/add_hu_zhuan_je', form, {
    // Anybody may change his name or his level between two tries.
    wish: `${je_jf_type} ${payee.id} ${number}`,
    takes,
    look: {
      text: `没有收到转账结果，${word}可能已经转出。请先核对记录，再决定是否重新转账。`,
      lead: { name: '查看记录', follow: look },
    },
  });
}

/** Asks the member once more, with what it costs him. */
export function agreeTo(kind: TransferKind, number: number, { hz_money }: TransferRule): Promise<boolean> {
  // 100 of cash at 5% asks for 105 and names a fee of 5. 100 of contribution at 2% asks for 100,
  // with a fee of 2 inside it.
  const { fee, total } = costOf(kind, number, { hz_money });
  return confirm(
    <div class="sum-question">
      <h2>{kind.title}</h2>
      <strong>{kind.written(total)}</strong>
      <p>
        转出需扣{hz_money}%手续费, 其中{kind.written(fee)}为手续费（明细见{kind.word}）
      </p>
    </div>,
  );
}

/** What a gift takes from the balance, once the rule allows the sum and the member has agreed. Else nothing is sent. */
export async function agreedTaking(
  kind: TransferKind,
  sum: number,
  rule: TransferRule,
  field: Signal<string>,
): Promise<Taking | undefined> {
  const refusal = transferRuleCheck(rule, sum, kind.word);
  if (refusal) toast(refusal, 3000);
  // A refused sum ends here before the question is put, so nobody agrees to what the rule forbids.
  if (refusal || !(await agreeTo(kind, sum, rule))) return undefined;
  // The whole cost counts, not the sum typed: 100 of cash at 5% takes 105.
  return fromBalance(kind.figure, costOf(kind, sum, rule).total, field);
}

/**
 * An amount without the currency sign. For balances other than cash, one that is not known yet
 * shows as "--", while 0 stays 0.
 */
const plain = ({ figure }: TransferKind, amount?: number) =>
  figure === 'user_balance' ? inYuan(amount) : (amount ?? '--');

interface TransferRecord {
  create_time: number;
  /** 1: it came in. */
  zf_type: number;
  other_account: string;
  number: number;
}

/** A member gives another one of a balance: the state of the form, and what he gave and was given before. */
export interface Transfer {
  kind: TransferKind;
  number: Signal<string>;
  password: Signal<string>;
  payee: ReturnType<typeof payeeSearch>;
  rule: Needed<TransferRule>;
  submit: ReturnType<typeof oneAtATime>;
  /** What he has agreed to is on its way. */
  isSending: ReadonlySignal<boolean>;
  records: PagedRows<Line>;
  /** For whoever comes back: others may have sent him something meanwhile. */
  renew: () => void;
}

/**
 *     const transfer = transferOf(cash, { showRecords: () => { tab.value = 1; } });
 *     …
 *     <TransferForm of={transfer} />
 *     <TransferRecords of={transfer} />
 */
export function transferOf(
  kind: TransferKind,
  { account = '', showRecords }: { account?: string; showRecords: () => void },
): Transfer {
  const { je_jf_type, word, figure } = kind;
  const number = signal('');
  const password = signal('');
  const payee = payeeSearch(account);
  const rule = ys_hzcs(kind);
  const isSending = signal(false);
  // Just the account is handed over here, not the sum or the password.
  keepUnsent({ account: payee.account });

  // The fields come from a function, so the member's id is read when that is called and not when
  // the form is made. The `type` is the one that `add_hu_zhuan_je` sends.
  const load = byOffset<TransferRecord>('phone/huzhuan/find_hu_zhuan', () => ({
    user_id: phoneUser.value?.user_id,
    type: 60,
    je_jf_type,
  }));
  const read = ({ create_time, zf_type, other_account, number }: TransferRecord): Line => {
    // Holds for 1 as a number or as text; whatever else comes is shown as given away. 20 red
    // packets given read "红包转出" and "-20".
    const isIncome = Number(zf_type) === 1;
    return {
      time: create_time,
      title: word + (isIncome ? '转入' : '转出'),
      amount: (isIncome ? '+' : '-') + plain(kind, number),
      rest: [isIncome ? '来源：会员' : '转出：会员', other_account],
    };
  };
  const records = pagedRows(linesOf(load, read));

  /** Why it can't be sent as it stands. */
  function fault(): string | undefined {
    // An empty field counts as 0 and other text as NaN, so both stop here. Range and multiple are
    // left to `transferRuleCheck`.
    if (!Number(number.value)) return `请输入转出${word}!`;
    if (!payee.account.value.trim()) return '请输入转出账号!';
    // Undefined means not checked, or changed since the check; null means that nobody has the
    // account. The next line would take both for null, so this one must come first.
    if (payee.payee.value === undefined) return '请先检测转出账号是否存在!';
    if (!payee.payee.value) return '该转出账号不存在，请重新输入!';
    const passwordFault = payPasswordFault(password.value);
    if (passwordFault) return `${passwordFault}!`;
    const known = phoneUser.value?.[figure];
    // While the balance is not known, the bound is left out.
    if (kind.isBounded && known !== undefined && Number(number.value) > held(figure))
      return `转出${word}不能大于你的${word}余额(${known})!`;
    return undefined;
  }

  const submit = oneAtATime(async () => {
    const reason = fault();
    if (reason) return toast(reason, 3000);
    // Payee and sum are read before the wait for the rule, so the question and the sending speak
    // of the same two values.
    const [to, sum, by] = [payee.payee.value, Number(number.value), await ruleOfNow(rule)];
    if (!by) return toast('转账规则还没有加载出来，请稍后再试', 3000);
    const takes = await agreedTaking(kind, sum, by, number);
    // `fault` has already refused a missing payee. Without `takes` the rule has refused, or he has
    // said no, and the form stays as it was.
    if (!to || !takes) return;
    isSending.value = true;
    try {
      const sent = { payee: to, number: sum, password: password.value, look: showRecords, takes };
      await add_hu_zhuan_je(kind, sent);
    } finally {
      // Also after a failure, since the transfer may have gone through although no result came. An
      // error then skips the lines below, so what he typed is kept.
      isSending.value = false;
      records.reload();
    }
    await say(`${word}转出成功!`);
    number.value = '';
    password.value = '';
    // This takes the payee away too, as the answer that `payeeSearch` keeps belongs to another
    // text.
    payee.account.value = '';
    showRecords();
  });

  const renew = () => {
    refreshBalances();
    records.reload();
  };
  return { kind, number, password, payee, rule, submit, isSending, records, renew };
}

/**
 * The fields are locked for as long as `submit` runs, questions included; the button's words
 * change just while the gift is being sent. Pulling down asks for the rule.
 */
export const TransferForm = ({ of }: { of: Transfer }) => {
  const { kind, number, password, payee, rule, submit, isSending } = of;
  return (
    <PullDown refresh={rule.ask}>
      <Form class="value-form" submit={submit}>
        <fieldset disabled={submit.isBusy.value}>
          <AmountCard
            label={`转出${kind.word}`}
            sign={kind.figure === 'user_balance' ? '￥' : ''}
            number={number}
            isWhole
          >
            {kind.figure === 'user_balance' && <FreeCash label="可转余额" />}
            <Cost of={of} />
          </AmountCard>
          <PayeeCard of={payee} label="转出账号" unknown="未检测到该账号，请重新输入" />
          <PayPasswordCard password={password} />
          <button type="submit" class="button wide">
            {isSending.value ? sendingText(kind) : '确定'}
          </button>
        </fieldset>
        {rule.answer.value?.remark && <p class="notice">{rule.answer.value.remark}</p>}
      </Form>
    </PullDown>
  );
};

const sendingText = ({ figure, word }: TransferKind) =>
  figure === 'user_balance' ? '转账中，请稍等...' : `${word}转账中`;

/** What it will cost, as one types. */
function Cost({ of: { kind, number, rule } }: { of: Transfer }) {
  // An earlier rule goes on being used here even if a later question failed, whereas `submit` then
  // stops. The notice with its retry appears when there has been no rule at all.
  const known = rule.answer.value;
  if (!known) return rule.isMissing.value ? <Missing of={rule} /> : null;
  const sum = Number(number.value);
  if (!sum) return null;
  const { fee, total } = costOf(kind, sum, known);
  return (
    <p class="follows">
      转出需扣{known.hz_money}%手续费, 其中{kind.written(fee)}为手续费
      <b>{kind.written(total)}</b>
    </p>
  );
}

/**
 * The refresh ends once both the records and the balance have been asked for, so the list and the
 * amount left above it are renewed together.
 */
export const TransferRecords = ({ of: { kind, records } }: { of: Transfer }) => (
  <Movements
    of={records}
    refresh={() => Promise.all([records.reload(), refreshBalances()])}
    empty="暂无互转记录哦~"
    end="已经显示全部信息了"
  >
    <p class="balance-left">
      剩余{kind.word} ：<b>{plain(kind, phoneUser.value?.[kind.figure])}</b>
    </p>
    {userInfo.isMissing.value && <Missing of={userInfo} />}
  </Movements>
);
