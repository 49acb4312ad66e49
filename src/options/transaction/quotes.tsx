/*
 * Shows the price of one chosen option with the forms to order it, and below them how the
 * merchants' options have moved. `option` is the shared state: the quote, the order panel and the
 * refreshing all read it, so it has to be set before anything is asked for. Entering this tab anew
 * puts it back to the platform's option, while a mere refresh keeps the choice.
 */
import { computed, signal } from '@preact/signals';
import { askRecord, asList, goTo, whole } from 'shell';
import { PullDown } from '../../ui/lists/pull-down';
import { Missing, needed } from '../../ui/waiting/needed';
import { chooseOption } from '../choose-option';
import { get_merchantOptionMoney, pricesIn, refreshHeld } from '../figures';
import { currentPrice, heatOf, platform } from '../market';
import { OrderForms, orderPanel, type TellMost } from '../order-panel';
import { Quote } from '../quote';
import type { Option, PriceRecord } from '../records';
import { transToast } from '../trans-toast';

const option = signal<Option>(platform);

const tellMost: TellMost = (side, most) => {
  const verb = side === 1 ? '买入' : '卖出';
  // Only selling has a sentence for nothing left; buying with a `most` of 0 still names the limit,
  // 0.
  const isNone = side === 2 && !most;
  transToast(isNone ? '你没有可卖出的数量' : `您${verb}的期权不能超过${most}股`, side === 1 ? 2 : 3);
};
/**
 * A new option gives a new panel, so an order cannot be placed with the panel of the option
 * before.
 */
const panel = computed(() => orderPanel(option.value, { asks: true, tellMost }));

interface HeatRecord {
  id: number;
  merchantName: string;
  productActualMoney: string;
  merchantOptionMoneys: PriceRecord[];
}

/** How the merchants' options have done. */
const heatDynamic = needed(async () => {
  const found = await askRecord<{ records: HeatRecord[] }>('merchant/heatDynamic', { page: 1, perpage: 10 });
  return asList<HeatRecord>(found.records).map((record) =>
    whole({ id: 0, merchantName: '', productActualMoney: '--' }, record),
  );
});

function set_merinfo(chosen: Option): Promise<unknown> {
  // First the option, then the requests, because refreshQuotes takes the merchant from it.
  option.value = chosen;
  return refreshQuotes();
}

export const beginQuotes = () => set_merinfo(platform);

export function refreshQuotes(): Promise<unknown> {
  // Read once, so price and holding are asked for the same merchant. The list of movements does
  // not depend on the choice.
  const { merchantId } = option.value;
  return Promise.all([
    get_merchantOptionMoney(merchantId).renew(),
    refreshHeld(merchantId),
    heatDynamic.ask(),
  ]);
}

async function choose(): Promise<void> {
  const chosen = await chooseOption(option.value);
  // Nothing chosen leaves the option and its figures as they are.
  if (chosen) set_merinfo(chosen);
}

/**
 * The key on the forms mounts them afresh for another merchant, so their local state is not
 * carried from one option to the next.
 */
export const Quotes = () => (
  <PullDown refresh={refreshQuotes}>
    <div class="quotes">
      <Quote
        merchantId={option.value.merchantId}
        name={option.value.merchantName}
        priceOf={currentPrice}
        choose={choose}
      />
      <OrderForms key={option.value.merchantId} of={panel.value} />
      <Heat />
    </div>
  </PullDown>
);

function Heat() {
  const records = heatDynamic.answer.value;
  // With neither records nor a failure the section is left out altogether; after a failure it
  // stays, to hold the notice.
  if (!records?.length && !heatDynamic.isMissing.value) return null;
  return (
    <section class="heat">
      <h2>涨幅指数</h2>
      {heatDynamic.isMissing.value && <Missing of={heatDynamic} />}
      <ul>
        {records?.map((record) => (
          <li key={record.id}>
            <HeatCell of={record} />
          </li>
        ))}
      </ul>
    </section>
  );
}

function HeatCell({ of: record }: { of: HeatRecord }) {
  const { id, merchantName, productActualMoney, merchantOptionMoneys } = record;
  // Only a rise above 0 gets the class `up`; no change and a fall look alike.
  const { rise, change, percentage } = heatOf(pricesIn(merchantOptionMoneys));
  // The name is encoded because a character such as & would otherwise cut it short in the address.
  const address = `pubIndex?p=transStoreDetail&merchantId=${id}&merchantName=${encodeURIComponent(merchantName)}`;
  return (
    <button type="button" class={rise > 0 ? 'up' : ''} onClick={() => goTo(address)}>
      <span class="name one-line">{merchantName}</span>
      <b>{productActualMoney}</b>
      <small>
        {change} {percentage}
      </small>
    </button>
  );
}
