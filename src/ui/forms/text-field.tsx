import type { Signal } from '@preact/signals';

/** A field of a form whose text is kept in a signal. The form around it draws its line and height. */
export function TextField({
  text,
  label,
  placeholder = label,
  ...kind
}: {
  text: Signal<string>;
  label: string;
  placeholder?: string;
  type?: 'text' | 'tel' | 'password';
  /** The keyboard that the phone shows. */
  inputMode?: 'numeric' | 'decimal' | 'tel';
  /** What the phone may fill in. */
  autocomplete?: string;
  autocapitalize?: 'off';
  spellcheck?: boolean;
  maxLength?: number;
}) {
  return (
    <input
      {...(kind as { type?: 'text' })}
      value={text}
      onInput={({ currentTarget: field }) => {
        text.value = field.value;
        // The page may allow less than what was typed.
        if (field.value !== text.value) field.value = text.value;
      }}
      placeholder={placeholder}
      aria-label={label}
    />
  );
}
