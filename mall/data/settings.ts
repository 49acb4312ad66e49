/*
 * Supplies the fixed data of a mall: company details by edition, payment ways, the dictionary and
 * the package version. Builders that take `files` put it in front of the picture and package paths
 * they return. The tables at module level are only read, and each call makes new records from
 * them. Order matters in the word lists and rules, because places become ids.
 */
import type { DictionaryEntry, MallDetail, PackageVersion, PaymentWay } from '../../src/shell/server/records';

export function createDetails(files: string, name: string, default_referee: string): Map<number, MallDetail> {
  const editions: [edition: number, title: string, about: string][] = [
    [1, name, '我们替会员去产地、去工厂，把一样东西从头看到尾，再决定要不要卖。'],
    [2, 'Vantaro 健康', '把饭吃好，把觉睡好。需要补充的，我们帮您挑。'],
    [3, 'Ocurel 视界', '从孩子的第一副眼镜，到爸妈的老花镜。'],
    [11, '代理商平台', '代理商在这里进货、发货、查看收益。'],
  ];
  const details = editions.map(([edition, title, about]) => {
    const about_us = `<h3>关于${title}</h3><p>${about}</p><p><img src="${files}/logo.svg" width="80"></p><p>客服时间：每天 9:00 至 21:00</p>`;
    const detail = {
      title,
      about_us,
      logo: `${files}/logo.svg`,
      is_show_paynumber: 1,
      default_referee,
      kfrx: '400-820-2027',
    };
    // `as const` keeps the pair a tuple, which the Map needs. Edition 5 gets the very object of
    // edition 1, so a change to one shows in the other.
    return [edition, detail] as const;
  });
  // Edition 5 is the main mall with another tab in front.
  return new Map([...details, [5, details[0]?.[1] as MallDetail]]);
}

export interface ListedPaymentWay extends PaymentWay {
  is_default: number;
  payment_logo: string;
}

/**
 * Two ways share a title, so tell them apart by code. A way without an app gets an empty `app_id`.
 */
const ways: [code: number, title: string, mark: string, app?: string][] = [
  [1, '余额支付', '余'],
  [2, '微信支付', '微', 'wx20270108shop'],
  [4, '微信支付', '微', 'wx20270108app'],
  [6, '支付宝支付', '支'],
  [5, '好友代付', '友'],
  [7, '线下支付', '线'],
];

export const createPaymentWays = (files: string): ListedPaymentWay[] =>
  ways.map(([dict_code, title, mark, app_id = '']) => ({
    dict_code,
    title,
    app_id,
    is_default: dict_code === 2 ? 1 : 0,
    payment_logo: `${files}/ways/${mark}.svg`,
  }));

/**
 * Keyed by dictionary type, with names split at ASCII commas. A name put in the middle shifts the
 * ids and codes of all after it.
 */
const words: Record<number, string> = {
  1: '正品保证,七天无理由退换,极速发货,坏损包赔,提供发票',
  2: '不想要了,地址或电话填错了,商品选错了,重复下单,忘记用优惠券,商家缺货,其他原因',
  3: '中国工商银行,中国农业银行,中国银行,中国建设银行,交通银行,招商银行,中国邮政储蓄银行,中信银行,浦发银行,兴业银行',
  6: '七天无理由退货,商品与描述不符,质量问题,少件或漏发,收到时已破损,尺码不合适,发错货,其他原因',
};

/**
 * The texts of rules. Pages find each by its place, so new ones come last. The dictionary that holds them goes on with
 * what a company can promise its customers when it opens a shop.
 */
const rules: [name: string, comment: string][] = [
  ['排行榜规则', '按当月累计消费金额排名，每天零点更新。\n退款订单不计入。\n排名仅作展示，不作为奖励依据。'],
  ['期权规则', '期权由平台按贡献度赠送。\n持有期间按季度参与分红。\n转赠后不可撤回，请核对对方账号。'],
  ['阅读奖励规则', '读完文章即可领取红包，每篇限领一次。'],
  ['红包规则', '红包可在购物时抵扣，不可提现。\n订单退款后，已使用的红包原路退回。'],
];

export function createDictionary(): Map<number, DictionaryEntry[]> {
  // The third name of type 2 gets id 2 * 100 + 2 + 1 = 203 and code "3". Ids of neighbouring types
  // stay apart up to 100 entries each.
  const entries = (type: number, list: [name: string, comment: string][]) =>
    list.map(([name, comment], place) => ({
      id: type * 100 + place + 1,
      code: String(place + 1),
      name,
      comment,
    }));
  // `Object.entries` gives the keys as strings. Without `Number`, a lookup by numeric type would
  // find nothing.
  const lists = Object.entries(words).map(([type, names]) => {
    const list = names.split(',').map((name): [string, string] => [name, '']);
    return [Number(type), entries(Number(type), list)] as const;
  });
  // The names of type 1 appear again in type 11, behind the four rules: there they have ids 1105
  // to 1109, not 101 to 105. Another rule would move them up by one.
  const promises = (words[1] ?? '').split(',').map((name): [string, string] => [name, '']);
  return new Map([...lists, [11, entries(11, [...rules, ...promises])]]);
}

export const createVersion = (files: string): PackageVersion => ({
  android_change: 0,
  android_varsion: '3.8.0',
  android_path: `${files}/packages/android.zip`,
  ios_change: 0,
  ios_varsion: '3.8.0',
  ios_path: `${files}/packages/ios.zip`,
  topic_notes: '',
});
