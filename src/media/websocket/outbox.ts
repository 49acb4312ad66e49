import { type Fields, isOldSession, isRefused, send, sendOnLeaving, stored, wordsOf } from 'shell';
import type { UnstoredMessage } from '../../stored';

const path = 'websocket/add_messages';
/** After a failure it is tried again, in ms. */
const pause = 5000;

interface Outbox {
  /** Tells this conversation from the member's others. */
  of: string;
  recordOf(message: UnstoredMessage): Fields;
  /** Called whenever nothing is left. */
  done(): void;
  /** What the mall refuses it will not take the next time either. */
  refused(message: UnstoredMessage, words: string): void;
}

/**
 * Puts the member's messages into the mall's history, one after another, until it has them all: the socket only passes
 * them on. Until then they lie on the phone, where all pages with this conversation find them, also another day.
 */
export function openOutbox({ of, recordOf, done, refused }: Outbox) {
  const key = `unstored_${of}` as const;
  const member = stored.text('recordsOf');
  let isStoring = false;

  /** What the phone keeps for whoever is here now is not this member's, once he has signed out. */
  const unstored = () => (stored.text('recordsOf') === member ? (stored.list(key) ?? []) : []);

  function keep(messages: UnstoredMessage[]): void {
    if (stored.text('recordsOf') !== member) return;
    if (messages.length) stored.set(key, messages);
    else stored.remove(key);
  }

  const drop = (marks: string[]) =>
    keep(unstored().filter(({ idempotency_key }) => !marks.includes(idempotency_key)));

  async function storeAll(): Promise<void> {
    if (isStoring || !unstored().length) return;
    isStoring = true;
    try {
      for (let [next] = unstored(); next; [next] = unstored()) {
        await add_socketData(next);
        drop([next.idempotency_key]);
      }
      done();
    } catch (reason) {
      if (!isOldSession(reason)) setTimeout(storeAll, pause);
    } finally {
      isStoring = false;
    }
  }

  async function add_socketData(message: UnstoredMessage): Promise<void> {
    try {
      await send(path, recordOf(message));
    } catch (reason) {
      if (!isRefused(reason)) throw reason;
      refused(message, wordsOf(reason));
    }
  }

  window.addEventListener('pagehide', () => {
    for (const message of unstored()) sendOnLeaving(path, recordOf(message));
  });

  return {
    unstored,
    drop,
    storeAll,
    store(message: UnstoredMessage): void {
      keep([...unstored(), message]);
      storeAll();
    },
  };
}
