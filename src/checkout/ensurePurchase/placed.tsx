/*
 * Shows what has become of a checkout's orders, as orderInfo holds them after placing. On mount,
 * and through whenShown, the mall is asked whether they are paid, and the answer in isPaid picks
 * the heading, the buttons and the list they lead to.
 */
import { signal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { isForAgents, unlessSilent, whenShown } from 'shell';
import './placed.css';
import { Price } from '../../ui/goods/price';
import { arePaid, toOrders } from '../../ui/payment/orders';
import { immediatelyPayment, lookAtOrders, modalconfirm, orderInfo, toPlacedOrders } from './place-orders';

/** Whoever has paid elsewhere, as in WeChat, may come back here. */
export const isPaid = signal(false);

async function findPaid(): Promise<void> {
  const numbers = orderInfo.value?.orders.map(({ order_number }) => order_number) ?? [];
  isPaid.value = await arePaid(numbers);
}
const lookAgain = () => void findPaid().catch(unlessSilent);
whenShown(lookAgain);

/** What has become of the goods once they are ordered. They are never ordered again from here. */
export function Placed() {
  const placed = orderInfo.value;
  useEffect(() => {
    // What was placed a moment ago can't be paid yet.
    if (!modalconfirm.isBusy.value) lookAgain();
  }, []);
  if (!placed) return null;
  const isListed = placed.orders.length > 0;
  // Neither order numbers nor word that they were placed: the state left when no clear answer came
  // from the mall. The shopper is then sent to the list of orders instead of paying here.
  const isUnknown = !isListed && !placed.arePlaced;
  const canPay = isListed && !isPaid.value && !isForAgents;
  // After placing, modalconfirm goes on into the payment and stays busy, so this button can't
  // begin a second payment beside it.
  const isBusy = modalconfirm.isBusy.value || immediatelyPayment.isBusy.value;
  return (
    <div class="placed">
      <svg viewBox="0 0 48 48" aria-hidden="true">
        <path d={isUnknown ? 'M24 14v13m0 6v.01' : 'M14 25l7 7 13-15'} />
      </svg>
      <h2>{isUnknown ? '订单可能已经提交' : isPaid.value ? '订单已支付' : '订单已提交'}</h2>
      {isListed ? (
        <>
          <Price amount={Number(placed.amount)} />
          <p>{placed.subject}</p>
        </>
      ) : (
        <p>{isUnknown ? lookAtOrders.text : '请到待付款订单中查看。'}</p>
      )}
      {canPay && (
        <button type="button" class="button" disabled={isBusy} onClick={immediatelyPayment}>
          立即付款
        </button>
      )}
      <button
        type="button"
        class={!isListed || isPaid.value ? 'button' : 'other'}
        onClick={isPaid.value ? () => toOrders('unsent') : toPlacedOrders}
      >
        {canPay ? '查看订单，或换一种方式付款' : '查看订单'}
      </button>
    </div>
  );
}
