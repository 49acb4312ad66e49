import { signal } from '@preact/signals';
import { type Fields, isOldSession, isRefused, send, sendOnLeaving, toast, wordsOf } from 'shell';

const path = 'websocket/add_messages';
/** After a failure it is tried again, in ms. */
const pause = 5000;

/**
 * Puts the page's own messages into the mall's history, one after another, until it has them all: the socket only
 * passes them on. `done` is called whenever nothing is left.
 */
export function openOutbox<Message>(recordOf: (message: Message) => Fields, done: () => void) {
  const unstored = signal<Message[]>([]);
  let isStoring = false;

  async function storeAll(): Promise<void> {
    if (isStoring || !unstored.value.length) return;
    isStoring = true;
    try {
      for (let [next] = unstored.value; next; [next] = unstored.value) {
        await add_socketData(recordOf(next));
        unstored.value = unstored.value.slice(1);
      }
      done();
    } catch (reason) {
      if (!isOldSession(reason)) setTimeout(storeAll, pause);
    } finally {
      isStoring = false;
    }
  }

  window.addEventListener('pagehide', () => {
    for (const message of unstored.value) sendOnLeaving(path, recordOf(message));
  });

  return {
    unstored,
    storeAll,
    store(message: Message): void {
      unstored.value = [...unstored.value, message];
      storeAll();
    },
  };
}

/** What the mall refuses it will not take the next time either. */
async function add_socketData(record: Fields): Promise<void> {
  try {
    await send(path, record);
  } catch (reason) {
    if (!isRefused(reason)) throw reason;
    const words = wordsOf(reason);
    if (words) toast(words, 1500);
  }
}
