import { signal } from '@preact/signals';
import {
  askRecord,
  asList,
  ignoreRefusal,
  isOldSession,
  isRefused,
  passing,
  randomString,
  send,
  sendOnLeaving,
  socketUrl,
  stored,
  toast,
  wordsOf,
} from 'shell';
import { keepUnsent } from '../../ui/forms/unsent';
import { type Marked, openSocket } from '../../ui/socket';
import { needed } from '../../ui/waiting/needed';
import { type KeptMessage, type Message, messagesOf, withMessages } from './messages';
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

/** What a shopper asks first, about the product from whose page he comes. */
const product = isService ? null : passing.record('socketGoodDetails');
export const consult_text = product?.product_name ? `我想咨询产品 "${product.product_name}"` : '';
export const consultedPicture = product?.product_cover_image;

export type Chat = ReturnType<typeof openChat>;

/** A conversation between the page's own side and another. */
export function openChat({ own, other }: { own: Party; other: Party }, announce: (message: string) => void) {
  const messages = signal<Message[]>([]);
  const text = signal('');
  /** What the mall's history has yet to get. The socket only passes messages on. */
  const unstored = signal<Marked<Said>[]>([]);
  const isLate = signal(false);
  const hasOlder = signal(false);
  /** How far into the past the history has been fetched. */
  let reached = 0;

  const sides = { from_user_account: own.account, to_user_account: other.account };
  const scheme = location.protocol === 'https:' ? 'wss:' : 'ws:';
  const socket = openSocket<Said, Heard>({
    address: `${scheme}${socketUrl}chat/${encodeURIComponent(own.account)}/${encodeURIComponent(other.account)}`,
    hear,
    opened(isAgain) {
      if (isAgain) history.renew();
      storeMessages();
    },
  });
  keepUnsent({ text }, { secret: { waiting: socket.waiting, unstored }, of: other.account });

  const isHere = (key?: string) => messages.value.some((message) => message.key === key);
  const add = (more: Message[]) => {
    messages.value = withMessages(messages.value, more);
  };

  function hear({ message, isSelf, ly, idempotency_key: key = randomString() }: Heard): void {
    const isOwn = String(isSelf).toLowerCase() === 'true';
    const isAnothers = !isOwn && ly && ly !== other.account;
    if (isSelf === undefined || isAnothers || isHere(key)) return;
    add([{ key, message, isSelf: isOwn, create_time: Date.now(), isKept: false }]);
    if (isOwn) return;
    awaitAnswer(false);
    announce(message);
    update_messages_read();
  }

  /** A page of the history, the latest messages first. */
  async function get_socket_data(x: number): Promise<Message[]> {
    const { count, t } = await askRecord<{ count: number; t: KeptMessage[] | null }>(
      'websocket/find_messages',
      { ...sides, x, y: perpage },
    );
    const page = asList<KeptMessage>(t);
    reached = Math.max(reached, x + page.length);
    hasOlder.value = page.length > 0 && reached < Number(count);
    return messagesOf(page, own.account, other.account);
  }

  /** What has been said last, back to what is here already. */
  const history = needed(async () => {
    const isFirst = !history.answer.value;
    const found: Message[] = [];
    for (let x = 0; ; x += perpage) {
      const page = await get_socket_data(x);
      found.push(...page);
      if (isFirst || !page.length || page.some(({ key }) => isHere(key))) break;
    }
    add(found);
    update_messages_read();
    // Who has never asked this shop begins by himself.
    if (isFirst && found.length && consult_text) sendMessage(consult_text);
    return true;
  });

  /** Messages that have come since push the older ones further back, so a page may bring only what is here. */
  const older = needed(async () => {
    const before = messages.value.length;
    while (hasOlder.value && messages.value.length === before) add(await get_socket_data(reached));
    return true;
  });

  /** What nobody sees is not read yet. */
  function update_messages_read(): void {
    if (document.hidden) return;
    stored.set('update_websocket', '1');
    send('websocket/update_messages_read', sides).catch(ignoreRefusal);
  }
  document.addEventListener('visibilitychange', () => history.answer.value && update_messages_read());

  function sendMessage(message: string): void {
    unstored.value = [...unstored.value, socket.send({ message, isSelf: true })];
    storeMessages();
    awaitAnswer(true);
  }

  let isStoring = false;

  /** Puts the own messages into the history, one after another, until it has them all. */
  async function storeMessages(): Promise<void> {
    if (isStoring || !unstored.value.length) return;
    isStoring = true;
    try {
      for (let [next] = unstored.value; next; [next] = unstored.value) {
        await add_socketData(next);
        unstored.value = unstored.value.filter((message) => message !== next);
      }
      // Without a socket the history alone returns them.
      if (!socket.isOpen.value) history.renew();
    } catch (reason) {
      if (!isOldSession(reason)) setTimeout(storeMessages, 5000);
    } finally {
      isStoring = false;
    }
  }

  function add_socketData(message: Marked<Said>): Promise<unknown> {
    return send('websocket/add_messages', recordOf(message)).catch((reason) => {
      if (!isRefused(reason)) throw reason;
      toast(wordsOf(reason), 1500);
    });
  }

  const recordOf = ({ message, idempotency_key }: Marked<Said>) => ({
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
  });
  window.addEventListener('pagehide', () => {
    for (const message of unstored.value) sendOnLeaving('websocket/add_messages', recordOf(message));
  });

  let timer: ReturnType<typeof setTimeout> | undefined;

  function awaitAnswer(isAsking: boolean): void {
    clearTimeout(timer);
    isLate.value = false;
    if (!isAsking || isService) return;
    timer = setTimeout(() => {
      isLate.value = true;
    }, patience);
  }

  return { own, other, messages, text, history, older, hasOlder, isLate, socket, sendMessage };
}
