import { inYuan } from 'shell';
import { text_copy } from './hand-over';

/** The parts of a card that every list of orders has. */

export const MerchantName = ({ name, open }: { name: string; open: () => void }) => (
  <button type="button" class="merchant go" onClick={open}>
    <span>{name}</span>
  </button>
);

export const Sum = ({ order_number, amount }: { order_number: string; amount: number }) => (
  <p class="sum">
    <button type="button" aria-label={`复制订单号 ${order_number}`} onClick={() => text_copy(order_number)}>
      订单号：{order_number}
    </button>
    <span>
      合计：<b>￥{inYuan(amount)}</b>
    </span>
  </p>
);

/** The buttons of an order. What a member most likely wants to do stands out. */
export function Actions<Action extends string>({
  labels,
  offered,
  main,
  act,
}: {
  labels: Record<Action, string>;
  offered: Action[];
  main: Action[];
  act: (action: Action) => void;
}) {
  if (!offered.length) return null;
  return (
    <footer>
      {offered.map((action) => (
        <button
          key={action}
          type="button"
          class={`button soft ${main.includes(action) ? '' : 'grey'}`}
          onClick={() => act(action)}
        >
          {labels[action]}
        </button>
      ))}
    </footer>
  );
}
