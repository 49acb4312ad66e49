import { type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { getUserInfo, isOldSession, ownSession, randomString } from 'shell';

/** Each message carries a mark, by which the mall passes it on once, however often it arrives. */
export type Marked<Message> = Message & { idempotency_key: string };

interface Line<Frame> {
  /** The socket's address, to which the member's session is added: browsers send no headers there. */
  address: string;
  hear(frame: Frame): void;
  /**
   * Called whenever the connection is there. `isAgain`: it was broken, or didn't come at the first try, and something may
   * have been said meanwhile.
   */
  opened?(isAgain: boolean): void;
}

export interface Socket<Message> {
  /** Tells the member why nobody hears him. Empty while there is a connection. */
  trouble: ReadonlySignal<string>;
  /** What the mall has not returned yet, the earliest first. It goes out by itself once there is a connection. */
  waiting: Signal<Marked<Message>[]>;
  /** One that comes with its mark is sent again, and arrives once all the same. */
  send(message: Message & { idempotency_key?: string }): Marked<Message>;
  close(): void;
}

/** Why the mall has closed a socket. For any other reason it is opened again. */
const closing = { sessionOver: 4401, refused: 4403 };
const troubles = { broken: '连接已断开，正在重新连接', refused: '您暂时不能在这里发言' };
/** How long after each failure the next try follows, in ms. */
const pauses = [500, 1000, 2000, 4000, 8000, 15_000];
/** Within this time the mall returns a message, in ms. Else the connection is dead, though the phone doesn't know it. */
const patience = 10_000;

/**
 * A connection to the mall that lasts as long as its page. It is opened again whenever it breaks, and then sends what
 * has not arrived. A page shows its member's own messages when the mall returns them, like all others.
 */
export function openSocket<Message extends object, Frame extends object>({
  address,
  hear,
  opened,
}: Line<Frame>): Socket<Message> {
  const trouble = signal(troubles.broken);
  const waiting = signal<Marked<Message>[]>([]);
  let socket: WebSocket | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let failures = 0;
  let isOver = false;

  async function connect(): Promise<void> {
    clearTimeout(timer);
    const session = await ownSession();
    if (isOver || socket) return;
    if (!session) return renewSession();
    const own = new WebSocket(`${address}?token=${encodeURIComponent(session.token)}`);
    socket = own;
    own.onopen = () => {
      trouble.value = '';
      // One that the mall closes again at once is a failure, too.
      setTimeout(() => {
        if (own === socket) failures = 0;
      }, patience);
      waiting.value.forEach(transmit);
      opened?.(failures > 0);
    };
    own.onmessage = ({ data }) => {
      const frame = frameIn<Frame>(data);
      if (!frame) return;
      const mark = markOf(frame);
      if (mark) waiting.value = waiting.value.filter(({ idempotency_key }) => idempotency_key !== mark);
      hear(frame);
    };
    own.onclose = ({ code }) => {
      if (own !== socket) return;
      drop();
      if (code === closing.refused) {
        close();
        trouble.value = troubles.refused;
      } else if (code === closing.sessionOver) renewSession();
      else connectLater();
    };
  }

  function connectLater(): void {
    clearTimeout(timer);
    timer = setTimeout(connect, pauses[Math.min(failures, pauses.length - 1)]);
    failures += 1;
  }

  /** Lets go of a connection at once: a dead one takes its time to say so. */
  function drop(): void {
    const old = socket;
    socket = undefined;
    trouble.value = troubles.broken;
    old?.close();
  }

  /** Whoever is no member any more signs in, also when he has signed out in another window: he would wait for ever. */
  async function renewSession(): Promise<void> {
    await getUserInfo().catch((reason) => {
      if (isOldSession(reason)) throw reason;
    });
    connectLater();
  }

  async function transmit(message: Marked<Message>): Promise<void> {
    const own = socket;
    // The connection is still that of the member who has opened it, also when another one has signed in elsewhere.
    if (!(await ownSession())) return renewSession();
    own?.send(JSON.stringify(message));
    setTimeout(() => {
      if (own !== socket || !waiting.value.includes(message)) return;
      drop();
      connectLater();
    }, patience);
  }

  function close(): void {
    isOver = true;
    clearTimeout(timer);
    drop();
  }

  window.addEventListener('offline', () => {
    if (!socket) return;
    drop();
    connectLater();
  });
  window.addEventListener('online', connect);
  document.addEventListener('visibilitychange', () => document.hidden || connect());
  connect();

  return {
    trouble,
    waiting,
    send(message) {
      const marked = { ...message, idempotency_key: message.idempotency_key ?? randomString() };
      waiting.value = [...waiting.value, marked];
      if (!trouble.value) transmit(marked);
      return marked;
    },
    close,
  };
}

function frameIn<Frame extends object>(data: unknown): Frame | null {
  try {
    const frame = JSON.parse(String(data));
    return frame && typeof frame === 'object' ? frame : null;
  } catch {
    return null;
  }
}

/** Rooms return a message whole, as a part of what they tell; a chat returns its fields. */
function markOf(frame: { idempotency_key?: unknown; message?: unknown }): unknown {
  const { message } = frame;
  return (
    frame.idempotency_key ?? (message as { idempotency_key?: unknown } | null | undefined)?.idempotency_key
  );
}
