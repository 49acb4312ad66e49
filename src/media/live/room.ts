import { signal } from '@preact/signals';
import { $_GET, askRecord, phoneUser, Refusal, randomString, send, toast } from 'shell';
import { keepUnsent } from '../../ui/forms/unsent';
import { byPage } from '../../ui/lists/paged-list';
import { sendOnce } from '../../ui/outcome';
import { needed } from '../../ui/waiting/needed';
import type { BroadcastProduct, LiveBook, LiveUser, RoomFrame, RoomMessage } from './records';
import { roomSocket } from './room-socket';

/** What somebody says in a room. */
export interface ChatRow extends RoomMessage {
  key: string;
  issystem?: 1;
}

/** Somebody buys, which drifts by over the picture. */
export interface Purchase {
  key: string;
  text: string;
  image: string;
  /** Where it crosses, in percent of the height that purchases have. */
  top: number;
}

/** How many purchases are kept. */
const most = 5;

/** The broadcast that the page's address names. */
export const own = { id: $_GET.id ?? '', liveId: $_GET.liveId ?? '', userId: $_GET.userId ?? '' };
export const ownAddress = (page: string) => `${page}?${new URLSearchParams(own)}`;

export type Room = ReturnType<typeof openRoom>;

/** What the viewer's, the anchor's and the replay's page of a broadcast know and do alike. */
export function openRoom({
  perpage,
  follow = () => undefined,
}: {
  /** How many of its products are shown. */
  perpage: number;
  /** What else the page does when it hears something. */
  follow?: (frame: RoomFrame) => void;
}) {
  const liveFollowCount = signal(0);
  const isLiveFollow = signal(false);
  const liveLikeNumber = signal(0);
  const commentData = signal<ChatRow[]>([]);
  const doommData = signal<Purchase[]>([]);
  const text = signal('');
  keepUnsent({ text });

  const liveBookInfo = needed(() => askRecord<LiveBook>('phone/liveBook/getById', { id: own.id }));
  const liveUserInfo = needed(async () => {
    const id = liveBookInfo.answer.value?.liveId ?? own.liveId;
    const anchor = await askRecord<LiveUser>('phone/liveUser/select', { id });
    liveFollowCount.value = Number(anchor.liveFollowCount) || 0;
    isLiveFollow.value = Number(anchor.isLiveFollow) === 1;
    return anchor;
  });
  const liveBookProductInfo = needed(() =>
    byPage<BroadcastProduct>('phone/liveBookProduct/iPage', () => ({ liveBookId: own.id }))(0, perpage),
  );

  const likes = needed(async () => {
    const count = await send<number>('phone/liveLike/getLiveLikeNumber', { liveBookId: own.id });
    liveLikeNumber.value = Number(count) || 0;
    return true;
  });

  // The broadcast may have begun or ended while nothing was heard of it.
  const socket = roomSocket(own, getMessage, liveBookInfo.renew);

  function getMessage(frame: RoomFrame): void {
    const { message } = frame;
    const key = message.idempotency_key ?? randomString();
    if (Number(message.isbuy) === 1) {
      const purchase = {
        key,
        text: message.content,
        image: message.image ?? '',
        top: 1 + Math.random() * 79,
      };
      doommData.value = [...doommData.value, purchase].slice(-most);
    } else if (message.content) addRows([{ ...message, key }]);
    if (frame.followCount !== undefined) liveFollowCount.value = Number(frame.followCount);
    if (Number(frame.liveLikeNumber)) liveLikeNumber.value = Number(frame.liveLikeNumber);
    follow(frame);
  }

  /** Each of them once: the mall's history and the room itself may both tell of it. */
  function addRows(rows: ChatRow[], place: 'above' | 'below' = 'below'): void {
    const here = commentData.value;
    const known = new Set(here.map(({ key }) => key));
    const more = rows.filter(({ key }) => !known.has(key));
    commentData.value = place === 'above' ? [...more, ...here] : [...here, ...more];
  }

  /** Sends what the member has typed. It shows when the room returns it. Answers whether there was anything. */
  function mysubmit(username = phoneUser.value?.user_name ?? ''): boolean {
    const content = text.value.trim();
    if (!content) toast('内容不能为空', 1000);
    else socket.sendMessage({ username, content });
    if (content) text.value = '';
    return Boolean(content);
  }

  /** Counts a like. Answers whether the mall has taken it: it passes over some, of which nobody need hear. */
  async function _ilike(): Promise<boolean> {
    try {
      await sendOnce('phone/liveLike/add', { liveBookId: own.id });
    } catch (reason) {
      if (reason instanceof Refusal && reason.status === '-998') return false;
      throw reason;
    }
    liveLikeNumber.value += 1;
    return true;
  }

  return {
    liveBookInfo,
    liveUserInfo,
    liveBookProductInfo,
    likes,
    liveFollowCount,
    isLiveFollow,
    liveLikeNumber,
    commentData,
    doommData,
    text,
    socket,
    addRows,
    mysubmit,
    _ilike,
  };
}
