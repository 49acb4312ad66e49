import type { Signal } from '@preact/signals';
import { TabPager } from '../ui/lists/tab-pager';
import { TabStrip } from '../ui/lists/tab-strip';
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
    <TabStrip names={names} current={current} />
    <TabPager
      current={current}
      count={names.length}
      page={(place) => (place ? <TransferRecords of={of} /> : <TransferForm of={of} />)}
    />
  </div>
);
