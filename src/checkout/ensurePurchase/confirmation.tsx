/*
 * Asks the shopper for a last consent before ordering and shows a spinner while the orders are
 * placed. The flag isConfirming drives the dialog: setting it shows the summary, clearing it hides
 * it again. The summary reads address, store and amount from signals as it is drawn, so a change
 * reaches it while it is open. Confirming hands over to modalconfirm; cancelling and editing
 * merely clear the flag.
 */
import './confirmation.css';
import { useSignalEffect } from '@preact/signals';
import { pop_init } from 'shell';
import { regionText } from '../../ui/forms/regions';
import { Price } from '../../ui/goods/price';
import { toEditAddress, userAddress } from './address';
import { isPending, payable } from './bill';
import { distributionMode, modeNames, modes, servingStore } from './delivery';
import { isConfirming, isPlacing, modalconfirm } from './place-orders';

const dialog = pop_init('modal', true, modalcencel, '确认收货信息');

/**
 * Clearing the flag is enough, because the cleanup of the effect in Confirmation then hides the
 * dialog.
 */
function modalcencel(): void {
  isConfirming.value = false;
}

/** Before anything is ordered, the shopper sees once more where it goes and what it costs. */
export function Confirmation() {
  useSignalEffect(() => {
    if (!isConfirming.value) return;
    dialog.show(<Summary />);
    // Also when the goods turn out to be ordered already, and all this makes room.
    return () => dialog.hide();
  });
  return isPlacing.value ? (
    <div class="placing" role="status" aria-label="正在提交订单">
      <i class="spinner" />
    </div>
  ) : null;
}

function Summary() {
  const address = userAddress.value;
  if (!address) return null;
  const { consignee_name, phone, detailed_address } = address;
  const edit = () => {
    // The dialog closes first, so that it doesn't stay up while the shopper edits the address.
    modalcencel();
    toEditAddress();
  };
  // It can be undefined, for instance when no store delivers as far as the address.
  const store = servingStore.value;
  return (
    <>
      <h2>确认收货信息</h2>
      <button type="button" class="address" onClick={edit}>
        <span>　收货人：{consignee_name}</span>
        <span>联系电话：{phone}</span>
        <span>
          收货地址：{regionText(address)} {detailed_address}
        </span>
        <em>修改</em>
      </button>
      {distributionMode.value !== modes.express && (
        <p>
          {modeNames[distributionMode.value]}：{store?.agentName}
        </p>
      )}
      <p class="total">合计 {payable.value && <Price amount={payable.value.bill.total} />}</p>
      <div class="answers">
        <button type="button" class="button soft grey" onClick={modalcencel}>
          取消
        </button>
        <button type="button" class="button" disabled={isPending.value} onClick={modalconfirm}>
          确认
        </button>
      </div>
    </>
  );
}
