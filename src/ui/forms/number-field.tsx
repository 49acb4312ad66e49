import type { Signal } from '@preact/signals';

/**
 * The whole part of what somebody types. Its point stays until he leaves the field: else 12.7 would become 127 under his
 * fingers.
 */
const wholePart = (typed: string) => /^\d*\.?/.exec(typed.trim().replace(/^0+(?=\d)/, ''))?.[0] ?? '';

/** A field for a number. What was typed is kept in a signal. */
export function NumberField({
  number,
  isWhole = false,
  take = (text) => {
    number.value = text;
  },
  ...rest
}: {
  number: Signal<string>;
  /** It takes whole numbers only. */
  isWhole?: boolean;
  /** Takes what was typed, where not every number will do. */
  take?: (text: string) => void;
  placeholder: string;
  maxLength?: number;
  'aria-label'?: string;
}) {
  return (
    <input
      {...rest}
      inputMode={isWhole ? 'numeric' : 'decimal'}
      autocomplete="off"
      value={number}
      onInput={({ currentTarget: field }) => {
        take(isWhole ? wholePart(field.value) : field.value);
        if (field.value !== number.value) field.value = number.value;
      }}
      onBlur={() => {
        number.value = number.value.replace(/\.$/, '');
      }}
    />
  );
}
