/*
 * Shows one option in detail: its price, what the member's holding is worth, and the forms for
 * ordering it. Prices, holding and name are separate requests, and each part of the page fills in
 * when its own answer is there. Pulling down or coming back renews prices and holding, but does
 * not ask for the name again.
 */
import { computed } from '@preact/signals';
import { $_GET, decoded, inYuan, phoneUser, ready, set_header, show, toast, whenShown } from 'shell';
import { PullDown } from '../ui/lists/pull-down';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { findName, get_merchantOptionMoney, get_userMerchantOption, heldOf, refreshHeld } from './figures';
import { placing, worthOf } from './market';
import { OrderForms, orderPanel, type TellMost } from './order-panel';
import { Quote } from './quote';

const merchantId = Number($_GET.merchantId) || 0;
const prices = get_merchantOptionMoney(merchantId);

const name = needed(() => findName(merchantId));
/** Until the mall has said it, the name that the last page has sent along. */
const shownName = computed(() => name.answer.value ?? decoded($_GET.merchantName));

/**
 * Side 2 with nothing to sell gets a sentence of its own; in the other cases the limit is named,
 * so a `most` of 5 ends the message with 5.
 */
const tellMost: TellMost = (side, most) =>
  toast(side === 2 && !most ? '你没有可卖出的数量' : `最大${placing(side)}量不能超过${most}`, 1500);

/** Nobody orders before he knows of what. */
const panel = computed(() => {
  // Reads the received answer and not `shownName`, so a name taken from the address can be
  // displayed but never gets into an order.
  const merchantName = name.answer.value;
  return merchantName ? orderPanel({ merchantId, merchantName }, { asks: false, tellMost }) : null;
});

const refresh = () => Promise.all([prices.renew(), refreshHeld(merchantId)]);

ready(() => {
  shownName.subscribe((title) => set_header('transStoreDetail', title));
  if (!phoneUser.value) return;
  show(<Detail />);
  name.ask();
  refresh();
  whenShown(refresh);
});

function Detail() {
  if (name.isMissing.value && !name.answer.value) return <Awaited of={name} name="期权" />;
  return (
    <div class="still-screen">
      <PullDown refresh={refresh}>
        <div class="option-detail">
          <Quote
            merchantId={merchantId}
            name={shownName.value}
            label="单价"
            priceOf={([first]) => first?.money}
          >
            <Worth />
          </Quote>
          {panel.value ? <OrderForms of={panel.value} /> : <Awaited of={name} outline="form" />}
        </div>
      </PullDown>
    </div>
  );
}

/** What the member has of it, at the price of now. */
function Worth() {
  const held = heldOf(merchantId);
  const own = get_userMerchantOption(merchantId);
  // A holding that is already known stays in sight even when a later request for it has failed.
  if (held === undefined && own.isMissing.value) return <Missing of={own} />;
  const records = prices.answer.value;
  // An empty price list counts as a price of 0, whereas a list that has not come yet leaves the
  // worth undefined. A holding of 0 is known and is valued like any other.
  const worth = held !== undefined && records ? worthOf(held, records[0]?.money ?? 0) : undefined;
  return (
    <p class="worth">
      <span>
        数量 <b>{held ?? '--'}</b>
      </span>
      <span>
        折合 <b>￥{inYuan(worth)}</b>
      </span>
    </p>
  );
}
