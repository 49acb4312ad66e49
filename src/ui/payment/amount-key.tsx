import type { Signal } from '@preact/signals';
import { DeleteIcon } from './keypad';
import { afterKey } from './typed-amount';

const labels: Record<string, string | undefined> = { delete: '删除', '.': '点' };

/** A key with which a sum of money is typed: a digit, "." or "delete". The page lays them out. */
export const AmountKey = ({ name, amount }: { name: string; amount: Signal<string> }) => (
  <button
    type="button"
    class={name === 'delete' ? 'delete' : `key-${name === '.' ? 'point' : name}`}
    aria-label={labels[name]}
    onClick={() => {
      amount.value = afterKey(amount.value, name);
    }}
  >
    {name === 'delete' ? <DeleteIcon /> : name}
  </button>
);
