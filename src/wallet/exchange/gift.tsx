/*
 * Gives cash or contribution to another member. The form's fields are signals that the view fills;
 * submit checks them, waits for the rule, has the taking agreed and only then sends. Cash goes the
 * way of an ordinary transfer, contribution through the same path as a conversion.
 */
import { signal } from '@preact/signals';
import { goTo, operator, say, toast } from 'shell';
import { FreeCash } from '../../ui/balances/free-cash';
import { Form } from '../../ui/forms/form';
import { keepUnsent } from '../../ui/forms/unsent';
import { AmountCard, PayPasswordCard } from '../../ui/forms/value-form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce, type Taking } from '../../ui/outcome';
import { cash, type TransferKind } from '../../ui/transfer/kinds';
import { type Payee, PayeeCard, payeeSearch } from '../../ui/transfer/payee';
import { add_hu_zhuan_je, agreedTaking, ruleOfNow, ys_hzcs } from '../../ui/transfer/transfer';
import { Missing } from '../../ui/waiting/needed';
import { lookAtRecords } from './conversion';

/** Cash or contribution is given to another member. */
export function giftForm(kind: TransferKind) {
  // Compared by identity, so a caller has to pass the very object cash, not a copy.
  const isCash = kind === cash;
  const label = isCash ? '余额数值' : '贡献度值';
  const rule = ys_hzcs(kind);
  const payee = payeeSearch('', { none: '请输入你要赠送的账户!', own: '不能转给自己!' });
  const number = signal('');
  const password = signal('');
  // Only the account is handed over to be kept, not the sum or the password.
  keepUnsent({ account: payee.account });
  // One character that is no digit empties the whole field: 12a becomes nothing, while 1234567 is
  // cut to 123456. Writing the signal here calls this again, and it settles because the cleaned
  // text no longer changes.
  password.subscribe((typed) => {
    if (/\D/.test(typed)) toast('二级密码只能是数字', 800);
    password.value = /\D/.test(typed) ? '' : typed.slice(0, 6);
  });

  // Gives the first reason not to send, or undefined. Empty fields come first, in the order of the
  // form.
  function fault(): string | undefined {
    const fields: [string, string][] = [
      ['赠送账户', payee.account.value.trim()],
      [label, number.value],
      ['二级密码', password.value],
    ];
    const empty = fields.find(([, text]) => !text);
    if (empty) return `请输入${empty[0]}!`;
    // Undefined is a payee not checked yet; any other empty value is a check that found nobody.
    if (payee.payee.value === undefined) return '请先检测账户!';
    if (!payee.payee.value) return '赠送账户不存在!';
    if (!/^\d{6}$/.test(password.value)) return '二级密码为6位数字组成!';
    return undefined;
  }

  // Both ways get the same takes, but each has its own place to look when no answer comes: the
  // cash transfer records, or the contribution records.
  function give(to: Payee, sum: number, takes: Taking): Promise<unknown> {
    const look = () => goTo('cash?key=1');
    if (isCash)
      return add_hu_zhuan_je(cash, { payee: to, number: sum, password: password.value, look, takes });
    const form = { toUserId: to.id, number: sum, type: 31, userPaypassword: password.value };
    return sendOnce('phone/huzhuan/add_contribute', form, { wish: true, look: lookAtRecords(0), takes });
  }

  const submit = oneAtATime(async () => {
    const reason = fault();
    if (reason) return toast(reason, 1000);
    // The payee is read before the wait for the rule, so it is the one that fault has just passed,
    // even if the field changes meanwhile.
    const [to, by] = [payee.payee.value, await ruleOfNow(rule)];
    if (!by || !to) return toast('转赠规则还没有加载出来，请稍后再试', 1000);
    const sum = Number(number.value);
    const takes = await agreedTaking({ ...kind, title: '确认转赠' }, sum, by, number);
    // Without agreement nothing is sent and the fields stay filled.
    if (!takes) return;
    await give(to, sum, takes);
    // Reached only when give has succeeded; if it throws, the member's input is still there.
    for (const field of [payee.account, number, password]) field.value = '';
    await say(isCash ? '余额转出成功!' : '转赠成功');
  });
  return { label, isCash, rule, payee, number, password, submit };
}

export const Gift = ({ of }: { of: ReturnType<typeof giftForm> }) => {
  const { label, isCash, rule, payee, number, password, submit } = of;
  return (
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <p class="slogan">品质生活 · 首选{operator.brand}</p>
        <PayeeCard of={payee} label="赠送账户" placeholder="请输入对方账户" unknown="赠送账户不存在!" />
        <AmountCard label={label} sign={isCash ? '￥' : ''} number={number}>
          {isCash && <FreeCash label="可转余额" />}
          {rule.isMissing.value && <Missing of={rule} />}
        </AmountCard>
        <PayPasswordCard password={password} />
        <button type="submit" class="button wide">
          确定
        </button>
      </fieldset>
    </Form>
  );
};
