import { accDiv, accMul, dcmAdd, roundFixed } from '../shell/values/money';

/** What whoever pays for a friend is charged: the order's amount, and `percentage` of it as a fee. */
export function withFee(amount: number | string, percentage: number | string): { fee: number; sum: number } {
  const fee = roundFixed(accDiv(accMul(amount, percentage), 100), 2);
  return { fee, sum: dcmAdd(amount, fee) };
}
