/*
 * Tells the shopper whether the order named in the address has been paid, and lists offers he may
 * like below. That number feeds both the check and the question for the offers. The state that the
 * check reaches picks the list of orders he can go on to.
 */
import { $_GET, decoded, phoneUser, ready, set_header, show } from 'shell';
import { byPage, PagedList, pagedRows } from '../ui/lists/paged-list';
import { showEnd } from '../ui/payment/open-orders';
import { OfficialAccount, PaymentResult, paymentCheck } from '../ui/payment/result';
import { RuledHeading } from '../ui/texts/ruled-heading';
import './alliance';
import { OfferRow } from './offer-row';
import { isPaid, listOfPaid, toOrders } from './orders';
import type { ListedOffer } from './records';

/** The order that was paid; what the address says of the sum proves nothing. */
const orderNumber = decoded($_GET.out_trade_no);
/**
 * Without an order number there is nothing to look up, so the check gets no finder and the result
 * may not ask again.
 */
const payment = paymentCheck(orderNumber ? findPaid : undefined);

async function findPaid(): Promise<boolean> {
  const paid = await isPaid(orderNumber);
  // He reads it here. Whoever pays the same merchant again, however soon, means another payment.
  if (paid) showEnd(orderNumber);
  return paid;
}

/**
 * Only type '2' leads a paid order to 'complete'; every other type, a missing one too, leads to
 * 'unused'.
 */
const lists = {
  asking: 'all',
  paid: listOfPaid($_GET.type !== '2'),
  unpaid: 'unpaid',
  unknown: 'all',
} as const;

const liked = pagedRows(byPage<ListedOffer>('alliancesProduct/guessLike', () => ({ orderNumber })));

ready(() => {
  if (!phoneUser.value) return;
  set_header('payResult', '');
  show(<Result />);
  payment.check();
});

const Result = () => (
  <div class="alliance-result">
    <PaymentResult of={payment} canAsk={Boolean(orderNumber)} toOrders={(state) => toOrders(lists[state])} />
    <OfficialAccount />
    <RuledHeading>您可能喜欢</RuledHeading>
    <PagedList
      of={liked}
      class="offer-rows"
      outline="rows"
      empty={<p class="paged-list-foot">暂无推荐产品</p>}
      end="没有更多的了"
      row={(offer) => <OfferRow key={offer.id} of={offer} />}
    />
  </div>
);
