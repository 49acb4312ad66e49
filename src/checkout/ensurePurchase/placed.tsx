import { isForAgents } from 'shell';
import './placed.css';
import { Price } from '../../ui/goods/price';
import { immediatelyPayment, modalconfirm, orderInfo, toPlacedOrders } from './place-orders';

/** What has become of the goods once they are ordered. They are never ordered again from here. */
export function Placed() {
  const placed = orderInfo.value;
  if (!placed) return null;
  const isUnknown = !placed.orders.length;
  const isBusy = modalconfirm.isBusy.value || immediatelyPayment.isBusy.value;
  return (
    <main class="placed">
      <svg viewBox="0 0 48 48" aria-hidden="true">
        <path d={isUnknown ? 'M24 14v13m0 6v.01' : 'M14 25l7 7 13-15'} />
      </svg>
      <h2>{isUnknown ? '订单可能已经提交' : '订单已提交'}</h2>
      {isUnknown ? (
        <p>网络异常，没有收到提交结果。为避免重复下单，请先到待付款订单中查看。</p>
      ) : (
        <>
          <Price amount={Number(placed.amount)} />
          <p>{placed.subject}</p>
        </>
      )}
      {!isUnknown && !isForAgents && (
        <button type="button" class="button" disabled={isBusy} onClick={immediatelyPayment}>
          立即付款
        </button>
      )}
      <button type="button" class={isUnknown ? 'button' : 'other'} onClick={toPlacedOrders}>
        {isUnknown || isForAgents ? '查看订单' : '查看订单，或换一种方式付款'}
      </button>
    </main>
  );
}
