/*
 * Puts three things on one screen: a conversion of cash into contribution, a cash transfer, and
 * the records of such transfers. The remembered tab decides which is seen, and the transfer moves
 * it to the records itself. Settings, rule and balances are asked for once the screen is up.
 */
import { $_GET, goTo, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { PullDown } from '../ui/lists/pull-down';
import { Tabs } from '../ui/lists/tabs';
import { remembered } from '../ui/remembered';
import { cash } from '../ui/transfer/kinds';
import { TransferForm, TransferRecords, transferOf } from '../ui/transfer/transfer';
import { Conversion, contributionSettings, conversionForm } from './exchange/conversion';

const names = ['兑换贡献度', '余额转出', '转出记录'];
/**
 * A key without a name falls back to 0: key=2 opens the records, while key=7 or no key at all
 * opens the conversion.
 */
const tab = remembered('tab', names[Number($_GET.key)] ? Number($_GET.key) : 0);

const conversion = conversionForm({
  type: 11,
  figure: 'user_balance',
  label: '余额数值',
  result: '贡献度值',
  success: '兑换贡献度成功！',
});
const transfer = transferOf(cash, {
  showRecords() {
    tab.value = 2;
  },
});

ready(() => {
  const records = (
    <button type="button" onClick={() => goTo('exchange_details?key=1')}>
      兑换明细
    </button>
  );
  set_header('cash_backup', '我的余额', true, records);
  if (!phoneUser.value) return;
  show(<Cash />);
  contributionSettings.ask();
  transfer.rule.ask();
  refreshBalances();
  whenShown(refreshBalances);
});

/**
 * These stand in the order of names, since a tab's place picks its page.
 */
const pages = [
  () => (
    <PullDown refresh={contributionSettings.ask}>
      <Conversion of={conversion} />
    </PullDown>
  ),
  () => <TransferForm of={transfer} />,
  () => <TransferRecords of={transfer} />,
];

const Cash = () => (
  <div class="still-screen">
    <Tabs names={names} current={tab} page={(place) => pages[place]?.()} />
  </div>
);
