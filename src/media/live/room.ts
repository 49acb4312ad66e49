import { signal } from '@preact/signals';
import { $_GET, askRecord, asList, phoneUser, Refusal, randomString, send, toast } from 'shell';
import { keepUnsent } from '../../ui/forms/unsent';
import { byPage } from '../../ui/lists/paged-list';
import { sendOnce } from '../../ui/outcome';
import { needed } from '../../ui/waiting/needed';
import { type ChatRow, latest, withHistory } from './history';
import type { BroadcastProduct, KeptMessage, LiveBook, LiveUser, RoomFrame } from './records';
import { roomSocket } from './room-socket';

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
  notice,
  follow = () => undefined,
}: {
  /** How many of its products are shown. */
  perpage: number;
  /** What stands above all that is said. */
  notice?: string;
  /** What else the page does when it hears something. */
  follow?: (frame: RoomFrame, isLike: boolean) => void;
}) {
  const liveFollowCount = signal(0);
  const isLiveFollow = signal(false);
  const liveLikeNumber = signal(0);
  const commentData = signal<ChatRow[]>(
    notice ? [{ key: 'notice', username: '', content: notice, issystem: 1 }] : [],
  );
  const doommData = signal<Purchase[]>([]);
  const text = signal('');
  keepUnsent({ text });

  /** What the room has said since each of the questions that are on their way. */
  const heard = new Set<Partial<RoomFrame>>();

  /** An answer of the mall, and what the room has said since the question: that is newer. */
  async function withNews<T>(question: Promise<T>): Promise<[answer: T, news: Partial<RoomFrame>]> {
    const news: Partial<RoomFrame> = {};
    heard.add(news);
    try {
      return [await question, news];
    } finally {
      heard.delete(news);
    }
  }

  const liveBookInfo = needed(async () => {
    const [book, { isLive = book.isLive, checkCount = book.checkCount }] = await withNews(
      askRecord<LiveBook>('phone/liveBook/getById', { id: own.id }),
    );
    return { ...book, isLive: Number(isLive), checkCount };
  });
  const liveUserInfo = needed(async () => {
    const id = liveBookInfo.answer.value?.liveId ?? own.liveId;
    const [anchor, { followCount = anchor.liveFollowCount }] = await withNews(
      askRecord<LiveUser>('phone/liveUser/select', { id }),
    );
    liveFollowCount.value = Number(followCount) || 0;
    isLiveFollow.value = Number(anchor.isLiveFollow) === 1;
    return anchor;
  });
  const liveBookProductInfo = needed(() =>
    byPage<BroadcastProduct>('phone/liveBookProduct/iPage', () => ({ liveBookId: own.id }))(0, perpage),
  );

  const likes = needed(async () => {
    const [count, news] = await withNews(
      send<number>('phone/liveLike/getLiveLikeNumber', { liveBookId: own.id }),
    );
    liveLikeNumber.value = Number(news.liveLikeNumber) || Number(count) || 0;
    return true;
  });

  /** The last row from before the connection broke: what was said since stands in the mall's history alone. */
  let lastHeard: string | undefined;

  /** What was said before the member came, and later what he has missed. */
  const history = needed(async () => {
    const last = lastHeard;
    lastHeard = undefined;
    try {
      const question = { liveBookId: own.id, page: 1, perpage: 1000 };
      const found = await send<{ records: KeptMessage[] | null } | null>('liveBookMessage/iPage', question);
      const kept = asList<KeptMessage>(found?.records);
      commentData.value = latest(withHistory(commentData.value, kept, last, phoneUser.value?.user_name));
    } catch (reason) {
      lastHeard = last;
      throw reason;
    }
    return true;
  });

  const socket = roomSocket(own, getMessage, () => {
    // The broadcast may have begun or ended while nothing was heard of it.
    liveBookInfo.renew();
    const { length, [length - 1]: last } = commentData.value;
    if (!last) return;
    lastHeard ??= last.key;
    history.renew();
  });

  function getMessage(frame: RoomFrame): void {
    const { message } = frame;
    const key = message.idempotency_key ?? randomString();
    // Not every frame says whether the anchor is on the air.
    for (const news of heard) Object.assign(news, frame);
    if (Number(message.isbuy) === 1) {
      const purchase = {
        key,
        text: message.content,
        image: message.image ?? '',
        top: 1 + Math.random() * 79,
      };
      doommData.value = [...doommData.value, purchase].slice(-most);
    } else if (message.content && !commentData.value.some((row) => row.key === key)) {
      // The mall's history may have told of it already.
      commentData.value = latest([...commentData.value, { ...message, key }]);
    }
    if (frame.followCount !== undefined) liveFollowCount.value = Number(frame.followCount);
    const likes = Number(frame.liveLikeNumber) || liveLikeNumber.value;
    const isLike = likes !== liveLikeNumber.value;
    liveLikeNumber.value = likes;
    follow(frame, isLike);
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
    history,
    liveFollowCount,
    isLiveFollow,
    liveLikeNumber,
    commentData,
    doommData,
    text,
    socket,
    mysubmit,
    _ilike,
  };
}
