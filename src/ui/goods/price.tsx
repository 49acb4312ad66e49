import './price.css';
import { type Amount, inYuan } from 'shell';

/**
 * What something costs as the shop writes it: the cents smaller than the rest. A number is rounded as it is charged; a
 * text stands as it is. `struck` is what it costs elsewhere: shown only where that is more, and where there is room for
 * all of it.
 */
export function Price({ amount, struck }: { amount?: Amount | null; struck?: Amount }) {
  const text = typeof amount === 'string' && amount ? amount : inYuan(amount);
  if (!(Number(struck) > Number(text))) return <Figure text={text} />;
  return (
    <span class="prices">
      <Figure text={text} name="现价" />
      <s>
        <i class="price-name">市场价</i>￥{inYuan(struck)}
      </s>
    </span>
  );
}

/** The name is for those who listen: they don't hear which of two prices is struck through. */
function Figure({ text, name }: { text: string; name?: string }) {
  const [yuan, cents] = text.split('.');
  return (
    <span class="price">
      {name && <i class="price-name">{name}</i>}
      <small>￥</small>
      {yuan}
      {cents && <small>.{cents}</small>}
    </span>
  );
}
