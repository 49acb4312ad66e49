import { signal } from '@preact/signals';
import {
  askRecord,
  asList,
  ignoreRefusal,
  passing,
  randomString,
  send,
  sendOnLeaving,
  socketUrl,
  stored,
} from 'shell';
import type { UnstoredMessage } from '../../stored';
import { keepUnsent } from '../../ui/forms/unsent';
import { openSocket } from '../../ui/socket';
import { needed } from '../../ui/waiting/needed';
import { type KeptMessage, type Message, messagesOf, withMessages } from './messages';
import { openOutbox } from './outbox';
import { isService, type Party } from './parties';

interface Said {
  message: string;
  isSelf: true;
}

interface Heard {
  message: string;
  /** Texts on what the other side has written. */
  isSelf?: boolean | string;
  /** The account that it comes from. */
  ly?: string;
  idempotency_key?: string;
}

const perpage = 15;
/** How long a shopper waits for an answer before he reads where else to ask, in ms. */
const patience = 180_000;
/** How much later the history has what the other side wrote without a connection, and has just passed on, in ms. */
const lag = 6000;

/** What a shopper asks first, about the product from whose page he comes. */
const product = isService ? null : passing.record('socketGoodDetails');
export const consult_text = product?.product_name ? `我想咨询产品 "${product.product_name}"` : '';
export const consultedPicture = product?.product_cover_image;

export type Chat = ReturnType<typeof openChat>;

/** A conversation between the page's own side and another, whose messages it announces. */
export function openChat({ own, other }: { own: Party; other: Party }, announce: (message: string) => void) {
  const messages = signal<Message[]>([]);
  const text = signal('');
  /** What the mall has said to the messages that it doesn't keep, by their keys. */
  const refusals = signal<Record<string, string>>({});
  const isLate = signal(false);
  const hasOlder = signal(false);
  /** How many messages the mall had when the latest were fetched, and how far back the page has gone from there. */
  let total = 0;
  let reached = 0;

  const sides = { from_user_account: own.account, to_user_account: other.account };
  const path = [own, other].map(({ account }) => encodeURIComponent(account)).join('/');
  const socket = openSocket<Said, Heard>({
    address: `${socketUrl}chat/${path}`,
    hear,
    opened(isAgain) {
      if (!isAgain) return;
      history.renew();
      setTimeout(history.renew, lag);
    },
  });
  const { waiting } = socket;
  const outbox = openOutbox({
    of: `${own.account}/${other.account}`,
    recordOf,
    done() {
      // Without a socket the history alone returns them.
      if (socket.trouble.value) history.renew();
    },
    refused({ message, idempotency_key: key }, words) {
      waiting.value = waiting.value.filter(({ idempotency_key }) => idempotency_key !== key);
      add([{ key, message, isSelf: true, create_time: Date.now() }]);
      refusals.value = { ...refusals.value, [key]: words };
    },
  });
  keepUnsent({ text }, { of: other.account });

  function add(more: Message[]): void {
    messages.value = withMessages(messages.value, more);
  }

  function hear({ message, isSelf, ly, idempotency_key: key = randomString() }: Heard): void {
    const isOwn = String(isSelf).toLowerCase() === 'true';
    const isAnothers = !isOwn && ly && ly !== other.account;
    const isHere = messages.value.some((held) => held.key === key);
    if (isSelf === undefined || isAnothers || isHere) return;
    add([{ key, message, isSelf: isOwn, create_time: Date.now() }]);
    if (isOwn) return;
    awaitAnswer(false);
    announce(message);
    update_messages_read();
  }

  /** A part of the history, which begins with the latest message, and how many there are in all. */
  async function get_socket_data(x: number, y = perpage): Promise<{ count: number; found: Message[] }> {
    const answer = await askRecord<{ count: number; t: KeptMessage[] | null }>('websocket/find_messages', {
      ...sides,
      x,
      y,
    });
    const part = asList<KeptMessage>(answer.t);
    const count = Number(answer.count);
    reached = Math.max(reached, x + part.length);
    hasOlder.value = part.length > 0 && reached < count;
    return { count, found: messagesOf(part, count - x, own.account, other.account) };
  }

  /** The latest messages: at first a page of them, later all that have come since. */
  const history = needed(async () => {
    const isFirst = !history.answer.value;
    // Another window may store them while this answer is on its way.
    const kept = outbox.unstored();
    let latest = await get_socket_data(0);
    const since = latest.count - total;
    // With a page to spare, for what is said meanwhile.
    if (!isFirst && since > perpage) latest = await get_socket_data(0, since + perpage);
    total = latest.count;
    add(latest.found);
    update_messages_read();
    sendKept(kept);
    // Who has never asked this shop begins in his own words.
    if (isFirst && latest.found.length && consult_text) sendMessage(consult_text);
    return true;
  });

  /** Sends what the member has written without a connection, also on a page that is gone, or in another window. */
  function sendKept(kept: UnstoredMessage[]): void {
    const here = messages.value;
    // The mall knows a mark for some days only.
    outbox.drop(here.filter(({ place }) => place).map(({ key }) => key));
    const marks = [...here.map(({ key }) => key), ...waiting.value.map((message) => message.idempotency_key)];
    for (const message of kept)
      if (!marks.includes(message.idempotency_key)) socket.send({ ...message, isSelf: true });
    outbox.storeAll();
  }

  /** Messages that have come since push the older ones further back, so a part may bring only what is here. */
  const older = needed(async () => {
    const before = messages.value.length;
    while (hasOlder.value && messages.value.length === before) add((await get_socket_data(reached)).found);
    return true;
  });

  /** What nobody sees is not read yet. */
  function update_messages_read(): void {
    if (document.hidden) return;
    stored.set('update_websocket', '1');
    send('websocket/update_messages_read', sides).catch(ignoreRefusal);
  }
  document.addEventListener('visibilitychange', () => history.answer.value && update_messages_read());

  // The mall may have stored the last one only after it was reported as read.
  window.addEventListener('pagehide', () => {
    if (!document.hidden && history.answer.value) sendOnLeaving('websocket/update_messages_read', sides);
  });

  function sendMessage(message: string): void {
    const { idempotency_key } = socket.send({ message, isSelf: true });
    outbox.store({ message, idempotency_key });
    awaitAnswer(true);
  }

  function recordOf({ message, idempotency_key }: UnstoredMessage) {
    return {
      type: 1,
      post_messages: message,
      ...sides,
      from_user_id: own.id,
      from_user_name: own.name,
      from_user_log: own.face,
      to_user_id: other.id,
      to_user_name: other.name,
      to_user_log: other.face,
      idempotency_key,
    };
  }

  let timer: ReturnType<typeof setTimeout> | undefined;

  function awaitAnswer(isAsking: boolean): void {
    clearTimeout(timer);
    isLate.value = false;
    if (!isAsking || isService) return;
    timer = setTimeout(() => {
      isLate.value = true;
    }, patience);
  }

  return { own, other, messages, refusals, text, history, older, hasOlder, isLate, socket, sendMessage };
}
