import { askRecord, goTo, isForAgents, stored } from 'shell';

/** An order to be paid, as far as a payment needs it. The mall's own records of orders have all of it. */
export interface UnpaidOrder {
  order_number: string;
  /** The buyer. */
  user_id?: number;
  /** What is to be paid for this order, freight included. */
  total_amount: number | string;
}

/** What has become of orders by now. The mall is the only one whose word counts. */
export const statesOf = (numbers: readonly string[]): Promise<('paid' | 'closed' | 'unpaid')[]> =>
  Promise.all(
    numbers.map(async (order_number) => {
      const order = await askRecord<{ order_transaction_state: number; order_state: number }>(
        'phone/order/find_order_detail',
        { order_number },
      );
      if (Number(order.order_transaction_state) === 2) return 'paid';
      return Number(order.order_state) === 5 ? 'closed' : 'unpaid';
    }),
  );

/** Whether the mall has the money for all of these orders. */
export async function arePaid(numbers: readonly string[]): Promise<boolean> {
  const states = await statesOf(numbers);
  return states.length > 0 && states.every((state) => state === 'paid');
}

/** The mall's words when money is offered for an order that it has the money for. */
export const paidAlready = '该订单已被支付！';

const tabs = { all: 0, unpaid: 1, unsent: 2 };

/** Leads to the member's orders, in place of this page. */
export function toOrders(which: keyof typeof tabs): void {
  // Lists that are asked for no tab open where he was last.
  stored.remove('order_index');
  goTo(`${isForAgents ? 'agentOrder' : 'order'}?key=${tabs[which]}`, 'replace');
}
