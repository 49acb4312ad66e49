import { useSignal } from '@preact/signals';
import { inYuan } from 'shell';
import { text_copy } from './shared';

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

/**
 * The buttons of an order. What a member most likely wants to do stands out. `act` gives what the button waits for: not
 * a sheet, which shows by itself what is awaited and can be opened again before it is there.
 */
export function Actions<Action extends string>({
  labels,
  offered,
  main,
  act,
}: {
  labels: Record<Action, string>;
  offered: Action[];
  main: Action[];
  act: (action: Action) => unknown;
}) {
  if (!offered.length) return null;
  return (
    <footer>
      {offered.map((action) => (
        <ActionButton
          key={action}
          name={labels[action]}
          isMain={main.includes(action)}
          act={() => act(action)}
        />
      ))}
    </footer>
  );
}

/** Rests until what it has sent is answered. The buttons of other orders don't. */
function ActionButton({ name, isMain, act }: { name: string; isMain: boolean; act: () => unknown }) {
  const isWaiting = useSignal(false);
  const begin = async () => {
    if (isWaiting.value) return;
    isWaiting.value = true;
    try {
      await act();
    } finally {
      isWaiting.value = false;
    }
  };
  return (
    <button
      type="button"
      class={`button soft ${isMain ? '' : 'grey'}`}
      aria-busy={isWaiting.value}
      onClick={begin}
    >
      {name}
    </button>
  );
}
