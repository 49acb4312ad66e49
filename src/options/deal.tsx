/*
 * Lets the member deal with an order from the market: a sheet takes the number, and the password
 * page takes over from there. `toDeal` notes the list and the order's id and opens the sheet,
 * which reads the order from that list as it is now. `submit` checks the number again, stores the
 * agreed deal and goes on. When the page is shown again, the stored deal tells whether the sheet
 * may stay open.
 */
import './deal.css';
import { computed, signal } from '@preact/signals';
import {
  drawLayer,
  goTo,
  inYuan,
  noAnswer,
  phoneUser,
  Refusal,
  ready,
  stored,
  toast,
  whenShown,
} from 'shell';
import { userInfo } from '../ui/balances/figures';
import { Form } from '../ui/forms/form';
import { NumberField } from '../ui/forms/number-field';
import { Price } from '../ui/goods/price';
import type { PagedRows } from '../ui/lists/paged-list';
import { oneAtATime } from '../ui/one-at-a-time';
import { Sheet } from '../ui/over/sheet';
import { hasPayPassword } from '../ui/payment/password-sheet';
import { HeadPicture } from '../ui/pictures/head-picture';
import { shownText } from '../ui/texts/kept-text';
import { type AgreedDeal, tellOfSentDeal } from './agreed-deal';
import { canBuy, canSell, get_userMerchantOption } from './figures';
import { answering, worthOf } from './market';
import type { MarketOrder } from './records';

/** The order that he deals with, in the list that he sees: it may change there, or be gone. */
const dealt = signal<{ of: PagedRows<MarketOrder>; id: number; selling: string } | null>(null);
/**
 * Looked up by id at each change of the list, so price and remaining number stay those of the
 * list. It is undefined once the order is gone.
 */
const order = computed(() => dealt.value?.of.rows.value.find(({ id }) => id === dealt.value?.id));
const isOpen = signal(false);
const number = signal('');
// Closes the sheet when the order drops out of the list, since there is nothing left to submit.
order.subscribe((found) => {
  if (!found) isOpen.value = false;
});

/** He has gone on to type his password. Once the deal is done there is nothing to come back to. */
let isHandedOver = false;
ready(tellOfSentDeal);
whenShown(() => {
  tellOfSentDeal();
  const deal = stored.record('marketDeal');
  // A deal that is stored but not sent means that he came back without paying: the sheet stays
  // open with his number. If it is gone or sent, the sheet closes.
  if (isHandedOver && (!deal || deal.isSent)) isOpen.value = false;
  isHandedOver = false;
});

/**
 * Type 1 is an order that the member answers by selling. `mostOf` then limits him to what he
 * holds, and otherwise to what he can buy at the price: with 50 remaining and 20 held, he can sell
 * 20.
 */
const isSale = ({ type }: MarketOrder) => type === 1;

/** The most that he can deal with of an order. */
const mostOf = (one: MarketOrder) =>
  Math.min(one.remainOptionNumber, isSale(one) ? (canSell(one.merchantId) ?? 0) : canBuy(one.unitPrice));

/** Lets the member deal with somebody's order: sell into it, or buy from it. */
export const toDeal = oneAtATime(async (of: PagedRows<MarketOrder>, one: MarketOrder, selling: string) => {
  if (one.userId === phoneUser.value?.user_id) return toast('不能跟自己做交易', 1000);
  // Has to come before the sheet opens, because `mostOf` takes an unknown holding as 0. If it
  // throws, the sheet stays closed.
  if (isSale(one)) await findHeld(one.merchantId);
  // The number outlives the sheet, so what was typed for an earlier order would otherwise stand
  // here.
  number.value = '';
  dealt.value = { of, id: one.id, selling };
  isOpen.value = true;
  drawLayer('buyToast', <DealSheet />);
});

/** Without it nobody knows how many he can sell. */
async function findHeld(merchantId: number): Promise<void> {
  // Without a merchant's id the figures are those of `userInfo`.
  const { renew, isMissing, refusal } = merchantId ? get_userMerchantOption(merchantId) : userInfo;
  await renew();
  if (isMissing.value) throw refusal.value ? new Refusal('1', refusal.value) : noAnswer();
}

function typeNumber(typed: string, most: number): void {
  number.value = typed;
  // An empty field counts as 0 and passes. With 80 as the most, 120 becomes 80, and text that is
  // no number ends there too, as NaN fails the comparison.
  if (Number(typed) <= most) return;
  number.value = String(most);
  toast(`最大可购买${most}股`, 1000);
}

const submit = oneAtATime(async () => {
  const one = order.value;
  if (!one) return;
  const [total, verb, most] = [Number(number.value), answering(one.type), mostOf(one)];
  // Comes before the check of the number: if the most is 0, anything typed is cut to 0, and asking
  // for a number would lead nowhere.
  if (most < 1) return toast(`没有可${verb}的期权数量`, 1000);
  if (total < 1) return toast(`请输入要${verb}的期权数量`, 1000);
  // Others may have dealt with the order since he typed.
  if (total > most) return typeNumber(String(total), most);
  // `one`, `total` and `most` were read before this wait, so the deal is made of the figures that
  // were checked, even if the list changes meanwhile.
  if (!(await hasPayPassword())) return;
  const { id, type, unitPrice } = one;
  const deal: AgreedDeal = { id, type, number: total, amount: inYuan(worthOf(total, unitPrice)) };
  // Stored, and marked as handed over, before leaving: on his return `whenShown` needs both to
  // decide about the sheet.
  stored.set('marketDeal', deal);
  isHandedOver = true;
  goTo(`pubIndex?p=transPayment&type=${type}&id=${id}&number=${total}&allprice=${deal.amount}`);
});

function DealSheet() {
  const one = order.value;
  return (
    <Sheet isOpen={isOpen} title={one ? `按数量${answering(one.type)}` : '交易'} class="deal-sheet">
      {one && <DealForm of={one} />}
    </Sheet>
  );
}

function DealForm({ of: one }: { of: MarketOrder }) {
  const { userName, userHead, unitPrice } = one;
  const [verb, most] = [answering(one.type), mostOf(one)];
  return (
    <Form class="deal-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <div class="seller">
          <HeadPicture src={userHead} size={40} />
          <div>
            <b class="one-line">{shownText(userName)}</b>
            <p>
              单价 <Price amount={inYuan(unitPrice)} />
            </p>
          </div>
        </div>
        <h3>按数量{verb}</h3>
        <div class="amount">
          <NumberField
            number={number}
            isWhole
            take={(text) => typeNumber(text, most)}
            aria-label={`${verb}数量`}
            placeholder="请输入数量"
          />
          股
          <button
            type="button"
            onClick={() => {
              // This can't exceed the limit, so it is set without going through `typeNumber`. If
              // the most is 0, `submit` turns it down.
              number.value = String(most);
            }}
          >
            全部{verb}
          </button>
        </div>
        <p class="most">
          最多可{verb} {most} 股
        </p>
        <div class="sums">
          <p>
            交易数量
            <span>
              <b>{Number(number.value)}</b> 股
            </span>
          </p>
          <p>
            {isSale(one) ? '实收款' : '实付款'}
            <Price amount={inYuan(worthOf(Number(number.value), unitPrice))} />
          </p>
        </div>
        <div class="do">
          <button
            type="button"
            class="button soft grey"
            onClick={() => {
              // The typed number stays until `toDeal` empties it for the next opening.
              isOpen.value = false;
            }}
          >
            取消
          </button>
          <button type="submit" class="button">
            {isSale(one) ? dealt.value?.selling : '下单'}
          </button>
        </div>
      </fieldset>
    </Form>
  );
}
