import './ticket.css';
import type { ComponentChildren } from 'preact';
import { thresholdText } from '../ui/coupons/coupon';
import { isUsable, type Voucher, validity } from './voucher';

/** A voucher as a ticket of two parts: above what it is worth and until when, below what one does with it. */
export const Ticket = ({
  voucher,
  more,
  children,
}: {
  voucher: Voucher;
  /** Its terms, in the merchant's words. */
  more?: string;
  children: ComponentChildren;
}) => (
  <section class={`ticket ${isUsable(voucher) ? '' : 'over'}`}>
    <header>
      <h2>{voucher.title}</h2>
      {!voucher.userGradeIds && <strong>{thresholdText(voucher.maxMoney, '元可用')}</strong>}
      <p>有效期 {validity(voucher, ' - ')}</p>
      {more && <p>{more}</p>}
      <svg class="line-icon" viewBox="0 0 48 48" aria-hidden="true">
        <path d="M8 15h32v6a3.5 3.5 0 0 0 0 7v6H8v-6a3.5 3.5 0 0 0 0-7zM29 15v4m0 3.5v4m0 3.5v4" />
      </svg>
    </header>
    <div class="below">{children}</div>
  </section>
);
