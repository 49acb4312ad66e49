import { signal } from '@preact/signals';
import { memberDiscount, whenShown } from 'shell';
import { totalInOtherWay } from '../../checkout/pricing';
import { Price } from '../../ui/goods/price';
import { oneAtATime } from '../../ui/one-at-a-time';
import { Sheet } from '../../ui/over/sheet';
import { amountFor, pay, paymentText } from '../../ui/payment/pay';
import { WayList } from '../../ui/payment/way-list';
import { findWays, type Way, type Ways, wayOfOrder } from '../../ui/payment/ways';
import type { Order } from '../records';

interface Unpaid extends Ways {
  order: Order;
}

const unpaid = signal<Unpaid | null>(null);
const way = signal<Way | undefined>(undefined);
const isOpen = signal(false);

/** The order that the member wants to pay, while its ways are on their way. */
let wanted: Order | undefined;

/** Lets the member pay an order that he has placed earlier. */
export async function toPayMent(order: Order): Promise<void> {
  wanted = order;
  unpaid.value = null;
  isOpen.value = true;
  try {
    const ways = await findWays({ products: order.order_product.map(({ product_id }) => product_id) });
    if (wanted !== order) return;
    way.value = wayOfOrder(ways.offered, order.advance_pay);
    unpaid.value = { ...ways, order };
  } catch (reason) {
    if (wanted !== order || !isOpen.value) return;
    isOpen.value = false;
    throw reason;
  }
}

// Whoever comes back from a payment finds his orders, which tell whether it went through.
whenShown(() => {
  isOpen.value = false;
});

/** What the order costs in a way. It was placed at the prices of another one, perhaps. */
function totalIn(chosen: Way, { order, prices }: Unpaid): number {
  const { total_amount, advance_pay, order_product: lines } = order;
  const isOwn = chosen.dict_code === Number(advance_pay);
  const total = isOwn
    ? Number(total_amount)
    : totalInOtherWay({ total_amount, lines }, [advance_pay, chosen.dict_code], prices, memberDiscount.value);
  return amountFor(chosen, total);
}

const immediatelyPayment = oneAtATime(async (chosen: Way, what: Unpaid, update: () => void) => {
  const amount = totalIn(chosen, what);
  const lines = what.order.order_product;
  const pieces = lines.reduce((sum, { product_number }) => sum + Number(product_number), 0);
  await pay(chosen, {
    orders: [{ ...what.order, total_amount: amount }],
    amount,
    subject: paymentText(lines[0]?.product_name ?? '', pieces),
    otherwise: 'friend',
    unpaid: () => {},
  }).finally(update);
});

/** `update` shows how the orders stand: this one may have been paid or closed elsewhere. */
export const PaymentSheet = ({ update }: { update: () => void }) => (
  <Sheet isOpen={isOpen} title="确认付款" class="pay-order">
    {unpaid.value ? (
      <Choice what={unpaid.value} update={update} />
    ) : (
      <div class="waiting" role="status" aria-label="正在加载" />
    )}
  </Sheet>
);

function Choice({ what, update }: { what: Unpaid; update: () => void }) {
  const chosen = way.value;
  if (!chosen) return <p class="no-way">没有可用的付款方式，请联系客服</p>;
  return (
    <>
      <p class="amount">
        <Price amount={totalIn(chosen, what)} />
      </p>
      <h3>付款方式</h3>
      <WayList
        ways={what.offered}
        chosen={chosen}
        choose={(other) => {
          way.value = other;
        }}
      />
      <footer>
        <button
          type="button"
          class="button wide"
          disabled={immediatelyPayment.isBusy.value}
          onClick={() => immediatelyPayment(chosen, what, update)}
        >
          立即付款
        </button>
      </footer>
    </>
  );
}
