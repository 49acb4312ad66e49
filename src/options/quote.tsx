import './quote.css';
import type { ComponentChildren } from 'preact';
import { assetFolder, inYuan } from 'shell';
import { Price } from '../ui/goods/price';
import { Missing } from '../ui/waiting/needed';
import { get_merchantOptionMoney } from './figures';
import { PriceChart } from './price-chart';
import type { PriceRecord } from './records';

/** What an option costs and has cost. Whoever may choose another one taps its name. */
export function Quote({
  merchantId,
  name,
  label,
  priceOf,
  choose,
  children,
}: {
  merchantId: number;
  name: string;
  /** Stands before the price. */
  label?: string;
  /** Which of the prices heads the chart. */
  priceOf: (records: PriceRecord[]) => number | undefined;
  choose?: () => void;
  /** Stands above the chart. */
  children?: ComponentChildren;
}) {
  const prices = get_merchantOptionMoney(merchantId);
  const records = prices.answer.value;
  const title = (
    <>
      <img src={`${assetFolder}icons/gem-stone.svg`} alt="" />
      <span class="one-line">{name}</span>
    </>
  );
  return (
    <section class="quote">
      <div class="head">
        {choose ? (
          <button type="button" class="name" aria-label={`${name}，选择商家`} onClick={choose}>
            {title}
          </button>
        ) : (
          <p class="name">{title}</p>
        )}
        <p class="cost">
          {label} <Price amount={records && (records.length ? inYuan(priceOf(records)) : '0')} />
        </p>
      </div>
      {children}
      {prices.isMissing.value && <Missing of={prices} />}
      {records && <PriceChart of={records} />}
    </section>
  );
}
