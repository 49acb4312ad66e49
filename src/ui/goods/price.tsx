import './price.css';

/** An amount in yuan as the shop writes prices: the cents smaller than the rest. */
export function Price({ amount }: { amount: string }) {
  const [yuan, cents] = amount.split('.');
  return (
    <span class="price">
      <small>￥</small>
      {yuan}
      {cents && <small>.{cents}</small>}
    </span>
  );
}
