/*
 * Serves four screens of the balance set aside for goods, chosen by done in the address: home,
 * top-up, transfer from cash, and ledger. After a top-up the home screen may carry an order
 * number; it then asks the ledger until the money is there, refreshes the balance and shows the
 * end of that order.
 */
import '../ui/lists/menu-rows.css';
import { signal } from '@preact/signals';
import {
  $_GET,
  decoded,
  goTo,
  inYuan,
  keyIn,
  phoneUser,
  ready,
  set_header,
  setWeChatShare,
  show,
  whenShown,
} from 'shell';
import { refreshBalances, userInfo } from '../ui/balances/figures';
import { Movements } from '../ui/balances/movements';
import { Purse } from '../ui/balances/purse';
import { showEnd } from '../ui/payment/open-orders';
import { ToGoodsBalance } from './moneybag/conversion';
import { isInLedger, records } from './moneybag/records';
import { TopUp } from './moneybag/top-up';

const Ledger = () => (
  <div class="still-screen">
    <Movements of={records} empty="暂无记录" end="没有更多记录了" />
  </div>
);

const screens = {
  home: ['货款余额', Home],
  recharge: ['货款余额充值', TopUp],
  recBond: ['余额转入货款余额', ToGoodsBalance],
  recRecord: ['货款余额明细', Ledger],
} as const;
/**
 * An unknown or absent done opens home.
 */
const done = keyIn(screens, $_GET.done) ?? 'home';
const [title, Screen] = screens[done];

ready(() => {
  set_header('moneybag', title);
  if (!phoneUser.value) return;
  show(<Screen />);
  refreshBalances();
  // Coming back renews the balances on each of the screens, but the list is reloaded only where it
  // is on view.
  whenShown(() => {
    refreshBalances();
    if (done === 'recRecord') records.reload();
  });
  const orderNumber = decoded($_GET.orderNumber);
  if (done === 'home' && orderNumber) awaitMoney(orderNumber);
});

/** The phone knows before the mall that a top-up was paid. Until the mall has the money, this says so. */
const awaited = signal('');
const patience = 30_000;
/**
 * Counted from the end of one look to the start of the next, so slow answers mean fewer looks:
 * with instant ones, about 15 fit into the 30 seconds.
 */
const pause = 2000;

/**
 * Looks at least once, and checks the time only after a look that found nothing. Giving up leaves
 * the message standing and the order number in the address, so a reload starts the wait again.
 */
async function awaitMoney(orderNumber: string): Promise<void> {
  const end = Date.now() + patience;
  // A failed request counts as not there yet, so one lost connection does not end the wait.
  const isThere = () => isInLedger(orderNumber).catch(() => false);
  awaited.value = '正在确认充值结果，请稍候...';
  while (!(await isThere())) {
    if (Date.now() > end) {
      awaited.value = '充值还没有到账，请稍后查看余额明细';
      return;
    }
    await new Promise((again) => setTimeout(again, pause));
  }
  // The balance is renewed before the message goes, so that the old figure is not left standing
  // without a word.
  await refreshBalances();
  awaited.value = '';
  // Until he sees the money, his next top-up tells him of it.
  if (userInfo.isMissing.value) return;
  showEnd(orderNumber);
  // Its ledger goes on, so that a later look there would no longer find it.
  history.replaceState(history.state, '', location.href.replace(/&orderNumber=[^&]*/, ''));
  // WeChat knows the page by its address.
  setWeChatShare();
}

/**
 * A balance that is not known yet goes to the purse as undefined, not as 0 yuan.
 */
function Home() {
  const balance = phoneUser.value?.goods_balance;
  return (
    <div class="moneybag">
      <Purse
        label="货款余额(元)"
        amount={balance === undefined ? undefined : inYuan(balance)}
        picture="shopping-bags"
        of={userInfo}
      >
        {awaited.value && (
          <p class="part" role="status">
            {awaited}
          </p>
        )}
      </Purse>
      <ul class="menu-rows">
        <Entry name="余额明细" done="recRecord" />
        <Entry name="余额转入货款余额" done="recBond" />
      </ul>
      <button type="button" class="button wide" onClick={() => goTo('pubIndex?p=moneybag&done=recharge')}>
        立即充值
      </button>
    </div>
  );
}

const Entry = ({ name, done }: { name: string; done: string }) => (
  <li>
    <button type="button" class="go" onClick={() => goTo(`pubIndex?p=moneybag&done=${done}`)}>
      <span class="name">{name}</span>
    </button>
  </li>
);
