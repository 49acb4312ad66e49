/*
 * Lists the member's deals in the options of one merchant, whose number comes from the address,
 * under the name that `findName` gives; the deals reload whenever the page is shown again.
 */
import { $_GET, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { Awaited, needed } from '../ui/waiting/needed';
import { DealList, dealRecords } from './deal-list';
import { findName } from './figures';

/**
 * A number that is absent or unreadable becomes NaN and then 0, the number of the platform's own
 * option.
 */
const merchantId = Number($_GET.merchantId) || 0;
const name = needed(() => findName(merchantId));
const deals = dealRecords(merchantId);
const heads = ['操作时间', '价格/数量', '交易金额'];

ready(() => {
  set_header('transRecord', '记录');
  if (!phoneUser.value) return;
  show(<Records />);
  name.ask();
  whenShown(deals.reload);
});

function Records() {
  // The deals wait for the name, so that they do not stand under an empty heading.
  if (!name.answer.value) return <Awaited of={name} name="记录" outline="rows" />;
  return (
    <div class="still-screen">
      <h2 class="option-band">{name.answer}</h2>
      <DealList of={deals} heads={heads} empty="暂无记录" />
    </div>
  );
}
