import { askRecord, goTo, stored } from 'shell';

/** An order to be paid, as far as a payment needs it. The mall's own records of orders have all of it. */
export interface UnpaidOrder {
  order_number: string;
  /** The buyer. */
  user_id?: number;
  /** What is to be paid for this order, freight included. */
  total_amount: number | string;
}

/** Whether the mall has the money for all of these orders. It is the only one whose word counts. */
export async function arePaid(numbers: readonly string[]): Promise<boolean> {
  const orders = await Promise.all(
    numbers.map((order_number) =>
      askRecord<{ order_transaction_state: number }>('phone/order/find_order_detail', { order_number }),
    ),
  );
  return orders.length > 0 && orders.every((order) => Number(order.order_transaction_state) === 2);
}

const tabs = { all: 0, unpaid: 1, unsent: 2 };

/** Leads to the member's orders, in place of this page. */
export function toOrders(which: keyof typeof tabs): void {
  // The list would rather open where he was last.
  stored.remove('order_index');
  goTo(`order?key=${tabs[which]}`, 'replace');
}
