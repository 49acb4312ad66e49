/*
 * Puts the form and the records of one shared `Transfer` on two tabs. The caller owns the signal
 * for the current tab: place 0 is the form, another place the records.
 */
import type { Signal } from '@preact/signals';
import { Tabs } from '../ui/lists/tabs';
import { type Transfer, TransferForm, TransferRecords } from '../ui/transfer/transfer';

/** The form beside the records. */
export const TransferPage = ({
  of,
  names,
  current,
}: {
  of: Transfer;
  names: [form: string, records: string];
  current: Signal<number>;
}) => (
  <div class="still-screen">
    <Tabs
      names={names}
      current={current}
      page={(place) => (place ? <TransferRecords of={of} /> : <TransferForm of={of} />)}
    />
  </div>
);
