import { signal } from '@preact/signals';
import {
  $_GET,
  goTo,
  isUnanswered,
  Nothing,
  phoneUser,
  ready,
  say,
  set_header,
  show,
  stored,
  toast,
  whenShown,
} from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { Price } from '../ui/goods/price';
import { oneAtATime } from '../ui/one-at-a-time';
import { DoneBefore, sendOnce } from '../ui/outcome';
import { DigitBoxes, Keypad } from '../ui/payment/keypad';
import { type AgreedDeal, lookAtDeals, tellOfSentDeal, toDeals } from './agreed-deal';
import { placing } from './market';

/**
 * The deal that the member has agreed to in the market. What an address says of one counts for nothing: a link could
 * show another price than the one that he pays.
 */
function agreed(): AgreedDeal | null {
  const deal = stored.record('marketDeal');
  const isMeant = String(deal?.id) === $_GET.id && String(deal?.number) === $_GET.number;
  return isMeant && !deal?.isSent ? deal : null;
}

const deal = signal(agreed());
const digits = signal('');

ready(() => {
  set_header('transPayment', '输入二级密码');
  if (!phoneUser.value) return;
  show(<Step />);
  tellOfSentDeal('replace');
  // He may have done it, or agreed to another one, since he was here last.
  whenShown(() => {
    if (submit.isBusy.value) return;
    deal.value = agreed();
    digits.value = '';
  });
});

const submit = oneAtATime(async (agreed: AgreedDeal) => {
  if (digits.value.length < 6) return toast('请输入正确的二级密码', 1000);
  const { id, type, number } = agreed;
  const form = { id, option: number, payPassword: digits.value };
  stored.set('marketDeal', { ...agreed, isSent: true });
  try {
    await sendOnce('phone/userOptionOrder/businessOption', form, {
      wish: true,
      look: lookAtDeals('replace'),
    });
  } catch (reason) {
    digits.value = '';
    if (reason instanceof DoneBefore) {
      stored.remove('marketDeal');
      deal.value = null;
      return;
    }
    // Once he has read here that it may be done, no other page of the market tells him so again.
    if (isUnanswered(reason)) return tellOfSentDeal('replace');
    stored.set('marketDeal', agreed);
    throw reason;
  }
  stored.remove('marketDeal');
  refreshBalances();
  await say(`${placing(type === 1 ? 2 : 1)}成功`);
  toDeals('replace');
});

function Step() {
  const agreed = deal.value;
  if (!agreed) return <NoDeal />;
  const isPurchase = agreed.type === 2;
  const isBusy = submit.isBusy.value;
  return (
    <div class="still-screen">
      <div class="deal-password">
        <p class="label">{isPurchase ? '余额支付' : '收款金额'}</p>
        <Price amount={agreed.amount} />
        <DigitBoxes of={digits} label="二级密码" />
        <button type="button" class="button" aria-busy={isBusy} onClick={() => submit(agreed)}>
          {isBusy ? '正在提交...' : isPurchase ? '确认支付' : '确定'}
        </button>
        <Keypad rows={[digits]} />
      </div>
    </div>
  );
}

const NoDeal = () => (
  <Nothing
    picture="chart-increasing"
    advice="选择一笔挂单，确认数量和金额后再输入密码"
    lead={['前往交易市场', () => goTo('pubIndex?p=transaction', 'replace')]}
  >
    请先在交易市场选择交易
  </Nothing>
);
