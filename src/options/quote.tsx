import './quote.css';
import type { ComponentChildren } from 'preact';
import { assetFolder, inYuan } from 'shell';
import { Price } from '../ui/goods/price';
import { Missing } from '../ui/waiting/needed';
import { get_merchantOptionMoney } from './figures';
import { PriceChart } from './price-chart';

/** What an option costs and has cost. Whoever may choose another one taps its name. */
export function Quote({
  merchantId,
  name,
  label,
  choose,
  children,
}: {
  merchantId: number;
  name: string;
  /** Stands before the price. */
  label?: string;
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
          {label} <Price amount={records ? priceNow(records) : undefined} />
        </p>
      </div>
      {children}
      {prices.isMissing.value && <Missing of={prices} />}
      {records && <PriceChart of={records} />}
    </section>
  );
}

/** The mall sends the latest first. */
const priceNow = ([newest]: { money: number }[]) => (newest ? inYuan(newest.money) : '0');
