import { signal } from '@preact/signals';
import {
  dcmAdd,
  getUserInfo,
  ignoreRefusal,
  isForAgents,
  memberDiscount,
  phoneUser,
  unlessSilent,
  whenShown,
} from 'shell';
import { totalInOtherWay } from '../../checkout/pricing';
import { Price } from '../../ui/goods/price';
import { oneAtATime } from '../../ui/one-at-a-time';
import { Sheet } from '../../ui/over/sheet';
import { statesOf } from '../../ui/payment/orders';
import { amountFor, pay, paymentText } from '../../ui/payment/pay';
import { WayList } from '../../ui/payment/way-list';
import { findWays, type Way, type Ways, wayOfOrder } from '../../ui/payment/ways';
import type { Order } from '../records';

interface Unpaid extends Ways {
  orders: readonly Order[];
}

const unpaid = signal<Unpaid | null>(null);
const way = signal<Way | undefined>(undefined);
const isOpen = signal(false);

/** The orders that the member wants to pay, while their ways are on their way. */
let wanted: readonly Order[] | undefined;

/** Lets the member pay orders that he has placed earlier, all at once. */
export async function toPayMent(...orders: Order[]): Promise<void> {
  wanted = orders;
  unpaid.value = null;
  isOpen.value = true;
  const level = phoneUser.value?.user_star;
  try {
    const products = orders.flatMap((order) => order.order_product.map(({ product_id }) => product_id));
    // For agents, too, the goods decide in which ways they can be paid, though each of them costs the same.
    const [ways] = await Promise.all([
      findWays({ products, pricesByGrade: false }),
      // His balance stands among the ways, and his discount of now decides what another way costs.
      getUserInfo().catch(ignoreRefusal),
    ]);
    if (wanted !== orders) return;
    // Another level has other ways and prices.
    if (isOpen.value && phoneUser.value?.user_star !== level) return toPayMent(...orders);
    way.value = wayOfOrder(ways.offered, isForAgents ? 0 : Number(orders[0]?.advance_pay));
    unpaid.value = { ...ways, orders };
  } catch (reason) {
    if (wanted !== orders || !isOpen.value) return;
    isOpen.value = false;
    throw reason;
  }
}

// Whoever comes back from a payment finds his orders, which tell whether it went through.
whenShown(() => {
  isOpen.value = false;
});

/** What an order costs in a way. It was placed at the prices of another one, perhaps; agents have one price for all. */
function priceIn(chosen: Way, { total_amount, advance_pay, order_product: lines }: Order, { prices }: Ways) {
  if (isForAgents || chosen.dict_code === Number(advance_pay)) return Number(total_amount);
  return totalInOtherWay(
    { total_amount, lines },
    [advance_pay, chosen.dict_code],
    prices,
    memberDiscount.value,
  );
}

const totalIn = (chosen: Way, what: Unpaid): number =>
  amountFor(
    chosen,
    what.orders.reduce((sum, order) => dcmAdd(sum, priceIn(chosen, order, what)), 0),
  );

const immediatelyPayment = oneAtATime(async (chosen: Way, what: Unpaid, update: () => void) => {
  const lines = what.orders.flatMap(({ order_product }) => order_product);
  const pieces = lines.reduce((sum, { product_number }) => sum + Number(product_number), 0);
  await pay(chosen, {
    orders: what.orders.map((order) => ({ ...order, total_amount: priceIn(chosen, order, what) })),
    amount: totalIn(chosen, what),
    subject: paymentText(lines[0]?.product_name ?? '', pieces),
    otherwise: 'friend',
    unpaid: () => {},
  }).finally(() => {
    update();
    dropOthers(what).catch(unlessSilent);
  });
});

/** What has been paid or cancelled elsewhere is no longer to be paid here. */
async function dropOthers(what: Unpaid): Promise<void> {
  const states = await statesOf(what.orders.map(({ order_number }) => order_number));
  if (unpaid.value !== what) return;
  const orders = what.orders.filter((_, place) => states[place] === 'unpaid');
  if (!orders.length) isOpen.value = false;
  else if (orders.length < what.orders.length) unpaid.value = { ...what, orders };
}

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
