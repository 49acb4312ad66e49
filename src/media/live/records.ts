import type { Product } from '../../catalogue/records';

/** A broadcast: planned, running or over. */
export interface LiveBook {
  id: number;
  /** The anchor's number, and that of his account as a member. */
  liveId: number;
  userId: number;
  liveName: string;
  /** The broadcast's cover. */
  liveLogo: string;
  /** 1 while the anchor's picture comes in. */
  isLive: number;
  /** When it was planned to begin and to end, in ms. */
  startTime: number;
  endTime: number;
  /** Those who watch, and how many more are shown. */
  checkCount: number;
  personNumber: number;
  /** Empty: a shared link says the usual, and shows the cover. */
  shareTitle: string;
  shareLogo: string;
  /** The parts of its recording, joined by ",". The first is never played: the mall leaves it empty. */
  playbackUrl: string;
}

export interface ListedBroadcast extends LiveBook {
  watchNumber: number;
  liveUser: Pick<LiveUser, 'userId'>;
}

export interface LiveUser {
  userId: number;
  liveName: string;
  liveLogo: string;
  /** Line ends are written as "↵". */
  liveAnnouncement: string;
  /** What his own page adds to the number of his followers. */
  fictitiousFollow: number | string;
  liveFollowCount: number;
  /** 1: the member who asks follows him. */
  isLiveFollow: number;
}

export interface BroadcastProduct {
  /** 0 for what sells best. */
  proorder: number;
  productMap: Product;
}

export interface Gift {
  id: number;
  title: string;
  image: string;
  currency: number;
  /** 1: it costs live coins, else red packets. */
  type: number;
  /** How it comes into the room. */
  animate: string;
}

/** What was said in a room; of type 2, that somebody came. */
export interface KeptMessage {
  type: number;
  userName: string;
  message: string;
  /** The mark that the message carried when it was sent. */
  idempotency_key?: string;
}

/** What a page says to its room. Texts that name nobody and say nothing only bring the others new figures. */
export interface RoomMessage {
  username: string;
  content: string;
  isjoin?: 1;
  /** A gift, by its place in the mall's list. */
  hoverIndex?: string;
  isreward?: 1;
  /** Somebody buys the product of this picture. */
  image?: string;
  isbuy?: 1;
}

/** What everybody in a room hears of each message. */
export interface RoomFrame {
  message: RoomMessage & { idempotency_key?: string };
  followCount: number;
  checkCount: number;
  liveLikeNumber: number;
  isLive?: number | string;
}
