import { randomString } from '../../shell/values/text';
import type { KeptMessage, RoomMessage } from './records';

/** What somebody says in a room. */
export interface ChatRow extends RoomMessage {
  key: string;
  issystem?: 1;
}

/** How many rows a room keeps. A busy one falls behind when it goes through all that was ever said. */
const most = 200;

/** The latest rows, below the notice that stands above them all. */
export const latest = (rows: ChatRow[]) =>
  rows.filter(({ issystem }, place) => issystem || place >= rows.length - most);

const joining = '进入直播间';

/** Messages of older pages carry no mark, and are known by what they say. */
function isThe(message: KeptMessage, { key, username, content }: ChatRow): boolean {
  if (message.idempotency_key) return key === message.idempotency_key;
  return username === message.userName && content === textOf(message);
}

const isJoin = ({ type }: KeptMessage) => Number(type) === 2;
const textOf = (message: KeptMessage) => (isJoin(message) ? joining : message.message);

/**
 * Adds to a conversation what was said after its row `last` and is not there yet: below the notice, when there is no such
 * row, or no more. `kept`: the mall's history, the latest first.
 */
export function withHistory(
  rows: ChatRow[],
  kept: KeptMessage[],
  last?: string,
  ownName?: string,
): ChatRow[] {
  const notices = rows.filter(({ issystem }) => issystem).length;
  const gap = rows.findIndex(({ key }) => key === last) + 1 || notices;
  const [before, since] = [rows.slice(0, gap), rows.slice(gap)];
  const heard = [...since];
  const unheard = kept.filter((message) => {
    const place = heard.findIndex((row) => isThe(message, row));
    if (place >= 0) heard.splice(place, 1);
    return place < 0;
  });
  // Who has come several times is named once, where he came last.
  const come = new Set([ownName, ...since.filter(({ isjoin }) => isjoin).map(({ username }) => username)]);
  const missed = unheard.slice(0, reachOf(before, unheard)).flatMap((message): ChatRow[] => {
    const { userName: username, idempotency_key: key = randomString() } = message;
    if (!isJoin(message)) return [{ key, username, content: message.message }];
    if (come.has(username)) return [];
    come.add(username);
    return [{ key, username, content: joining, isjoin: 1 }];
  });
  return [...before, ...missed.reverse(), ...since];
}

/** How many messages are later than the last of these rows that the mall has kept. */
function reachOf(rows: ChatRow[], kept: KeptMessage[]): number {
  for (const row of [...rows].reverse()) {
    const place = kept.findIndex((message) => isThe(message, row));
    if (place >= 0) return place;
  }
  return kept.length;
}
