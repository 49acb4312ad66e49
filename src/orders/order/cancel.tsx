/*
 * Lets a member choose a reason and cancels the order with it. `cancelOrder` fills the signals
 * that `CancelSheet` draws from, and the button of the sheet hands order and reason to `cancel`.
 * The signals belong to the module, so there is one sheet for all orders, and the sheet has to be
 * on the page for `cancelOrder` to show anything.
 */
import { signal } from '@preact/signals';
import { find_dictionary, isForAgents, send, toast } from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome } from '../../ui/outcome';
import { Sheet } from '../../ui/over/sheet';
import { statesOf } from '../../ui/payment/orders';
import { Missing, needed } from '../../ui/waiting/needed';
import type { Order } from '../records';

/** Why members cancel, in the operator's words. */
const reasons = needed(async () => (await find_dictionary(2, 0, 20)).map(({ name }) => name));

const order = signal<Order | null>(null);
const cancel_reason = signal('');
const isOpen = signal(false);

/** Asks for the reason, and cancels the order then. */
export async function cancelOrder(chosen: Order): Promise<void> {
  // Order and reason are set before the sheet opens, so it never starts with the choice made for
  // an earlier order.
  order.value = chosen;
  cancel_reason.value = '';
  isOpen.value = true;
  // The sheet is open already and its list marked busy meanwhile. Reasons once received are used
  // again.
  if (!reasons.answer.value) await reasons.ask();
}

/**
 * Order and reason come as arguments because the signals may change while the request is under
 * way.
 */
const cancel = oneAtATime(async (chosen: Order, reason: string, update: () => void) => {
  const { id, total_integral, order_number } = chosen;
  const form = { id, cancel_reason: reason, total_integral };
  const sending = isForAgents
    ? send('phone/agent/order/cancel_agent_order', form)
    : send('phone/order/delete_order', { order_state: 5, ...form });
  const close = () => {
    // The sheet may ask about another order by now.
    if (order.value === chosen) isOpen.value = false;
  };
  // Tells from the state of the order itself whether it was cancelled. A paid one closes the sheet
  // but gives false, so it doesn't count as cancelled.
  const isClosed = async () => {
    const [state] = await statesOf([order_number]);
    // One that was paid meanwhile can't be cancelled any more.
    if (state !== 'unpaid') close();
    return state === 'closed';
  };
  // The lists are updated either way. If this throws, the lines below are skipped and the sheet
  // stays open, unless `isClosed` has closed it.
  await outcome(sending, { find: isClosed }).finally(update);
  close();
  toast('取消订单成功', 1000);
});

/** `update` shows how the orders stand, once the mall has been asked to cancel one. */
export function CancelSheet({ update }: { update: () => void }) {
  const names = reasons.answer.value;
  // The first reason is preselected until the member picks one. With no reasons loaded it is
  // undefined, which disables the button.
  const reason = cancel_reason.value || names?.[0];
  return (
    <Sheet isOpen={isOpen} title="取消订单" class="cancel-order">
      {reasons.isMissing.value && <Missing of={reasons} />}
      <ul class="reasons" aria-busy={!names}>
        {names?.map((name) => (
          <li key={name}>
            <label>
              {name}
              <input
                type="radio"
                name="cancel_reason"
                checked={name === reason}
                onChange={() => {
                  cancel_reason.value = name;
                }}
              />
            </label>
          </li>
        ))}
      </ul>
      <footer>
        <button
          type="button"
          class="button wide"
          disabled={!reason || cancel.isBusy.value}
          onClick={() => order.value && reason && cancel(order.value, reason, update)}
        >
          确定
        </button>
      </footer>
    </Sheet>
  );
}
