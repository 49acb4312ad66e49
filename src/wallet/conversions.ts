import { keyIn } from '../shell/addresses/query';
import { accDiv, accMul, roundFixed } from '../shell/values/money';

/** What a contribution is worth: in yuan, and in options. */
export interface ContributionRatios {
  contributeBalance: number;
  contributeOption: number;
}

/** Turning contribution into something else, or something else into it: what the mall calls it, and what each is. */
interface Conversion {
  name: string;
  worth: keyof ContributionRatios;
  /** What is given up is contribution. */
  isGiven: boolean;
}

const conversions: Record<string, Conversion> = {
  11: { name: '余额转贡献度', worth: 'contributeBalance', isGiven: false },
  12: { name: '贡献度转金额', worth: 'contributeBalance', isGiven: true },
  21: { name: '期权转贡献度', worth: 'contributeOption', isGiven: false },
  22: { name: '贡献度转期权', worth: 'contributeOption', isGiven: true },
};

export const conversionOf = (type: string | number | undefined): Conversion | undefined =>
  conversions[keyIn(conversions, String(type)) ?? ''];

/** What one unit of what is given up brings. */
export function ratioOf({ worth, isGiven }: Conversion, ratios: ContributionRatios): number {
  const ratio = Number(ratios[worth]);
  return isGiven ? ratio : roundFixed(accDiv(1, ratio), 4);
}

/** What a sum brings. The mall credits as much as the page has shown. */
export const convertedBy = (conversion: Conversion, number: number, ratios: ContributionRatios): number =>
  roundFixed(accMul(number, ratioOf(conversion, ratios)), 2);
