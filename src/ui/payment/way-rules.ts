import type { PaymentWay as Way } from 'shell';

export type { Way };

/** What a product costs when it is paid in one way. */
export interface WayPrice {
  product_id: number;
  /** The `dict_code` of the way. */
  pay_type: number;
  pay_money: number;
  /** 1: the way that the product is usually paid in. */
  is_default: number;
}

export interface Circumstances {
  ways: Way[];
  /** The codes that the member's level permits. */
  permitted: number[];
  prices: WayPrice[];
  setting: 'app' | 'wechat' | 'browser';
  /** The code of WeChat inside the app, where it has prices of its own. */
  payAppWeChatId: number;
  /** Whether the goods may be paid offline. */
  offline: boolean;
}

export const balanceCode = 1;
const weChatCode = 2;
const offlineCode = 7;

/**
 * The ways in which goods can be paid: the member's level permits them and every product has a price for them. A
 * product without any price limits nothing.
 */
export function offeredWays({
  ways,
  permitted,
  prices,
  setting,
  payAppWeChatId,
  offline,
}: Circumstances): Way[] {
  const codesOf = new Map<number, Set<number>>();
  for (const { product_id, pay_type } of prices) {
    const codes = codesOf.get(Number(product_id)) ?? new Set();
    codesOf.set(Number(product_id), codes.add(Number(pay_type)));
  }
  return ways
    .map((way) => ({ ...way, dict_code: Number(way.dict_code) }))
    .filter(({ dict_code }) => dict_code !== payAppWeChatId)
    .map((way) =>
      setting === 'app' && way.dict_code === weChatCode ? { ...way, dict_code: payAppWeChatId } : way,
    )
    .filter(({ dict_code, title }) => {
      if (dict_code === offlineCode && !offline) return false;
      if (setting === 'wechat' && title.includes('支付宝')) return false;
      return permitted.includes(dict_code) && [...codesOf.values()].every((codes) => codes.has(dict_code));
    });
}

/** The way that goods are paid in unless the member chooses: the last that their prices name, or else the first. */
export function usualWay(offered: Way[], prices: WayPrice[]): Way | undefined {
  const isUsual = ({ dict_code }: Way) =>
    Number(prices.find(({ pay_type }) => Number(pay_type) === dict_code)?.is_default) === 1;
  return offered.filter(isUsual).pop() ?? offered[0];
}

/** The way that an order is paid in unless the member chooses: the one that it was placed with, if it is offered. */
export function wayOfOrder(offered: Way[], advance_pay: number): Way | undefined {
  const own = offered.find(({ dict_code }) => dict_code === Number(advance_pay));
  return own ?? offered.filter(({ is_default }) => Number(is_default) === 1).pop() ?? offered[0];
}

/** WeChat and Alipay can't take 0: whoever has nothing to pay is charged a cent there, and sees it before. */
export const leastAmount = (title = ''): number => (/微信|支付宝/.test(title) ? 0.01 : 0);

/** How a payment is carried out, which only the words in the way's title tell. */
export function carrierOf(title: string, otherwise: 'offline' | 'friend' = 'offline') {
  const words = { 微信: 'weChat', 支付宝: 'alipay', 余额: 'balance', 代付: 'friend' } as const;
  const [, carrier = otherwise] = Object.entries(words).find(([word]) => title.includes(word)) ?? [];
  return carrier;
}
