import { type Amount, accDiv, accMul, roundFixed } from '../../shell/values/money';

/** What the merchant no longer earns when a whole line comes back: its pieces at their rounded share of the profit. */
export const deductedProfit = (profit: Amount, product_number: number): number =>
  accMul(roundFixed(accDiv(profit, product_number), 2), product_number);
