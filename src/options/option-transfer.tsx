import './option-transfer.css';
import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { phoneUser, say, toast } from 'shell';
import { fromBalance, userInfo } from '../ui/balances/figures';
import type { Line } from '../ui/balances/ledgers';
import { Movements } from '../ui/balances/movements';
import { Form } from '../ui/forms/form';
import { keepUnsent } from '../ui/forms/unsent';
import { AmountCard } from '../ui/forms/value-form';
import { byOffset, byPage, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { Tabs } from '../ui/lists/tabs';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { hasPayPassword, payWithPassword } from '../ui/payment/password-sheet';
import { shownText } from '../ui/texts/kept-text';
import { costOf, options, transferRuleCheck } from '../ui/transfer/kinds';
import { type Payee, PayeeCard, payeeSearch } from '../ui/transfer/payee';
import { add_hu_zhuan_je, agreeTo, ruleOfNow, ys_hzcs } from '../ui/transfer/transfer';
import { Missing } from '../ui/waiting/needed';
import { fromHeld, get_userMerchantOption, heldOf, refreshHeld } from './figures';
import { typedNumber } from './market';
import type { Option, OptionRecord } from './records';

/** What a page says in its own words. */
interface Phrases {
  /** What the fields are called, what stands in them while they are empty, and what is said of an empty one. */
  account: string;
  whichAccount: string;
  noAccount: string;
  number: string;
  whichNumber: string;
  noNumber: string;
  tooMany: (held: number) => string;
  send: string;
  /** The form, what went, and what came. */
  tabs: [string, string, string];
  noRecords: (direction: 1 | 2) => string;
}

/** A member sends another one options: the state of the form, and what he has sent and got before. */
export interface OptionTransfer {
  option: ReadonlySignal<Option>;
  phrases: Phrases;
  tab: Signal<number>;
  number: Signal<string>;
  payee: ReturnType<typeof payeeSearch>;
  submit: ReturnType<typeof oneAtATime>;
  /** Asks for all that the form needs to know of the option, or for the records in sight. */
  refresh: () => Promise<unknown>;
  /** What went (2) or came (1) of the option that is chosen. */
  recordsOf: (direction: 1 | 2) => PagedRows<Line>;
}

/** What the mall allows and charges where the platform's own options go. Merchants' options go as they are. */
const platformRule = ys_hzcs(options);

export function optionTransfer(
  option: ReadonlySignal<Option>,
  { phrases, tab = signal(0) }: { phrases: Phrases; tab?: Signal<number> },
): OptionTransfer {
  const number = signal('');
  const payee = payeeSearch('', { none: phrases.noAccount, own: '不能转给自己' });
  // The page may have another transfer beside this one.
  keepUnsent({ account: payee.account }, { of: 'options' });

  // One list for each option and direction, so that no record ever stands under another option's name.
  const lists = new Map<string, PagedRows<Line>>();
  const recordsOf = (direction: 1 | 2): PagedRows<Line> => {
    const { merchantId } = option.value;
    const key = `${merchantId} ${direction}`;
    const list = lists.get(key) ?? transferRecords(merchantId, direction);
    lists.set(key, list);
    return list;
  };

  function fault(sum: number, held: number | undefined): string | undefined {
    const account = payee.account.value.trim();
    if (!account) return phrases.noAccount;
    if (account === phoneUser.value?.user_account) return '不能转给自己';
    if (!number.value.trim()) return phrases.noNumber;
    if (!sum) return '请输入正确的期权值';
    if (held === undefined) return '剩余期权值还没有加载出来，请稍后再试';
    return sum > held ? phrases.tooMany(held) : undefined;
  }

  const submit = oneAtATime(async () => {
    const { merchantId, merchantName } = option.value;
    const typed = number.value;
    const sum = typedNumber(typed) ?? 0;
    const reason = fault(sum, heldOf(merchantId));
    if (reason) return toast(reason, 1500);
    const isLeft = () => option.value.merchantId !== merchantId || number.value !== typed;
    if (!payee.payee.value) await payee.check();
    if (isLeft()) return;
    const to = payee.payee.value;
    if (!to) return toast('该账号不存在，请核查后重新输入', 1500);

    const look = () => {
      tab.value = 1;
    };
    const wanted: Wanted = {
      merchantId,
      number: sum,
      to,
      field: number,
      look,
      detail: `${merchantName} ${sum} 股，转给${shownText(to.user_name)}`,
      isLeft,
    };
    try {
      if (!(await (merchantId ? sendMerchantOptions(wanted) : sendPlatformOptions(wanted)))) return;
    } finally {
      recordsOf(2).reload();
    }
    payee.account.value = '';
    number.value = '';
    await say('转出成功');
  });

  const refresh = () => {
    const { merchantId } = option.value;
    const records = tab.value && recordsOf(tab.value === 1 ? 2 : 1).reload();
    return Promise.all([refreshHeld(merchantId), !merchantId && platformRule.ask(), records]);
  };
  return { option, phrases, tab, number, payee, submit, refresh, recordsOf };
}

interface Wanted {
  merchantId: number;
  number: number;
  to: Payee;
  /** Is emptied once the options may have gone. */
  field: Signal<string>;
  /** Leads to where the member sees whether they have gone. */
  look: () => void;
  /** What the password is for. */
  detail: string;
  /** The member has gone back meanwhile, and may look at another option: nothing of this form is to come up there. */
  isLeft: () => boolean;
}

/** Asks for the payment password, and sends with it. Resolves with whether the member has typed it. */
async function withPassword(
  { detail, isLeft }: Wanted,
  submit: (password: string) => Promise<unknown>,
): Promise<boolean> {
  if (!(await hasPayPassword()) || isLeft()) return false;
  return payWithPassword({ title: '输入支付密码', detail, submit });
}

function sendMerchantOptions(wanted: Wanted): Promise<boolean> {
  const { merchantId, number, to, field, look } = wanted;
  const form = { option: number, merchantId, userAccount: to.user_account };
  const doubt = {
    wish: true,
    takes: fromHeld(merchantId, number, field),
    look: {
      text: '没有收到转账结果，期权可能已经转出。请先核对记录，再决定是否重新转账。',
      lead: { name: '查看记录', follow: look },
    },
  } as const;
  return withPassword(wanted, (userPaypassword) =>
    sendOnce('phone/userMerchantOption/interconv', { ...form, userPaypassword }, doubt),
  );
}

/** These cost a fee, so that the member is asked once more before he types his password. */
async function sendPlatformOptions(wanted: Wanted): Promise<boolean> {
  const { number, to, field, look } = wanted;
  const rule = await ruleOfNow(platformRule);
  if (wanted.isLeft()) return false;
  if (!rule) return tellWhyNot('转账规则还没有加载出来，请稍后再试');
  const refusal = transferRuleCheck(rule, number, options.word);
  if (refusal) return tellWhyNot(refusal);
  if (rule.hz_money > 0 && !(await agreeTo(options, number, rule))) return false;
  const { total } = costOf(options, number, rule);
  const takes = fromBalance(options.figure, total, field);
  return withPassword(wanted, (password) =>
    add_hu_zhuan_je(options, { payee: to, number, password, look, takes }),
  );
}

function tellWhyNot(reason: string): false {
  toast(reason, 3000);
  return false;
}

interface PlatformRecord {
  create_time: number;
  other_account: string;
  number: number;
}

function transferRecords(merchantId: number, direction: 1 | 2): PagedRows<Line> {
  const title = direction === 1 ? '转入' : '转出';
  const line = (time: number, account: string | undefined, amount: string): Line => ({
    time,
    title,
    amount,
    rest: ['对方账户', account ?? '--'],
  });
  if (merchantId) {
    const question = { merchantId, optionTypes: direction === 1 ? 21 : 22 };
    const load = byPage<OptionRecord>('phone/merchantOptionRecode/page', () => question);
    return pagedRows(async (from, count) =>
      ((await load(from, count)) ?? []).map(({ createTime, toorsoUserAccount, option }) =>
        line(createTime, toorsoUserAccount, signedOption(option)),
      ),
    );
  }
  const load = byOffset<PlatformRecord>('phone/huzhuan/find_hu_zhuan', () => ({
    user_id: phoneUser.value?.user_id,
    type: 60,
    je_jf_type: options.je_jf_type,
    zf_type: direction,
  }));
  return pagedRows(async (from, count) =>
    ((await load(from, count)) ?? []).map(({ create_time, other_account, number }) =>
      line(create_time, other_account, `${direction === 1 ? '+' : '-'}${number}`),
    ),
  );
}

export const signedOption = (option: number) => (option > 0 ? `+${option}` : String(option));

/** The form beside the records. Whoever may choose another option taps its name. */
export const OptionTransferTabs = ({ of, choose }: { of: OptionTransfer; choose?: () => void }) => (
  <div class="still-part option-transfer">
    <Tabs
      names={of.phrases.tabs}
      current={of.tab}
      page={(place) =>
        place ? <Records of={of} direction={place === 1 ? 2 : 1} /> : <TransferForm of={of} choose={choose} />
      }
    />
  </div>
);

function TransferForm({ of, choose }: { of: OptionTransfer; choose?: () => void }) {
  const { option, phrases, number, payee, submit, refresh } = of;
  const { merchantId, merchantName } = option.value;
  const needs = merchantId ? [get_userMerchantOption(merchantId)] : [userInfo, platformRule];
  const lacking = needs.find(({ isMissing }) => isMissing.value);
  return (
    <PullDown refresh={refresh}>
      <Form class="value-form" submit={submit}>
        <fieldset disabled={submit.isBusy.value}>
          {choose && (
            <section class="value-card">
              <p class="transferred-option">
                从<b>我的账户</b>
              </p>
              <button type="button" class="transferred-option go" onClick={choose}>
                商家选择<b class="one-line">{merchantName}</b>
              </button>
            </section>
          )}
          <AmountCard label={phrases.number} placeholder={phrases.whichNumber} sign="" number={number}>
            <p class="follows">
              最多可转<b>{heldOf(merchantId) ?? '--'}</b>
            </p>
            {lacking && <Missing of={lacking} />}
          </AmountCard>
          <PayeeCard
            of={payee}
            label={phrases.account}
            placeholder={phrases.whichAccount}
            unknown="该账号不存在，请核查后重新输入"
          />
          <button type="submit" class="button wide" aria-busy={submit.isBusy.value}>
            {phrases.send}
          </button>
        </fieldset>
      </Form>
    </PullDown>
  );
}

function Records({ of, direction }: { of: OptionTransfer; direction: 1 | 2 }) {
  const list = of.recordsOf(direction);
  return (
    <Movements
      key={of.option.value.merchantId}
      of={list}
      empty={of.phrases.noRecords(direction)}
      end="没有更多了"
    />
  );
}
