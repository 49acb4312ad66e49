/*
 * Shows the market of one merchant's option: the member's holding and cash on top, and below them
 * two tabs of open orders. The merchant comes from the address; its name is asked for and goes
 * into the header as soon as it arrives. Each tab has its own order list, and showing the page
 * again reloads only the list in sight, together with the holding.
 */
import { computed } from '@preact/signals';
import { $_GET, decoded, goTo, inYuan, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { freeCash, userInfo } from '../ui/balances/figures';
import { TabPager } from '../ui/lists/tab-pager';
import { TabStrip } from '../ui/lists/tab-strip';
import { LineIcon } from '../ui/pictures/line-icon';
import { remembered } from '../ui/remembered';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { findName, get_userMerchantOption, heldOf, refreshHeld } from './figures';
import { OrderBook, openOrders } from './order-row';

/**
 * An absent or non-numeric id becomes 0, and for 0 the head of the page watches `userInfo` instead
 * of a merchant's holding.
 */
const merchantId = Number($_GET.id) || 0;
const name = needed(() => findName(merchantId));
/** Until the mall has said it, the name that the last page has sent along. */
const merchantName = computed(() => name.answer.value ?? decoded($_GET.name));

const names = ['购买', '出售'];
const tab_index = remembered('tab', 0);
/**
 * In the order of `names`: the tab for buying, place 0, lists the orders of side 2, and the tab
 * for selling, place 1, those of side 1.
 */
const books = [openOrders(2, merchantId), openOrders(1, merchantId)];

/** The orders, the cash and the options of now: others deal, and so has he when he comes back. */
const refresh = () => Promise.all([books[tab_index.value]?.reload(), refreshHeld(merchantId)]);

ready(() => {
  merchantName.subscribe((title) => set_header('transStore', title));
  if (!phoneUser.value) return;
  show(<Store />);
  name.ask();
  refreshHeld(merchantId);
  // A subscription runs at once with the present value, so this loads the first list as well as
  // that of each tab chosen later.
  tab_index.subscribe((place) => books[place]?.reload());
  whenShown(refresh);
});

function Store() {
  // A failed request for the name takes the whole page only while no name has been received.
  if (name.isMissing.value && !name.answer.value) return <Awaited of={name} name="商家" />;
  return (
    <div class="still-screen">
      <Own />
      <div class="book-tabs">
        <TabStrip names={names} current={tab_index} />
        <button
          type="button"
          aria-label="交易记录"
          onClick={() => goTo(`pubIndex?p=transRecord&merchantId=${merchantId}`)}
        >
          <LineIcon path="M6 3.5h12v17l-3-2-3 2-3-2-3 2zM9 8.5h6M9 12.5h6" />
        </button>
      </div>
      <TabPager
        current={tab_index}
        count={names.length}
        page={(place) => books[place] && <OrderBook of={books[place]} refresh={refresh} selling="出售" />}
      />
    </div>
  );
}

function Own() {
  const own = merchantId ? get_userMerchantOption(merchantId) : userInfo;
  return (
    <section class="own-of-option">
      <h2 class="one-line">{merchantName}</h2>
      <p>
        可用数量<b>{heldOf(merchantId) ?? '--'}</b>
      </p>
      <p>
        可用余额<b>{inYuan(freeCash())}</b>
      </p>
      {own.isMissing.value && <Missing of={own} />}
    </section>
  );
}
