import type { Mall } from '../mall';

/** A message between a member and a shop's service. */
export interface ChatMessage {
  /** The accounts of who has written it, and to whom. */
  from: string;
  to: string;
  text: string;
  time: number;
  /** By which its sender knows it again; those of other days need none. */
  mark: string;
  isRead: boolean;
}

/** Who answers for the shops that have no owner of their own: 陈立秋. */
const clerk = 4;

/** The shop with this account in the service chat. */
export const shopOf = (mall: Mall, account: string) =>
  [...mall.merchants.values()].find(({ service_account }) => service_account === account);

/** The member who answers under a shop's account. */
export const staffOf = (mall: Mall, account: string): number | undefined => {
  const shop = shopOf(mall, account);
  return shop && (shop.store?.userId ?? clerk);
};

const minute = 60_000;
const day = 24 * 60 * minute;

/** What was said before: by the shopper with this account, or (`true`) by the shop's service. */
const past: [shopper: string, ago: number, said: [isShop: boolean, text: string][]][] = [
  [
    '13857126021',
    4 * day,
    [
      [false, '上次的蜂蜜收到了，罐子封得很好'],
      [true, '谢谢您！放阴凉处就好，天冷起了结晶，温水化开照样香'],
      [false, '好的，记住了'],
      [true, '喝完随时来'],
    ],
  ],
  [
    '13600010006',
    day,
    [
      [false, '香菇能寄到新疆吗？'],
      [true, '可以的，五天左右到'],
    ],
  ],
  ['13710010004', 3 * 60 * minute, [[false, '核桃要薄皮的，礼盒里可以换成两罐蜂蜜吗？']]],
  [
    '13600010003',
    20 * minute,
    [
      [false, '你好'],
      [false, '木耳泡多久合适？'],
      [false, '在吗'],
    ],
  ],
];

/** What has been said to 秦岭山货铺 so far, the earliest first. */
export function createChats(shop: string, now: number): ChatMessage[] {
  return past.flatMap(([shopper, ago, said]) =>
    said.map(([isShop, text], place) => ({
      from: isShop ? shop : shopper,
      to: isShop ? shopper : shop,
      text,
      time: now - ago + place * minute,
      mark: '',
      isRead: said.some(([isAnswer]) => isAnswer),
    })),
  );
}
