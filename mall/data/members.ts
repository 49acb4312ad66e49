import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto';
import type { UserRecord } from '../../src/shell/server/records';
import { storyIds } from './articles';
import { type Movement, recallPast } from './ledger';
import { traders } from './traders';

/** A member as the mall keeps him. His level gives his discounts and the name of his star. */
export interface Member
  extends Omit<UserRecord, 'star_level' | 'star_name' | 'discount' | 'token' | 'signdate'> {
  /** 1 a man, 2 a woman. */
  user_sex: number;
  user_birthday: number;
  /** Earnings: expected and so far; of an agent; from the alliance and from its regions. */
  user_yj_money: number;
  cumulat_income: number;
  agent_balance: number;
  alliances_money: number;
  alliances_agent_money: number;
  /** Red packets and options that are on their way, and the quota held. */
  yj_user_integral: number;
  expected_option_stock: number;
  points_held: number;
  /** 1: has applied for a shop; 1: the application was approved. */
  is_uog: number;
  uog_state: number;
  alliancesAgentCount: number;
  /** Between the two, in ms, his options bring a dividend; 0 for none. */
  option_start_time: number;
  option_end_time: number;
  /** Draws left in the prize games. */
  prizes_number: number;
  /** The account of the member who brought him. */
  user_referee: string;
  create_time: number;
  password: string;
  /** Empty until he has set one. */
  paypassword: string;
  /** How his balances came about, the earliest first. */
  movements: Movement[];
  signs: Sign[];
  addresses: Address[];
  notices: Notice[];
  dynamics: Dynamic[];
  /** What he keeps: goods, merchants that he follows, and goods that he looked at. */
  favorites: Mark[];
  follows: Mark[];
  trail: Mark[];
}

/** A daily sign-in and the red packets that it brought. */
export interface Sign {
  time: number;
  integral: number;
}

export interface Mark {
  id: number;
  obj_id: number;
  create_time: number;
}

export interface Address {
  id: number;
  consignee_name: string;
  phone: string;
  province: string;
  city: string;
  region: string;
  province_code: string;
  city_code: string;
  region_code: string;
  detailed_address: string;
  postalcode: string;
  /** 1 the default, 2 not. */
  isdefault: number;
  /** 2 for the address that prizes go to. */
  type: number;
}

export interface Notice {
  id: number;
  /** 1 a friend asks for a payment, 2 an article with pictures. */
  mould_id: number;
  is_read: number;
  create_time: number;
  /** JSON text of `{ data: [{ title, content, money, url, image }] }`. */
  content: string;
}

export interface Dynamic {
  id: number;
  /** 1 activity, 3 parcels. */
  type: number;
  title: string;
  content: string;
  is_read: number;
  create_time: number;
}

export interface Level {
  id: number;
  starName: string;
  starSort: number;
  vemkImage: string;
  vemkPrice: number;
  vemkValidity: number;
  /** Percentages of the price, one after another. */
  discount: string;
  /** The most thousandths of a quota that his releases can bring a day. */
  accelerateReleaseNumber: number;
}

/** Passwords are kept as salt and hash only. The hash is a quick one: they live in memory, and tests sign in often. */
export function hashed(password: string, salt = randomBytes(12).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32, { N: 256 }).toString('hex')}`;
}

export function fits(password: string, kept: string): boolean {
  const [salt] = kept.split(':');
  return Boolean(salt) && timingSafeEqual(Buffer.from(hashed(password, salt)), Buffer.from(kept));
}

/** Every member of the film set signs in with the first and pays with the second. */
const password = hashed('lumvia2027');
const paypassword = hashed('202718');

export const createLevels = (files: string): Level[] =>
  (
    [
      ['新会员', 0, 1, '100', 'seedling'],
      ['铜牌达人', 99, 1, '98,98', '3rd-place-medal'],
      ['银牌达人', 299, 1, '97,95', '2nd-place-medal'],
      ['金牌达人', 699, 2, '95,90', '1st-place-medal'],
      ['钻石达人', 1999, 100, '92,85', 'gem-stone'],
    ] as const
  ).map(([starName, vemkPrice, vemkValidity, discount, icon], place) => {
    const vemkImage = `${files}/icons/${icon}.svg`;
    return {
      id: place + 1,
      starName,
      starSort: place,
      vemkImage,
      vemkPrice,
      vemkValidity,
      discount,
      accelerateReleaseNumber: place + 1,
    };
  });

type MemberRow = [
  account: string,
  name: string,
  head: string,
  sex: number,
  star: number,
  balance: number,
  packets: number,
  contribute: number,
];

const rows: MemberRow[] = [
  ['13857126021', '林小满', 'teddy-bear', 2, 4, 326.5, 88, 1240],
  ['13600010002', '赵谷雨', 'panda', 1, 1, 0, 10, 0],
  ['13600010003', '钱白露', 'rabbit', 2, 2, 58.2, 36, 120],
  ['13600010004', '陈立秋', 'fox', 1, 5, 12880, 1560, 23800],
  ['13600010005', '周谷雨', 'cat-face', 2, 5, 9630.4, 880, 18600],
  ['13600010006', '吴惊蛰', 'dog-face', 1, 3, 210, 66, 560],
  ['13600010007', '郑芒种', 'penguin', 2, 3, 415.9, 120, 830],
  ['13600010008', '王大寒', 'koala', 1, 2, 19.9, 5, 60],
];

/** Those whom the first member has brought, whom they have brought, and so on: each with his referee. */
const team: [account: string, name: string, head: string, star: number, spent: number, referee: string][] = [
  ['13710010001', '沈清和', 'bear', 3, 1860.5, '13857126021'],
  ['13710010002', '许知夏', 'cat-face', 3, 928, '13857126021'],
  ['13710010003', '唐小暑', '', 1, 0, '13857126021'],
  ['13710010004', '阿依古丽·买买提江·吐尔逊', 'rabbit', 4, 12899.9, '13857126021'],
  ['13710010005', '何霜降', 'fox', 2, 316, '13857126021'],
  ['13710010006', '韩立冬', 'koala', 2, 88.8, '13857126021'],
  ['13710010007', '冯春分', 'penguin', 4, 2460, '13857126021'],
  ['13710010008', '曹雨水', 'panda', 1, 0, '13857126021'],
  ['13710010009', '彭夏至', '', 2, 59, '13857126021'],
  ['13710010010', '董秋分', 'dog-face', 2, 199, '13857126021'],
  ['13710010011', '袁小雪', 'bear', 1, 0, '13857126021'],
  ['13710010012', '邓冬至', 'panda', 3, 745.6, '13857126021'],
  ['13720020001', '蒋处暑', 'fox', 2, 420, '13710010001'],
  ['13720020002', '魏小寒', 'rabbit', 1, 0, '13710010001'],
  ['13720020003', '范清明', 'koala', 3, 1288, '13710010004'],
  ['13730030001', '方立夏', 'penguin', 2, 96, '13720020001'],
  ['13740040001', '石小满', 'cat-face', 1, 0, '13730030001'],
];

const day = 86_400_000;

export function createMembers(files: string, now: number): Map<number, Member> {
  const first = rows.map(([account, name, head, sex, star, balance, packets, contribute], place) => {
    const id = place + 1;
    return newMember(files, {
      id,
      user_account: account,
      user_name: name,
      user_head: `${files}/avatars/${head}.svg`,
      user_sex: sex,
      user_birthday: Date.UTC(1988 + place, place, 12 + place),
      user_yj_money: star * 12.5,
      cumulat_income: contribute * 0.8,
      alliances_money: star > 4 ? 356.8 : 0,
      yj_user_integral: star * 4,
      expected_option_stock: contribute / 4,
      points_held: contribute / 8,
      is_uog: star > 4 ? 1 : 0,
      uog_state: star > 4 ? 1 : 0,
      alliancesAgentCount: star > 4 ? 1 : 0,
      alliances_agent_money: star > 4 ? 1288 : 0,
      option_start_time: star > 2 ? now - 20 * day : 0,
      option_end_time: star > 2 ? now + 40 * day : 0,
      prizes_number: star,
      star,
      compass: star * 3,
      user_balance: balance,
      user_integral: packets,
      user_contribute: contribute,
      live_currency: star * 60,
      option_stock: star > 2 ? contribute / 2 : 0,
      option_bonus: star > 2 ? contribute / 100 : 0,
      goods_balance: star > 4 ? 5000 : 0,
      // The owners of the nearby shops brought the others.
      user_referee: star > 4 ? '' : (rows[3 + (id % 2)]?.[0] ?? ''),
      create_time: now - (400 - place * 45) * day,
      password,
      paypassword: star > 1 ? paypassword : '',
    });
  });
  settleIn(first[0] as Member, files, now);
  const others = team.map(([user_account, user_name, head, star, spent, user_referee], place) =>
    newMember(files, {
      id: rows.length + place + 1,
      user_account,
      user_name,
      user_head: head && `${files}/avatars/${head}.svg`,
      star,
      user_contribute: spent,
      user_referee,
      create_time: now - (100 - place) * day,
      password,
    }),
  );
  const trading = traders.map(({ head, ...own }) =>
    newMember(files, {
      ...own,
      user_head: `${files}/avatars/${head}.svg`,
      user_balance: own.star > 4 ? 20_000 : 600,
      paypassword,
      create_time: now - 1500 * day,
      password,
      addresses: [
        address(
          1000 + own.id,
          own.user_name,
          own.user_account,
          ['西湖区', '330106'],
          `天目山路 ${own.id} 号`,
          1,
        ),
      ],
    }),
  );
  const all = [...first, ...others, ...trading];
  for (const member of all) recallPast(member, now, member.star > 2 ? member.star * 3.2 : 0);
  return new Map(all.map((member) => [member.id, member]));
}

/** Whom a member has brought himself, or at the second level whom they have brought, and so on. */
export function fansOf(members: Iterable<Member>, member: Member, level = 1): Member[] {
  const all = [...members];
  let found = [member];
  for (let depth = 0; depth < level; depth += 1) {
    const accounts = found.map(({ user_account }) => user_account);
    found = all.filter(({ user_referee }) => accounts.includes(user_referee));
  }
  return found;
}

type Given = 'id' | 'user_account' | 'user_name' | 'user_referee' | 'create_time' | 'password';

/** A member with what is known of him; for the rest he is as on his first day. */
export function newMember(files: string, own: Pick<Member, Given> & Partial<Member>): Member {
  return {
    user_phone: own.user_account,
    user_head: `${files}/avatars/hatching-chick.svg`,
    user_sex: 0,
    user_birthday: 0,
    user_yj_money: 0,
    cumulat_income: 0,
    agent_balance: 0,
    alliances_money: 0,
    alliances_agent_money: 0,
    yj_user_integral: 0,
    expected_option_stock: 0,
    points_held: 0,
    is_uog: 0,
    uog_state: 0,
    alliancesAgentCount: 0,
    option_start_time: 0,
    option_end_time: 0,
    prizes_number: 0,
    star: 1,
    unionid: '',
    is_wechat: 0,
    consecut_check_days: 0,
    clientid: '',
    compass: 0,
    user_balance: 0,
    user_integral: 0,
    user_contribute: 0,
    live_currency: 0,
    option_stock: 0,
    option_bonus: 0,
    goods_balance: 0,
    paypassword: '',
    movements: [],
    signs: [],
    addresses: [],
    notices: [],
    dynamics: [],
    favorites: [],
    follows: [],
    trail: [],
    ...own,
  };
}

/** The member whom one signs in as has been here for a while. */
function settleIn(member: Member, files: string, now: number): void {
  const marks = (ids: number[]) =>
    ids.map((obj_id, place) => ({ id: place + 1, obj_id, create_time: now - place * day }));
  member.signs = [4, 3, 2, 1].map((ago, place) => ({ time: now - ago * day, integral: (place + 1) * 10 }));
  member.consecut_check_days = member.signs.length;
  member.addresses = [
    address(1, '林小满', '13857126021', ['西湖区', '330106'], '文三路 398 号东信大厦 12 楼', 1),
    address(2, '林建国', '13600010009', ['上城区', '330102'], '清波街道河坊街 61 号 2 单元 301 室', 2),
  ];
  member.favorites = marks([10205, 10402, 10701]);
  member.follows = marks([2, 9]);
  member.trail = marks([10205, 10801, 10411, 10501, 10101]);
  const articles = {
    title: '当季土蜂蜜开售',
    content: '海拔 1200 米，一年只取一次',
    url: 'goodDetails.html?id=10205',
  };
  const request = {
    title: '好友代付',
    content: '吴惊蛰请你帮忙付一笔订单',
    money: 39.9,
    url: 'donePayment.html?order_number=20270108000016&pay_money=39.9&user_id=6',
  };
  const bannerOf = (icon: string, headline: string, line: string) =>
    `${files}/tiles/351x159/${icon}/${encodeURIComponent(headline)}/${encodeURIComponent(line)}.svg`;
  const stories = [
    ['秋天的第一锅桂花糖芋苗，从选芋头开始', 'pot-of-food'],
    ['挂面怎么煮才不坨：老师傅的三个习惯', 'steaming-bowl'],
    ['把一罐蜂蜜从蜂箱看到瓶口', 'honey-pot'],
  ].map(([title, picture], place) => ({
    title,
    content: '',
    // The last one was written for WeChat.
    url:
      place < storyIds.length
        ? `mallInforDetail.html?id=${storyIds[place]}`
        : `${files.replace('files', 'weixin')}/s/honey`,
    image: `${files}/${place ? 'goods' : 'tiles/351x159'}/${picture}.svg`,
  }));
  member.notices = [
    notice(
      1,
      2,
      [{ ...articles, image: bannerOf('honey-pot', '一年只取一次', '海拔 1200 米的土蜂蜜') }],
      now - 2 * 3600_000,
    ),
    notice(2, 1, [request], now - day),
    { ...notice(3, 2, stories, now - 9 * day), is_read: 1 },
  ];
  const earlier = Array.from({ length: 12 }, (_, place) => ({
    ...dynamic(
      10 + place,
      1,
      place % 4 ? '签到奖励到账' : '',
      `连续签到第 ${12 - place} 天，<b>${(12 - place) * 5} 红包</b>已放进你的账户，购物时可以抵扣，别忘了用`,
      now - (4 + place) * day,
    ),
    is_read: 1,
  }));
  member.dynamics = [
    dynamic(1, 1, '签到提醒', '你已连续签到 4 天，今天签到可得 50 红包', now - 3600_000),
    dynamic(2, 1, '会员日', '每月 18 日会员日，全场满 199 减 30', now - 3 * day),
    dynamic(3, 3, '包裹已发出', '你购买的“手工空心挂面 6 把”已从杭州发出', now - 5 * 3600_000),
    ...earlier,
  ];
}

const notice = (id: number, mould_id: number, entries: object[], create_time: number): Notice => ({
  id,
  mould_id,
  is_read: 0,
  create_time,
  content: JSON.stringify({ data: entries }),
});

/** Puts a message of the mall among the member's news. */
export function tellMember({ dynamics }: Member, title: string, content: string): void {
  const id = 1 + Math.max(0, ...dynamics.map(({ id }) => id));
  dynamics.unshift(dynamic(id, 1, title, content, Date.now()));
}

const dynamic = (id: number, type: number, title: string, content: string, create_time: number): Dynamic => ({
  id,
  type,
  title,
  content,
  is_read: 0,
  create_time,
});

const address = (
  id: number,
  consignee_name: string,
  phone: string,
  [region, region_code]: [string, string],
  detailed_address: string,
  isdefault: number,
): Address => ({
  id,
  consignee_name,
  phone,
  province: '浙江省',
  city: '杭州市',
  region,
  province_code: '330000',
  city_code: '330100',
  region_code,
  detailed_address,
  postalcode: '310000',
  isdefault,
  type: 1,
});
