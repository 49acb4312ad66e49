import './voucher-head.css';
import type { ComponentChildren } from 'preact';
import { type Voucher, validity } from './voucher';

/** What a voucher is worth, and until when. */
export const VoucherHead = ({ voucher, children }: { voucher: Voucher; children?: ComponentChildren }) => (
  <header class="voucher-head">
    <h2>{voucher.title}</h2>
    {!voucher.userGradeIds && <strong>满{voucher.maxMoney}元可用</strong>}
    <p>有效期 {validity(voucher, ' - ')}</p>
    {children}
  </header>
);
