import { accDiv, accMul, roundFixed } from '../../shell/values/money';

/** The live coins that one gets for so many yuan. `rate`: how many one yuan buys. */
export const coinsFor = (yuan: number, rate: number): number => roundFixed(accMul(yuan, rate), 0);

/** What so many coins cost, in yuan: there are only whole ones, so it may differ from what one wanted to spend. */
export const priceOf = (coins: number, rate: number): number => roundFixed(accDiv(coins, rate), 2);

/** The number that a text begins with, as it was typed. */
export const leadingNumber = (text: string): string => /^\d+(\.\d*)?/.exec(text)?.[0] ?? '';
