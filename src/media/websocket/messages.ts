import { get_datetime } from '../../shell/values/dates';

/** A message as the mall keeps it. */
export interface KeptMessage {
  from_user_account: string;
  to_user_account: string;
  post_messages: string;
  /** In ms. */
  create_time: number;
  /** The mark that it was sent with. */
  idempotency_key?: string;
}

export interface Message {
  /** Tells it from every other, also where it comes a second time. */
  key: string;
  message: string;
  /** It is of the page's own side. */
  isSelf: boolean;
  create_time: number;
  /** Where it stands in the mall's history, from the oldest on. Until it does, its time is that of the phone. */
  place?: number;
  /** Its time stands above it. */
  isHint?: boolean;
}

/**
 * A part of the history, which begins with the latest message, in the order in which it was said. That one is the
 * `count`th of all. What isn't between the two accounts is left out.
 */
export function messagesOf(kept: KeptMessage[], count: number, own: string, other: string): Message[] {
  const found = kept.flatMap((record, later): Message[] => {
    const { from_user_account: from, to_user_account: to, post_messages: message, create_time } = record;
    const isSelf = from === own && to === other;
    if (!isSelf && !(from === other && to === own)) return [];
    const key = record.idempotency_key || `${create_time} ${from} ${message}`;
    return [{ key, message, isSelf, create_time: Number(create_time), place: count - later }];
  });
  return found.reverse();
}

/** How long after the last time on the screen the next one stands there, in ms. */
const pause = 10 * 60_000;

/** Adds messages to a conversation, each once and in their order: those that the history has not got yet are the last. */
export function withMessages(held: Message[], more: Message[]): Message[] {
  const known = new Map(held.map((message) => [message.key, message]));
  for (const message of more) {
    const own = known.get(message.key);
    if (!own || message.place) known.set(message.key, { ...message, isHint: own?.isHint });
  }
  const all = [...known.values()];
  const kept = all.filter(({ place }) => place);
  // Several may be of the same instant.
  kept.sort((a, b) => a.create_time - b.create_time || Number(a.place) - Number(b.place));
  return withTimes([...kept, ...all.filter(({ place }) => !place)]);
}

/** What has had its time above it keeps it, so that the page doesn't move under its reader. */
function withTimes(messages: Message[]): Message[] {
  let last = 0;
  return messages.map((message) => {
    if (message.create_time - last <= pause) return message;
    last = message.create_time;
    return { ...message, isHint: true };
  });
}

/** When something was said, as short as it can be told from other days. */
export function chatTime(time: number, now = Date.now()): string {
  const [then, today] = [get_datetime(time), get_datetime(now)];
  if (then.date1 === today.date1) return then.date8;
  return then.year === today.year ? `${then.month}-${then.day} ${then.date8}` : then.date7;
}
