/*
 * Shows the form for a cash transfer and its records as two tabs, 0 and 1; without a phoneUser
 * only the header is set. An account in the address is handed to the transfer and checked as soon
 * as the page is up.
 */
import { $_GET, decoded, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { remembered } from '../ui/remembered';
import { cash } from '../ui/transfer/kinds';
import { transferOf } from '../ui/transfer/transfer';
import { TransferPage } from './transfer-page';

/** The form, or the records. */
const tab = remembered('tab', Number($_GET.key) === 1 ? 1 : 0);

/** Whoever scans a member's code has his account in the address. */
const account = decoded($_GET.phone);

const transfer = transferOf(cash, {
  account,
  showRecords() {
    set_header('cash', '余额转账记录');
    tab.value = 1;
  },
});

ready(() => {
  set_header('cash', '我的现金红包余额');
  if (!phoneUser.value) return;
  show(<TransferPage of={transfer} names={['余额转出', '互转记录']} current={tab} />);
  transfer.rule.ask();
  refreshBalances();
  whenShown(transfer.renew);
  if (account) transfer.payee.check();
});
