import './keypad.css';
import type { Signal } from '@preact/signals';

const size = 6;

/**
 * Keys for a payment password, so that the phone's own keyboard never learns it. They fill each of `rows`, the
 * digits that `DigitBoxes` shows, with six digits in turn. `full` is called with the last row when it has all six.
 */
export function Keypad({ rows, full }: { rows: Signal<string>[]; full?: (digits: string) => void }) {
  const chooseNum = (digit: string) => {
    const row = rows.find(({ value }) => value.length < size);
    if (!row) return;
    row.value += digit;
    if (row === rows[rows.length - 1] && row.value.length === size) full?.(row.value);
  };
  const deleChooseNum = () => {
    const row = [...rows].reverse().find(({ value }) => value);
    if (row) row.value = row.value.slice(0, -1);
  };
  return (
    <div class="keypad">
      {[...'1234567890'].map((digit) => (
        <button
          key={digit}
          type="button"
          onClick={({ currentTarget: button }) => {
            // A quick tap would leave no trace otherwise. Older phones do without.
            button.animate?.({ backgroundColor: ['var(--line)', 'var(--line)'] }, 100);
            chooseNum(digit);
          }}
        >
          {digit}
        </button>
      ))}
      <button type="button" class="delete" aria-label="删除" onClick={deleChooseNum}>
        <DeleteIcon />
      </button>
    </div>
  );
}

/** One box for each digit, which shows that it was typed but not what. */
export function DigitBoxes({ of, label }: { of: Signal<string>; label: string }) {
  const typed = of.value.length;
  return (
    <div class="digit-boxes" role="img" aria-label={`${label}，已输入${typed}位`}>
      {Array.from({ length: size }, (_, place) => (
        <i key={place} class={place < typed ? 'typed' : ''} />
      ))}
    </div>
  );
}

export const DeleteIcon = () => (
  <svg class="delete-icon" viewBox="0 0 24 24" aria-hidden="true">
    <path d="M8.5 5.5H20a1.5 1.5 0 0 1 1.5 1.5v10a1.5 1.5 0 0 1-1.5 1.5H8.5L2.5 12zM11.5 9.5l5 5m0-5l-5 5" />
  </svg>
);
