import { randomUUID } from 'node:crypto';
import type { RoomMessage } from '../src/media/live/records';
import { shoppers } from './data/shoppers';
import { type Mall, partOf } from './mall';

type Act = (username: string, files: string) => RoomMessage;

const comes: Act = (username) => ({ username, content: '进入直播间', isjoin: 1 });
const says =
  (content: string): Act =>
  (username) => ({ username, content });
const gives =
  (place: number, title: string): Act =>
  (username) => ({ username, content: `送出了${title}`, hoverIndex: String(place), isreward: 1 });
const buys =
  (icon: string): Act =>
  (username, files) => ({
    username: '',
    content: `${username[0]}* 正在购买`,
    image: `${files}/goods/${icon}.svg`,
    isbuy: 1,
  });

/** What happens in a shop's room, one after the other and then anew. */
const acts = [
  comes,
  says('和去年是同一片山吗？'),
  buys('honey-pot'),
  says('冲水有槐花香，再来两罐'),
  comes,
  gives(1, '棒棒糖'),
  says('三岁的孩子可以喝吗？'),
  buys('chestnut'),
  says('板栗什么时候发货？'),
  gives(0, '小心心'),
  comes,
  buys('mushroom'),
  says('上次买的香菇很厚实'),
];

/** How long it takes until the next one does something, in ms. */
const pause = 3500;
const turns = partOf(() => ({ next: 0, timer: undefined as NodeJS.Timeout | undefined }));

/** Lets others than the developer watch, talk, give and buy, as long as somebody is there to `hear` of it. */
export function playViewers(
  mall: Mall,
  hear: (message: RoomMessage & { idempotency_key: string }) => boolean,
): void {
  const turn = turns(mall);
  const people = shoppers(mall.files);
  turn.timer ??= setInterval(() => {
    const { name = '' } = people[(turn.next * 5) % people.length] ?? {};
    const message = acts[turn.next % acts.length]?.(name, mall.files);
    turn.next += 1;
    if (message && hear({ ...message, idempotency_key: randomUUID() })) return;
    clearInterval(turn.timer);
    turn.timer = undefined;
  }, pause).unref();
}
