import { signal } from '@preact/signals';
import { goTo, inYuan, noAnswer, say, toast } from 'shell';
import { refreshBalances } from '../../ui/balances/figures';
import { FreeCash } from '../../ui/balances/free-cash';
import { Form } from '../../ui/forms/form';
import { AmountCard } from '../../ui/forms/value-form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { hasPayPassword, payWithPassword } from '../../ui/payment/password-sheet';
import { isInLedger } from './records';
import { isMultiple, save } from './top-up';

const number = signal('');

/** Cash is set aside for goods, one to one. */
const convert = oneAtATime(async () => {
  if (!number.value) return toast('请输入要转换的金额', 1000);
  const sum = Number(number.value);
  if (!isMultiple(sum)) return toast('输入的金额必须是500的倍数', 1000);
  if (!(await hasPayPassword())) return;
  /** One order for all tries of the password. */
  let order: Awaited<ReturnType<typeof save>> | undefined;
  const submit = async (userPaypassword: string) => {
    order ??= await save(sum, { wish: true });
    if (!order) throw noAnswer();
    const { orderNumber } = order;
    await sendOnce(
      'phone/userGoodsBalance/balancePayment',
      { orderNumber, userPaypassword },
      {
        // Who leaves before the answer and wants the same again comes with another order.
        wish: String(sum),
        find: () => isInLedger(orderNumber),
        look: {
          text: '没有收到转入结果，余额可能已经转入。请先核对明细，再决定是否重新转入。',
          lead: { name: '查看明细', follow: () => goTo('pubIndex?p=moneybag&done=recRecord') },
        },
      },
    );
  };
  const isPaid = await payWithPassword({ submit, amount: inYuan(sum), waiting: '正在转入...' }).catch(
    (reason) => {
      number.value = '';
      refreshBalances();
      throw reason;
    },
  );
  // He may have been told that there is less left than the page shows.
  if (!isPaid) return void refreshBalances();
  number.value = '';
  refreshBalances();
  await say('转入成功');
  goTo('pubIndex?p=moneybag', 'replace');
});

export const ToGoodsBalance = () => (
  <Form class="value-form" submit={convert}>
    <fieldset disabled={convert.isBusy.value}>
      <AmountCard label="转换金额" placeholder="转换金额必须是500的倍数" number={number} isWhole>
        <FreeCash label="可转余额" />
      </AmountCard>
      <button type="submit" class="button wide">
        确认
      </button>
    </fieldset>
  </Form>
);
