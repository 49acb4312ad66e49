/*
 * Shows the red packet transfer form and its records as tabs 0 and 1, with a header that follows
 * the tab. Without a phoneUser only the header is set.
 */
import { $_GET, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { remembered } from '../ui/remembered';
import { redPackets } from '../ui/transfer/kinds';
import { transferOf } from '../ui/transfer/transfer';
import { TransferPage } from './transfer-page';

const names: [string, string] = ['红包互转', '红包互转记录'];
const tab = remembered('tab', Number($_GET.key) === 1 ? 1 : 0);

/**
 * The tab is moved first: its subscriber sets the header from names, and would overwrite this
 * title if it ran later.
 */
const transfer = transferOf(redPackets, {
  showRecords() {
    tab.value = 1;
    set_header('integral', '红包转账记录');
  },
});

ready(() => {
  tab.subscribe((place) => set_header('integral', names[place] ?? ''));
  if (!phoneUser.value) return;
  show(<TransferPage of={transfer} names={names} current={tab} />);
  transfer.rule.ask();
  refreshBalances();
  whenShown(transfer.renew);
});
