import './password-field.css';
import { type Signal, useSignal } from '@preact/signals';
import { TextField } from './text-field';

/** A field for a password, with an eye that shows what was typed. The form around it draws its line and height. */
export function PasswordField({
  text,
  placeholder,
  label = placeholder,
  autocomplete,
}: {
  text: Signal<string>;
  placeholder: string;
  label?: string;
  /** Lets the phone fill in the password it keeps, or offer a new one. */
  autocomplete: 'current-password' | 'new-password';
}) {
  const isShown = useSignal(false);
  const changeEye = () => {
    isShown.value = !isShown.value;
  };
  return (
    <div class="password">
      <TextField
        type={isShown.value ? 'text' : 'password'}
        text={text}
        placeholder={placeholder}
        label={label}
        autocomplete={autocomplete}
        autocapitalize="off"
        spellcheck={false}
      />
      <button
        type="button"
        aria-label="显示密码"
        aria-pressed={isShown.value}
        // The field keeps the focus, and the phone its keyboard.
        onMouseDown={(event) => event.preventDefault()}
        onClick={changeEye}
      >
        <svg viewBox="0 0 24 24" aria-hidden="true">
          {isShown.value ? (
            <>
              <path d="M2.5 12C5 7.5 8.2 5.5 12 5.5s7 2 9.5 6.5c-2.5 4.5-5.7 6.5-9.5 6.5S5 16.5 2.5 12z" />
              <circle cx="12" cy="12" r="3" />
            </>
          ) : (
            <path d="M2.5 9.5C5 13 8.2 14.5 12 14.5s7-1.5 9.5-5M12 14.5v3.5M7 13.5l-1.5 3M17 13.5l1.5 3" />
          )}
        </svg>
      </button>
    </div>
  );
}
