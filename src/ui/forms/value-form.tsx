import './value-form.css';
import type { Signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { unlessSilent } from 'shell';
import { hasPayPassword } from '../payment/password-sheet';
import { longestAmount } from '../payment/typed-amount';
import { NumberField } from './number-field';
import { TextField } from './text-field';

/** The first card of a form that moves something of value: how much. Beneath stands what follows from it. */
export function AmountCard({
  label,
  placeholder = `请输入${label}`,
  sign = '￥',
  number,
  isWhole = false,
  children,
}: {
  label: string;
  placeholder?: string;
  /** Stands before the amount; empty for what is not money. */
  sign?: string;
  number: Signal<string>;
  /** It is given in whole numbers only. */
  isWhole?: boolean;
  children?: ComponentChildren;
}) {
  return (
    <section class="value-card amount-card">
      <label>
        <span>{label}</span>
        <span class="amount">
          {sign && <i>{sign}</i>}
          <NumberField
            number={number}
            isWhole={isWhole}
            placeholder={placeholder}
            maxLength={longestAmount}
          />
        </span>
      </label>
      {children}
    </section>
  );
}

/**
 * The last card: the payment password, which the phone neither knows nor keeps. Who has none is offered to set it as soon
 * as he touches the form, and doesn't fill it in for nothing.
 */
export function PayPasswordCard({ password }: { password: Signal<string> }) {
  const card = useRef<HTMLElement>(null);
  useEffect(() => {
    const ask = () => void hasPayPassword().catch(unlessSilent);
    card.current?.closest('form')?.addEventListener('focusin', ask, { once: true });
  }, []);
  return (
    <section ref={card} class="value-card pay-password">
      <label>
        <span aria-hidden="true">二级密码</span>
        <TextField
          type="password"
          inputMode="numeric"
          text={password}
          label="二级密码"
          placeholder="请输入二级密码"
          autocomplete="off"
        />
      </label>
    </section>
  );
}

/** Why this cannot be a payment password; nothing when it can. */
export function payPasswordFault(password: string): string | undefined {
  if (!password) return '请填写二级密码';
  const canBe = password.length === 6 && Number(password) > 0;
  return canBe ? undefined : '二级密码为6位数字组成';
}
