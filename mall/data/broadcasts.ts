import type { Gift, KeptMessage, LiveBook, LiveUser } from '../../src/media/live/records';

export interface Anchor extends Omit<LiveUser, 'liveFollowCount' | 'isLiveFollow'> {
  id: number;
  /** The members who follow him. */
  followers: Set<number>;
}

export interface Broadcast extends LiveBook {
  /** The numbers of its goods; what sells best comes first. */
  products: number[];
  highlights: string[];
  likes: number;
  /** The members who have watched it. */
  viewers: Set<number>;
  /** The earliest first. */
  messages: KeptMessage[];
  /** Its anchor has begun it, so that his picture is taken. */
  hasBegun?: boolean;
}

/** The number of the broadcast that is always on the air: a film that is repeated. */
export const endless = 1;

const hour = 3_600_000;

/** 陈立秋 broadcasts himself; 秦岭山货铺 is always on the air. */
export function createAnchors(files: string): Anchor[] {
  return [
    {
      id: 1,
      userId: 5,
      liveName: '秦岭山货铺',
      liveLogo: `${files}/logos/honey-pot.svg`,
      liveAnnouncement: '今晚蜂蜜、核桃、木耳都是会员价↵下单备注“直播间”，随箱送木勺',
      fictitiousFollow: 2000,
      followers: new Set([2, 3, 6]),
    },
    {
      id: 2,
      userId: 4,
      liveName: '陈立秋',
      liveLogo: `${files}/avatars/fox.svg`,
      liveAnnouncement: '每周三晚上八点，带你逛产地',
      fictitiousFollow: 300,
      followers: new Set([5]),
    },
  ];
}

type Row = [liveId: number, cover: string, title: string, from: number, to: number, products: number[]];

export function createBroadcasts(files: string, now: number, anchors: Anchor[]): Broadcast[] {
  const rows: Row[] = [
    [1, 'honey-pot', '秦岭山货，现摇现装', -2 * hour, 24 * 365 * hour, [10205, 10111, 10206, 10115]],
    [2, 'cooking', '一口好锅，一桌好菜', -hour / 2, 6 * hour, [10705, 10706, 10707, 10212]],
    [1, 'chestnut', '新栗子开园', 26 * hour, 28 * hour, [10206, 10207]],
    [2, 'bouquet', '春天的第一束花', -50 * hour, -48 * hour, [10703, 10704, 10701]],
  ];
  return rows.map(([liveId, cover, title, from, to, products], place) => {
    const anchor = anchors.find(({ id }) => id === liveId);
    return {
      id: place + 1,
      liveId,
      userId: anchor?.userId ?? 0,
      liveName: anchor?.liveName ?? '',
      liveLogo: `${files}/tiles/351x176/${cover}.svg`,
      isLive: Number(place + 1 === endless),
      startTime: now + from,
      endTime: now + to,
      checkCount: 0,
      personNumber: 260 * (place + 1),
      shareTitle: title,
      shareLogo: '',
      playbackUrl: now + to < now ? `,${files}/films/kitchen.mp4` : '',
      products,
      highlights: ['产地直发，48 小时到家', '会员价再减红包', '坏果包赔'],
      likes: 1280,
      viewers: new Set(),
      messages: [],
    };
  });
}

export function createGifts(files: string): Gift[] {
  const rows: [title: string, icon: string, currency: number, type: number, animate: string][] = [
    ['小心心', 'red-heart', 1, 1, 'bounceIn'],
    ['棒棒糖', 'lollipop', 2, 1, 'fadeInUp'],
    ['玫瑰', 'rose', 5, 1, 'fadeInUp'],
    ['蜂蜜罐', 'honey-pot', 10, 1, 'bounceIn'],
    ['奶茶', 'bubble-tea', 20, 1, 'fadeInLeft'],
    ['花束', 'bouquet', 52, 1, 'bounceIn'],
    ['跑车', 'racing-car', 188, 1, 'fadeInLeft'],
    ['火箭', 'rocket', 520, 1, 'fadeInUp'],
    ['红包', 'red-envelope', 8, 2, 'bounceIn'],
  ];
  return rows.map(([title, icon, currency, type, animate], place) => ({
    id: place + 1,
    title,
    image: `${files}/icons/${icon}.svg`,
    currency,
    type,
    animate,
  }));
}

/** The live coins that one yuan buys. */
export const coinsPerYuan = 10;
