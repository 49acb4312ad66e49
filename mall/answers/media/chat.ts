/*
 * Carries conversations between shoppers and shops, over plain requests for the stored messages
 * and over sockets for live ones. Both ways go through the same check of the two sides. Messages
 * are stored by keep, which also tells the shop's staff how many wait, while a socket frame is
 * only passed on to the rooms. When none of the staff is connected, a shop replies by itself after
 * a short wait, and that reply is both stored and sent.
 */
import { randomUUID } from 'node:crypto';
import { type Answers, refuse } from '../../answer';
import { type ChatMessage, createChats, shopOf, staffOf } from '../../data/chats';
import { page } from '../../lists';
import { type Mall, type Member, partOf } from '../../mall';
import { isAnybodyIn, type Sockets, tell } from '../../sockets';

const chats = partOf((mall) => createChats(mall.merchants.get(2)?.service_account ?? '', Date.now()));

/**
 * Gives messages of both directions in stored order. The array is new, so callers may reverse it,
 * but the messages in it are the stored ones, so setting isRead on them lasts.
 */
const between = (mall: Mall, one: string, other: string) =>
  chats(mall).filter(({ from, to }) => (from === one && to === other) || (from === other && to === one));

/** A conversation belongs to its two sides: the member, and whoever answers for the shop. */
const speaksFor = (mall: Mall, member: Member, account: string) =>
  member.user_account === account || staffOf(mall, account) === member.id;

/** Refuses whoever is neither side, and what is no conversation with a shop. */
function checkSides(mall: Mall, member: Member, own = '', other = ''): void {
  // Exactly one side must be a shop: two shops are refused, and so are two members or two missing
  // accounts.
  const isWithShop = Boolean(shopOf(mall, own)) !== Boolean(shopOf(mall, other));
  if (!isWithShop || !speaksFor(mall, member, own)) refuse('您无权查看该会话');
}

interface Party {
  id?: number;
  account: string;
  name?: string;
  log?: string | null;
}

function partyOf(mall: Mall, account: string): Party {
  // Shops are looked up first. An account that is neither a shop's nor a member's still gives a
  // party, with the account alone filled in.
  const shop = shopOf(mall, account);
  if (shop) return { id: shop.id, account, name: shop.merchant_name, log: shop.merchant_logo };
  const member = [...mall.members.values()].find(({ user_account }) => user_account === account);
  return { id: member?.id, account, name: member?.user_name, log: member?.user_head };
}

const fieldsOf = (side: 'from' | 'to', { id, account, name, log }: Party) => ({
  [`${side}_user_id`]: id,
  [`${side}_user_account`]: account,
  [`${side}_user_name`]: name,
  [`${side}_user_log`]: log,
});

/**
 * Has the shape that chatRoom gives for null as the other side, so the room returned by enter for
 * the staff's list is the one tellStaff writes to.
 */
const listRoom = (service: string) => `chat/${service}/null`;
const chatRoom = (own: string, other: string) => `chat/${own}/${other}`;

const unread = (mall: Mall, reader: string, writer: string) =>
  chats(mall).filter(({ from, to, isRead }) => from === writer && to === reader && !isRead).length;

/** The staff's list learns how many messages of a shopper wait. */
function tellStaff(mall: Mall, service: string, shopper: string): void {
  // With three messages waiting, the frame holds a single key, the service account and the shopper
  // joined by a slash, with the value 3.
  tell(mall, listRoom(service), { [`${service}/${shopper}`]: unread(mall, service, shopper) });
}

function keep(mall: Mall, message: Omit<ChatMessage, 'time' | 'isRead'>): void {
  chats(mall).push({ ...message, time: Date.now(), isRead: false });
  // Only messages to a shop change a staff list; one written to a shopper is just stored.
  if (shopOf(mall, message.to)) tellStaff(mall, message.to, message.from);
}

export const answers: Answers = {
  'websocket/find_messages'({ mall, params, member }) {
    const { from_user_account: own = '', to_user_account: other = '' } = params;
    checkSides(mall, member(), own, other);
    // Newest first, so that the first page holds the latest messages.
    const all = between(mall, own, other).reverse();
    const t = page(all, params).map(({ from, to, text, time, mark }) => ({
      ...fieldsOf('from', partyOf(mall, from)),
      ...fieldsOf('to', partyOf(mall, to)),
      post_messages: text,
      create_time: time,
      idempotency_key: mark,
    }));
    return { count: all.length, t };
  },

  'websocket/add_messages'({ mall, params, member }) {
    const { from_user_account: from = '', to_user_account: to = '', post_messages: text = '' } = params;
    checkSides(mall, member(), from, to);
    if (!text.trim()) refuse('请输入你遇到的问题!');
    keep(mall, { from, to, text, mark: params.idempotency_key ?? '' });
  },

  'websocket/update_messages_read'({ mall, params, member }) {
    const { from_user_account: own = '', to_user_account: other = '' } = params;
    checkSides(mall, member(), own, other);
    // Only what was written to the reader is marked; his own messages stay unread until the other
    // side does the same.
    for (const message of between(mall, own, other)) if (message.to === own) message.isRead = true;
    // Sent after the marking, so the staff's list drops to zero for this shopper.
    if (shopOf(mall, own)) tellStaff(mall, own, other);
  },

  /** The shoppers who have written to a shop; whoever wrote last comes first. */
  'websocket/find_group_messages'({ mall, params, member }) {
    const { to_user_account: service = '' } = params;
    if (staffOf(mall, service) !== member().id) refuse('您不是该店铺的客服');
    const writers = chats(mall).filter(({ to }) => to === service);
    // A Set keeps the place where a value first appears, so reversing first sorts by the last
    // message. Writers A, B, C, A turn into A, C, B.
    const shoppers = [...new Set(writers.reverse().map(({ from }) => from))];
    const t = page(shoppers, params).map((shopper) => ({
      ...fieldsOf('from', partyOf(mall, shopper)),
      ...fieldsOf('to', partyOf(mall, service)),
      read_count: unread(mall, service, shopper),
    }));
    return { count: shoppers.length, t };
  },
};

export const sockets: Sockets = {
  /** `chat/<own account>/<the other's>`, or `chat/<service account>/null` for the staff's list. */
  chat: {
    enter({ mall, member, path: [own = '', other = ''] }) {
      // The word null in the path asks for the staff's list, which has no other side to check;
      // there the member must be the shop's staff.
      if (other !== 'null') checkSides(mall, member, own, other);
      else if (staffOf(mall, own) !== member.id) refuse('您不是该店铺的客服');
      return chatRoom(own, other);
    },
    hear({ message, idempotency_key }, caller) {
      const { mall, path } = caller;
      const [own = '', other = ''] = path;
      const text = String(message ?? '');
      const echo = { message: text, isSelf: true, idempotency_key };
      tell(mall, chatRoom(own, other), echo, caller);
      // The other side sits in the room with the accounts swapped. Its frame overrides isSelf with
      // the string false, not the boolean, and names the sender in ly.
      tell(mall, chatRoom(other, own), { ...echo, isSelf: 'false', ly: own });
      // Only shops answer by themselves; when staff write to a shopper, the other account is no
      // shop and nothing follows.
      if (shopOf(mall, other)) answerLater(mall, other, own, text);
      return echo;
    },
  },
};

/** How long a shop takes to answer by itself, in ms. */
const thinking = 1500;
const inStock = '您好，这款有现货，今天下单明天发出';
const phrases = ['在的，您请说', '好的，这就帮您看看', '可以的', '收到，稍后给您准信'];

/** A shop answers by itself while nobody of its staff is there. */
function answerLater(mall: Mall, service: string, shopper: string, question: string): void {
  // Staff count as present in the list as well as in this very conversation.
  const isStaffed = () =>
    isAnybodyIn(mall, listRoom(service)) || isAnybodyIn(mall, chatRoom(service, shopper));
  if (isStaffed()) return;
  setTimeout(() => {
    // Asked again because somebody may have come in during the wait. The timer is unreferenced, so
    // a pending answer does not keep the process running.
    if (isStaffed()) return;
    const said = between(mall, service, shopper).length;
    // The phrases take turns by the length of the conversation: with 5 messages stored, 5 % 4 = 1
    // picks the second.
    const text = question.startsWith('我想咨询产品') ? inStock : (phrases[said % phrases.length] ?? '');
    // One mark serves both the stored message and the live frame, so the two can be recognised as
    // the same message.
    const mark = randomUUID();
    for (const message of between(mall, service, shopper)) if (message.to === service) message.isRead = true;
    keep(mall, { from: service, to: shopper, text, mark });
    const frame = { message: text, isSelf: 'false', ly: service, idempotency_key: mark };
    tell(mall, chatRoom(shopper, service), frame);
  }, thinking).unref();
}
