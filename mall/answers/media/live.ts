/*
 * Answers the phone's requests about live broadcasts, and runs their rooms over sockets. Requests,
 * the video stream and the rooms work on the same broadcast objects and change them in place, so a
 * like or a viewer counted in one place shows in the others. An anchor's save request sets
 * hasBegun, which lets his picture in; the stream then reports changes through setLive, which
 * tells the room. In a room, what is said is first kept for later visitors and then sent out in a
 * frame with the current counts.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { streamKey } from '../../../src/media/live/addresses';
import type { RoomFrame, RoomMessage } from '../../../src/media/live/records';
import { roundFixed } from '../../../src/shell/values/money';
import { type Answers, refuse } from '../../answer';
import {
  type Anchor,
  type Broadcast,
  coinsPerYuan,
  createAnchors,
  createBroadcasts,
  createGifts,
  endless,
} from '../../data/broadcasts';
import { moveBalance } from '../../data/ledger';
import { checkPayPassword } from '../../data/pay-passwords';
import { listed } from '../../data/products';
import { numberedPage } from '../../lists';
import { type Mall, type Member, partOf } from '../../mall';
import { ownPicture } from '../../pictures/own-pictures';
import { ownLink } from '../../pictures/qr-code';
import { playViewers } from '../../played-viewers';
import { isAnybodyIn, type Message, type Sockets, tell } from '../../sockets';
import { endStream, frameSize, keepRecording, stream } from '../../streams';

const anchors = partOf((mall) => createAnchors(mall.files));
export const broadcasts = partOf((mall) => createBroadcasts(mall.files, Date.now(), anchors(mall)));
const gifts = partOf((mall) => createGifts(mall.files));

/**
 * Ids arrive as text, hence Number. A missing id becomes NaN, which equals nothing, so it is
 * refused just like an unknown one. Callers go on without a check of their own, since refuse
 * doesn't return.
 */
const broadcastOf = (mall: Mall, id?: string | number): Broadcast =>
  broadcasts(mall).find((broadcast) => broadcast.id === Number(id)) ?? refuse('直播不存在');
const anchorOf = (mall: Mall, id?: string | number): Anchor =>
  anchors(mall).find((anchor) => anchor.id === Number(id)) ?? refuse('主播不存在');

/** The stream key begins with the tenant, which this mall doesn't know. */
const broadcastOfKey = (mall: Mall, key = '') =>
  broadcasts(mall).find(({ id }) => key.endsWith(streamKey('', id)));

/** What everybody may know of a broadcast. */
function shown({ products, highlights, likes, viewers, messages, hasBegun, ...record }: Broadcast) {
  // The viewers leave as a number only, not as the ids of members. Products, highlights, likes and
  // messages have requests of their own below.
  return { ...record, checkCount: viewers.size };
}

/**
 * The counts travel with whatever is said, so any message brings the room up to date. They are
 * read at the moment of the call: change the broadcast first and make the frame afterwards.
 */
function frameFor(mall: Mall, broadcast: Broadcast, message: RoomFrame['message']): RoomFrame {
  return {
    message,
    followCount: anchorOf(mall, broadcast.liveId).followers.size,
    checkCount: broadcast.viewers.size,
    liveLikeNumber: broadcast.likes,
    isLive: broadcast.isLive,
  };
}

/**
 * Entering and telling must agree on this name, or messages miss the people in the room. Broadcast
 * 7 of anchor 3 has the room live/3/7.
 */
const roomOf = ({ id, liveId }: Broadcast) => `live/${liveId}/${id}`;

/** Notes whether an anchor's picture comes in. Who is in the room learns of it at once. */
export function setLive(mall: Mall, broadcast: Broadcast, isLive: boolean): void {
  // Kept as 0 or 1. It has to be set before the next line, because frameFor reads it from the
  // broadcast.
  broadcast.isLive = Number(isLive);
  // The empty message makes this a pure notice of state. It doesn't pass through keep, so it
  // leaves nothing in the history.
  tell(mall, roomOf(broadcast), frameFor(mall, broadcast, { username: '', content: '' }));
}

/** The streaming server, as far as it has to do with the mall: an anchor's picture is taken once he has begun. */
export function sendStream(mall: Mall, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const watch = {
    // False for an unknown key, before the anchor has begun, and again after end has cleared
    // hasBegun.
    maySend: (key: string) => Boolean(broadcastOfKey(mall, key)?.hasBegun),
    change(key: string, isLive: boolean) {
      const broadcast = broadcastOfKey(mall, key);
      // A key that belongs to no broadcast is passed over here, where the requests would refuse
      // it.
      if (broadcast) setLive(mall, broadcast, isLive);
    },
    runsSince(key: string) {
      const broadcast = broadcastOfKey(mall, key);
      // Only the endless broadcast has a start time to count from; the others give undefined.
      return broadcast?.id === endless ? broadcast.startTime : undefined;
    },
  };
  return stream(mall, watch, request, response);
}

/**
 * Works once for each beginning: a second call finds hasBegun cleared and returns, so the end time
 * and the recording stay as they were.
 */
function end(mall: Mall, broadcast: Broadcast): void {
  if (!broadcast.hasBegun) return;
  broadcast.hasBegun = false;
  broadcast.endTime = Date.now();
  // hasBegun is already false here, so maySend turns down a picture that arrives while the stream
  // is being closed. Without a film, playbackUrl keeps its old value.
  const film = endStream(mall, streamKey('', broadcast.id));
  if (film) broadcast.playbackUrl = `,${keepRecording(mall, broadcast.id, film)}`;
  setLive(mall, broadcast, false);
}

export const answers: Answers = {
  /** Those on the air come first, then the next ones, then what can be watched again. */
  'phone/liveBook/iPage'({ mall, params }) {
    const now = Date.now();
    // A broadcast off the air whose endTime is still to come ranks 1, one whose endTime has passed
    // ranks 2. As end sets endTime to the present, a broadcast ended early moves to the last group
    // at once.
    const rank = ({ isLive, endTime }: Broadcast) => (isLive ? 0 : endTime > now ? 1 : 2);
    // toSorted makes a copy and leaves the mall's own list as it is. Within a rank the earlier
    // start comes first.
    const all = broadcasts(mall).toSorted((a, b) => rank(a) - rank(b) || a.startTime - b.startTime);
    const records = numberedPage(all, params).map((broadcast) => ({
      ...shown(broadcast),
      watchNumber: broadcast.personNumber + broadcast.viewers.size,
      liveUser: { userId: broadcast.userId },
    }));
    return { records, total: all.length };
  },

  'phone/liveBook/getById': ({ mall, params }) => shown(broadcastOf(mall, params.id)),

  'phone/liveUser/select'({ mall, params, visitor }) {
    const { followers, ...anchor } = anchorOf(mall, params.id);
    // A visitor without an account may ask too. The search then falls back to the id 0 instead of
    // refusing him.
    const isLiveFollow = Number(followers.has(visitor()?.id ?? 0));
    return { ...anchor, liveFollowCount: followers.size, isLiveFollow };
  },

  'phone/liveBookProduct/iPage'({ mall, params }) {
    const { products } = broadcastOf(mall, params.liveBookId);
    // Ids without a product in the mall are dropped, but proorder stays the place in the
    // broadcast's own list. If the second of three is unknown, the records have proorder 0 and 2,
    // and the total is 2.
    const all = products.flatMap((id, proorder) => {
      const product = mall.products.get(id);
      return product ? [{ proorder, productMap: listed(product) }] : [];
    });
    return { records: numberedPage(all, params), total: all.length };
  },

  'liveBookMessage/iPage'({ mall, params }) {
    const { messages } = broadcastOf(mall, params.liveBookId);
    // Messages are kept in the order in which they were said, so a reversed copy puts the newest
    // on the first page.
    return { records: numberedPage(messages.toReversed(), params), total: messages.length };
  },

  'phone/liveBookHighlights/list': ({ mall, params }) =>
    broadcastOf(mall, params.liveBookId).highlights.map((highlights) => ({ highlights })),

  'phone/liveLike/getLiveLikeNumber': ({ mall, params }) => broadcastOf(mall, params.liveBookId).likes,

  'phone/liveLike/add'({ mall, params, member }) {
    // Called for its refusal alone: without a member, no like is counted.
    member();
    // Nobody is told at this point. The room sees the new number with its next frame.
    broadcastOf(mall, params.liveBookId).likes += 1;
  },

  'phone/liveFollow/add'({ mall, params, member }) {
    anchorOf(mall, params.liveId).followers.add(member().id);
  },

  'phone/liveFollow/remove'({ mall, params, member }) {
    anchorOf(mall, params.liveId).followers.delete(member().id);
  },

  'phone/liveConfigure/getOne': () => ({ liveCurrencyProport: coinsPerYuan }),

  'phone/liveCurrency/list': ({ mall }) => gifts(mall),

  'phone/liveBookCurrency/rewardsAnchor'({ mall, params, member }) {
    const own = member();
    const gift = gifts(mall).find(({ id }) => id === Number(params.liveCurrencyId)) ?? refuse('礼物不存在');
    // The result isn't needed. The call refuses an unknown broadcast before anything is taken from
    // the member.
    broadcastOf(mall, params.liveBookId);
    // Gifts of type 1 cost live_currency, and the lines below deal with them. The others are paid
    // from user_integral.
    if (gift.type !== 1) return moveBalance(own, 'user_integral', -gift.currency, 145);
    if (own.live_currency < gift.currency) refuse('您的直播币不足，请先充值!');
    moveBalance(own, 'live_currency', -gift.currency, 145);
  },

  /** The coins say what is paid for them. */
  'phone/liveCurrencyRecord/recharge'({ mall, params, member }) {
    const own = member();
    const coins = Number(params.currency);
    // Missing or unreadable text becomes NaN and fails the test for an integer; zero, negative
    // numbers and fractions are refused too.
    if (!Number.isInteger(coins) || coins <= 0) refuse('请输入正确的金额');
    checkPayPassword(mall, own, params.payPassword);
    // The money goes first, so that a failure here gives out no coins. If a yuan bought 10 coins,
    // 25 coins would take 2.5 from user_balance and add 25 to live_currency.
    moveBalance(own, 'user_balance', -roundFixed(coins / coinsPerYuan, 2), 141);
    moveBalance(own, 'live_currency', coins, 141);
  },

  'phone/liveBookCode/getLivePreviewCode'({ mall, params, member }) {
    const { id, liveId, userId } = broadcastOf(mall, params.id);
    const query = `id=${id}&liveId=${liveId}&userId=${userId}&s=1&user_referee=${member().user_account}`;
    const link = `${ownLink(mall, params.url)}?${query}`;
    return mall.files + ownPicture('invitations', { kind: 1, member: member().user_name ?? '', link });
  },

  /** Only the anchor begins (1) and ends (2) his broadcast. What has ended can be watched again from then on. */
  'phone/liveBroadcastRecord/save'({ mall, params, member }) {
    const broadcast = broadcastOf(mall, params.liveBookId);
    if (broadcast.userId !== member().id) refuse('您不是该直播的主播');
    // Ending stands before the test of endTime, so an anchor can still end a broadcast that has
    // run past its planned time. Beginning can't be repeated after the end, because end moves
    // endTime into the past.
    if (params.type === '2') return end(mall, broadcast);
    if (broadcast.endTime < Date.now()) refuse('直播已结束');
    broadcast.hasBegun = true;
  },

  /** What the object store knows of a film, as a text of its own form. */
  async 'qiniu/avinfo'({ mall, params }) {
    // The query is cut off, as only the path names the film.
    const size = await frameSize(mall, params.url?.replace(/\?.*/, '') ?? '');
    return JSON.stringify({ streams: [size ?? refuse('没有媒体信息')] });
  },
};

/** Rooms begin with what was said before, but not with what was bought. */
function keep({ messages }: Broadcast, { username, content, isjoin, isbuy, idempotency_key }: Said): void {
  // Messages without text, which serve only to carry counts, aren't kept either.
  if (!content || isbuy) return;
  messages.push({ type: isjoin ? 2 : 1, userName: username, message: content, idempotency_key });
}

type Said = RoomFrame['message'];

export const sockets: Sockets = {
  /** `live/<own number>/<anchor>/<stream key>` */
  live: {
    enter({ mall, member, path: [own, liveId, key] }) {
      const broadcast = broadcastOfKey(mall, key);
      // All three parts of the path must fit: the key an existing broadcast, the number the member
      // himself, and the anchor that broadcast. The refusal is the same for each.
      if (!broadcast || Number(own) !== member.id || Number(liveId) !== broadcast.liveId)
        refuse('直播不存在');
      // The anchor isn't his own viewer. Others are kept by id, so coming in again doesn't raise
      // the count.
      if (member.id !== broadcast.userId) broadcast.viewers.add(member.id);
      if (broadcast.id === endless) {
        // Played viewers take the same way as real ones, through keep and then tell. The callback
        // answers whether somebody is still in the room.
        playViewers(mall, (message) => {
          keep(broadcast, message);
          tell(mall, roomOf(broadcast), frameFor(mall, broadcast, message));
          return isAnybodyIn(mall, roomOf(broadcast));
        });
      }
      return roomOf(broadcast);
    },
    hear(said, caller) {
      const { mall, member, path } = caller;
      const broadcast = broadcastOfKey(mall, path[2]) ?? refuse('直播不存在');
      const { username, content, isjoin, ...rest } = said as Partial<RoomMessage> & Message;
      // A message with neither name nor text stays nameless, so that it isn't taken for something
      // the member said.
      const isSilent = !username && !content;
      // What comes in has no sure shape, so content is forced to text. The remaining fields, such
      // as isbuy, are passed on as they came, and keep relies on them.
      const message = {
        // Nobody speaks under another's name.
        username: isSilent ? '' : nameIn(broadcast, member),
        content: String(content ?? ''),
        ...(isjoin && { isjoin }),
        ...rest,
      };
      keep(broadcast, message);
      const frame = frameFor(mall, broadcast, message);
      tell(mall, roomOf(broadcast), frame, caller);
      return frame;
    },
  },
};

const nameIn = ({ userId, liveName }: Broadcast, member: Member) =>
  member.id === userId ? `${liveName}(主播)` : member.user_name;
