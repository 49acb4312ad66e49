/** Nobody has more digits than these, and longer sums would not fit the screen. */
export const longestAmount = 12;

/** A sum of money after one more key: a digit, "." or "delete". It has no needless zeros and two decimals at most. */
export function afterKey(amount: string, key: string): string {
  if (key === 'delete') return amount.slice(0, -1);
  if (amount.length === longestAmount) return amount;
  const [yuan = '', cents] = amount.split('.');
  if (key === '.') return cents === undefined ? `${yuan || '0'}.` : amount;
  if (cents?.length === 2 || amount === '0' || (amount === '0.0' && key === '0')) return amount;
  return amount + key;
}
