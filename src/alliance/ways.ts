import { dcmSub } from '../shell/values/money';

/**
 * A sum is paid through WeChat, from the balance, or from the balance with WeChat for the rest. The shopper says only
 * whether the balance is used: WeChat comes in by itself as soon as there is too little of it.
 */
export interface Funds {
  usesBalance: boolean;
  /** Yuan; 0 as long as nothing is typed. */
  amount: number;
  balance: number;
}

export const usesWeChat = ({ usesBalance, amount, balance }: Funds) => !usesBalance || amount > balance;

/** What WeChat pays beside the balance. */
export const restOf = ({ usesBalance, amount, balance }: Funds) =>
  usesBalance && amount > balance ? dcmSub(amount, balance) : 0;

/** Whether the balance is used after a tap on one of the two ways. WeChat alone takes its place only where it is enough. */
export function afterTap(way: 'balance' | 'weChat', funds: Funds): boolean {
  const { usesBalance, amount, balance } = funds;
  if (way === 'balance') return !usesBalance;
  return usesBalance && !(balance > amount);
}
