import { signal } from '@preact/signals';

/** Yuan, as a number or as the digits of a record or a field. */
export type Amount = number | string;

/**
 * The percentages that the member pays of a price, one after another, such as "95,90". The shell sets them when a
 * page starts.
 */
export const memberDiscount = signal<Amount>(100);

export const dcmAdd = (a: Amount, b: Amount): number => inWholes(a, b, (x, y) => x + y);

export const dcmSub = (a: Amount, b: Amount): number => inWholes(a, b, (x, y) => x - y);

export function accMul(a: Amount, b: Amount): number {
  const x = readDigits(a);
  const y = readDigits(b);
  return (x.digits * y.digits) / 10 ** (x.decimals + y.decimals);
}

export function accDiv(a: Amount, b: Amount): number {
  const x = readDigits(a);
  const y = readDigits(b);
  return (x.digits * 10 ** y.decimals) / (y.digits * 10 ** x.decimals);
}

/** Rounds to `fixed` decimals, halves going up: 2.675 gives 2.68, though the number kept for it lies just below. */
export function roundFixed(num: Amount, fixed: number): number {
  const { decimals } = readDigits(num);
  const whole = numberOf(num) * 10 ** decimals;
  return Math.round(whole / 10 ** (decimals - fixed)) / 10 ** fixed;
}

/**
 * The member's price, not rounded. Type 1 takes every discount of the list; type n from 2 on leaves out the one at
 * place n - 1. A product may name several types, "2,3", and each of them takes its discounts. Without a type there
 * is no member price.
 */
export function calc_discount(money: Amount | null, type?: Amount | null, list?: Amount | null): number | '' {
  if (!type) return '';
  const types = readList(type);
  let price = numberOf(money);
  readList(list || memberDiscount.value).forEach((percentage, position) => {
    for (const one of types) {
      if (one - 2 !== position) price = (price * percentage) / 100;
    }
  });
  return price;
}

/**
 * An amount as it is written wherever members read one: with both decimals, and rounded as it is charged. "--" stands
 * for one that is missing.
 */
export function inYuan(amount?: Amount | null): string {
  const number = numberOf(amount);
  return Number.isFinite(number) ? roundFixed(number, 2).toFixed(2) : '--';
}

/** What is missing is no 0: nothing is free because the mall has sent no price. */
const numberOf = (amount?: Amount | null) =>
  amount === undefined || amount === null || amount === '' ? Number.NaN : Number(amount);

/** The price on a product's card: the member's, less the red packets that a product with `isDesignat` 1 consumes. */
export function newFormatPrice(
  price: Amount,
  discountType?: Amount | null,
  integral?: Amount | null,
  isDesignat?: Amount | null,
): string {
  const memberPrice = calc_discount(price, discountType || 1);
  return inYuan(Number(isDesignat) === 1 ? Math.max(dcmSub(memberPrice, integral ?? 0), 0) : memberPrice);
}

interface Digits {
  digits: number;
  decimals: number;
}

/**
 * 1.25 as 125 with 2 decimals: whole numbers add and multiply without the errors of binary fractions. An amount that is
 * missing is not a number, and neither is what is made of it, so that it cannot pass for 0.
 */
function readDigits(amount: Amount): Digits {
  if (Number.isSafeInteger(amount)) return { digits: Number(amount), decimals: 0 };
  const text = String(amount);
  const [, decimals = ''] = /\.(\d*)/.exec(text) ?? [];
  return { digits: Number(text.replace('.', '')), decimals: decimals.length };
}

/** Computes with both as whole numbers of the same fraction: 1.25 and 3 as 125 and 300 hundredths. */
function inWholes(a: Amount, b: Amount, compute: (a: number, b: number) => number): number {
  const [x, y] = [readDigits(a), readDigits(b)];
  const scale = 10 ** Math.max(x.decimals, y.decimals);
  const whole = ({ digits, decimals }: Digits) => (digits * scale) / 10 ** decimals;
  return compute(whole(x), whole(y)) / scale;
}

function readList(list: Amount): number[] {
  return String(list).split(',').map(Number);
}
