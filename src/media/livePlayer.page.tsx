/*
 * Shows a broadcast to its viewers: the stream while it is on the air, otherwise a panel with a
 * countdown or the way to the replay. The book's answer is what lets a member in: its subscriber
 * sets isLive and checkCount, then either leaves for the replay or asks for the anchor and opens
 * the socket. From then on frames reach follow, after the room has dealt with them, and change the
 * same signals. windowState is derived from the book, isLive and a clock that ticks each second,
 * and decides whether the panel stands there.
 */
import { computed, signal, useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import {
  askList,
  bucket,
  isApp,
  isIos,
  library,
  liveStreamHost,
  ready,
  replaceable,
  send,
  show,
  toast,
} from 'shell';
import { inPage } from '../ui/films/in-page';
import { playAloud } from '../ui/films/play-aloud';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { HeadPicture } from '../ui/pictures/head-picture';
import { LineIcon } from '../ui/pictures/line-icon';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { hlsAddress, streamKey } from './live/addresses';
import { beginDark, isUnderPicture, layOverPicture, leaveFor, leaveRoom } from './live/over-picture';
import type { RoomFrame } from './live/records';
import { openRoom, own } from './live/room';
import {
  Anchor,
  Barrage,
  Chat,
  CommentBox,
  GoodsBox,
  GoodsRow,
  icons,
  LikeButton,
  MemberPrice,
  PictureComes,
  Tool,
} from './live/room-view';
import { countdownText, getLiveState } from './live/window-state';
import {
  _setCurrency,
  GiftPanels,
  GiftShow,
  get_liveConfigure,
  getCurrencyList,
  giftOf,
  queueGift,
} from './livePlayer/gifts';
import { ShareBox, shareBox } from './livePlayer/share';

/**
 * The room puts this in as the first chat row, marked as a system message, before anything is
 * heard.
 */
const notice =
  '系统提示：平台倡导绿色直播，严禁发布涉政、违法、色情低俗等违规内容。健康直播，文明互动。购买产品时请确认产品';

/**
 * follow can be named here because function declarations are hoisted, but it uses constants that
 * are set further down. So no frame may arrive before this module has run through; the socket
 * opens only after the book has been answered.
 */
const room = openRoom({ perpage: 1000, notice, follow });
const { liveBookInfo, liveUserInfo, liveFollowCount, isLiveFollow, liveLikeNumber, socket } = room;
const isLive = signal(false);
const checkCount = signal(0);
const now = signal(Date.now());
/**
 * Undefined while the book is unknown or the broadcast is on the air, so a planned end never puts
 * the panel over a running stream. Since now ticks, 'upcoming' turns into 'missing' by itself once
 * startTime is reached.
 */
const windowState = computed(() => {
  const book = liveBookInfo.answer.value;
  return !book || isLive.value ? undefined : getLiveState(book, now.value);
});
const highlights = needed(() =>
  askList<{ highlights: string }>('phone/liveBookHighlights/list', { liveBookId: own.id }),
);
const panels = { goods: signal(false), say: signal(false) };

/**
 * isLike says that this frame changed the number of likes. The message is taken out of the frame,
 * so what remains are the room's own figures.
 */
function follow({ message, ...frame }: RoomFrame, isLike: boolean): void {
  // A frame without the field says nothing about it; Number(undefined) would turn the count into
  // NaN.
  if (frame.checkCount !== undefined) checkCount.value = Number(frame.checkCount);
  if (message.isreward) queueGift(message);
  if (frame.isLive === undefined) return;
  const live = Number(frame.isLive) === 1;
  // The mall tells of a change without a word. What a page says carries a mark; likes of older pages have none.
  if (live === isLive.value && (isLike || message.content || message.idempotency_key)) return;
  isLive.value = live;
  // windowState is read just below, and the last tick may be up to a second old: without this, a
  // broadcast that has just passed its end could still count as unfinished.
  now.value = Date.now();
  // Who ends his broadcast sets its end, also when it had broken off before.
  if (!live && windowState.value !== 'ended') renewSoon();
}

/** Within this time, in ms, all who are in the room ask for what has become of it: they hear of it at the same instant. */
const spread = 3000;
let isAsking = false;

function renewSoon(): void {
  // Several frames within the delay lead to a single question.
  if (isAsking) return;
  isAsking = true;
  setTimeout(() => {
    // Cleared before asking, so that a change heard while the answer is on its way can still bring
    // about another question.
    isAsking = false;
    liveBookInfo.renew();
  }, Math.random() * spread);
}

/**
 * The subscriber below runs again at every renewal of the book. isLive and checkCount are to
 * follow each answer, but the socket must be opened once only.
 */
let hasEntered = false;

/** The member enters the room once it is known, be it at a second try. */
liveBookInfo.answer.subscribe((book) => {
  // A signal calls its subscriber at once, when nothing has been answered yet.
  if (!book) return;
  isLive.value = Number(book.isLive) === 1;
  checkCount.value = Number(book.checkCount);
  if (hasEntered) return;
  hasEntered = true;
  // Needs isLive to be set already: a broadcast still on the air after its planned end has no
  // windowState, and the member enters instead of being sent to the replay.
  if (windowState.value === 'ended') return toReplay();
  // Asked here and not in ready, since the question takes its id from the book's liveId.
  liveUserInfo.ask();
  socket.socketOpen(undefined, true);
});

/** The recording takes the room's place, so that back doesn't lead to a room where nothing goes on. */
function toReplay(): void {
  // The book's liveId replaces the one from the address because it is spread last; the address
  // serves only where the book names none.
  const { liveId = own.liveId } = liveBookInfo.answer.value ?? {};
  leaveFor(`livePlayback?${new URLSearchParams({ ...own, liveId: String(liveId) })}`);
}

const _liveFollow = oneAtATime(async () => {
  // Settled at the tap: isLiveFollow may be rewritten by the renewal in isDone before the end is
  // reached.
  const wanted = !isLiveFollow.value;
  const path = `phone/liveFollow/${wanted ? 'add' : 'remove'}`;
  // Renewing the anchor rewrites isLiveFollow from the mall's record, which is then held against
  // what was wanted.
  const isDone = async () => {
    await liveUserInfo.renew();
    return isLiveFollow.value === wanted;
  };
  // Taken before sending, because isDone may already bring the new count. From 10, a follow ends
  // at 11 either way; adding to the renewed 11 would give 12.
  const count = liveFollowCount.value;
  await outcome(send(path, { liveId: own.liveId }), { find: isDone });
  if (!wanted) toast('已取消关注', 1000);
  isLiveFollow.value = wanted;
  liveFollowCount.value = count + (wanted ? 1 : -1);
});

/** The others see the new count at once. */
async function like(): Promise<void> {
  // A like that the mall passed over is not announced. The empty content keeps the message out of
  // the chat, as the room adds rows only for messages that say something.
  if (await room._ilike()) socket.sendMessage({ username: '', content: '' });
}

replaceable.back = leaveRoom;

ready(() => {
  beginDark();
  // Here the page itself stays empty and the return skips all questions and the clock below.
  if (isUnderPicture) {
    show(null);
    return layOverPicture('livePlayer', 'c_player', (runtime, address) => runtime.playLive(address));
  }
  show(<LiveRoom />);
  liveBookInfo.ask();
  room.liveBookProductInfo.ask();
  room.history.ask();
  room.likes.ask();
  highlights.ask();
  get_liveConfigure();
  getCurrencyList();
  // Drives the countdown and lets windowState move on while no frame comes.
  setInterval(() => {
    now.value = Date.now();
  }, 1000);
});

function LiveRoom() {
  const book = liveBookInfo.answer.value;
  // Nothing is listed before the book is there, as its own failure takes the middle of the page.
  // After that, a single failure is shown at a time, in this order.
  const late =
    book &&
    [liveBookInfo, liveUserInfo, room.history, highlights, room.likes, player].find(
      ({ isMissing }) => isMissing.value,
    );
  return (
    <div class="room">
      {!isApp() && isLive.value && <Stream />}
      <div class="shade" />
      <GiftShow />
      <Barrage of={room} />
      {windowState.value && <StatePanel />}
      {!book && !liveBookInfo.isMissing.value && <PictureComes />}
      {!book && liveBookInfo.isMissing.value && (
        <section class="state">
          <Awaited of={liveBookInfo} name="直播间" />
        </section>
      )}
      <div class="top">
        <Top />
        {late && <Missing of={late} />}
      </div>
      <Chat
        of={room}
        after={({ hoverIndex }) => hoverIndex !== undefined && <GiftPicture at={hoverIndex} />}
      />
      <nav class="tools">
        <Tool class="goods" name="商品" path={icons.goods} open={() => toggle(panels.goods)} />
        <button type="button" class="write" onClick={() => toggle(panels.say)}>
          说点什么...
        </button>
        <Tool
          name="送礼物"
          path="M4 9h16v4H4zM6 13v7h12v-7M12 9v11M12 9C8 9 7 4.500 9.500 4.500S12 9 12 9s0-4.500 2.500-4.500S16 9 12 9"
          open={_setCurrency}
        />
        <Tool name="分享" path="M13 5v4C6 9.500 4 14 4 19c2.500-3.500 5-5 9-5v4l7-6.500z" open={shareBox} />
        <LikeButton count={liveLikeNumber} like={like} />
      </nav>
      <GoodsBox
        of={room}
        isOpen={panels.goods}
        row={(product, place) => (
          <GoodsRow
            of={product}
            badge={
              <i class={product.proorder === 0 ? 'hot' : ''}>{product.proorder === 0 ? '热' : place + 1}</i>
            }
          >
            <MemberPrice {...product} />
          </GoodsRow>
        )}
      />
      <CommentBox of={room} isOpen={panels.say} submit={() => room.mysubmit()} />
      <GiftPanels socket={socket} />
      <ShareBox book={book} />
    </div>
  );
}

const toggle = (panel: { value: boolean }) => {
  panel.value = !panel.value;
};

const GiftPicture = ({ at }: { at: string }) => {
  // Shows nothing while the list of gifts hasn't come, or if the place isn't in it.
  const gift = giftOf(at);
  return gift ? <img src={gift.image} alt={gift.title} width={22} height={22} /> : null;
};

/** Some browsers let nothing play before a tap, or nothing that is heard. */
const isStopped = signal(false);
const isSilent = signal(false);

function note({ currentTarget: screen }: { currentTarget: HTMLVideoElement }): void {
  // A stream that has ended counts as paused too, but no tap is needed for it.
  isStopped.value = screen.paused && !screen.ended;
  isSilent.value = screen.muted;
}

async function begin(screen: HTMLVideoElement): Promise<void> {
  await playAloud(screen);
  // Read from the element once the attempt is over, whether or not it told of a change by an
  // event.
  note({ currentTarget: screen });
}

/** What plays a stream in browsers that can't do so by themselves. */
const player = needed(() => library<typeof import('../libraries/hls')>('hls'));

/**
 * canPlayType answers with an empty text for what it can't play. Outside iOS the library is used
 * whatever the browser says of itself.
 */
const playsStreams = () =>
  isIos() && Boolean(document.createElement('video').canPlayType('application/vnd.apple.mpegurl'));

/** Browsers play the stream on the page itself. */
function Stream() {
  const video = useRef<HTMLVideoElement>(null);
  const isWaiting = useSignal(true);
  // Undefined until the library has come. Its arrival changes what the effect below depends on, so
  // the effect runs a second time and then plays.
  const { playHls } = player.answer.value ?? {};
  useEffect(() => {
    const { current: screen } = video;
    if (!screen) return;
    // Of the picture before a break.
    isStopped.value = false;
    isSilent.value = false;
    const address = hlsAddress(location.protocol, liveStreamHost, streamKey(bucket, own.id));
    // What playHls returns becomes the effect's cleanup.
    if (playHls) return playHls(screen, address);
    // Only asks for the library and plays nothing yet. On iPhones that play streams themselves it
    // is never fetched from here.
    if (!playsStreams()) return void player.ask();
    // A retry may still be waiting when the stream leaves the page; this keeps it from starting
    // the element again.
    let isOver = false;
    // An iPhone fetches nothing before it is to play.
    const play = () => {
      if (isOver) return;
      screen.src = address;
      begin(screen);
    };
    play();
    // Setting the address again loads it anew, so after an error it is tried every 1.5 seconds or
    // so until it works or the page drops the stream.
    screen.onerror = () => setTimeout(play, 1500);
    return () => {
      isOver = true;
    };
  }, [playHls]);
  useEffect(() => {
    if (!isStopped.value) return;
    // Listens on the whole document and in the capture phase, so a tap counts even if what was
    // tapped stops the event. The play button needs no handler of its own for this. The listener
    // goes once the picture runs.
    const start = () => video.current && begin(video.current);
    document.addEventListener('click', start, true);
    return () => document.removeEventListener('click', start, true);
  }, [isStopped.value]);
  return (
    <>
      <video
        {...inPage}
        class="stream"
        ref={video}
        // After a break it begins anew.
        onCanPlay={({ currentTarget: screen }) => screen.paused && begin(screen)}
        onPlay={note}
        onPause={note}
        onVolumeChange={note}
        onWaiting={() => {
          isWaiting.value = true;
        }}
        onPlaying={() => {
          isWaiting.value = false;
        }}
      />
      {/* A tap anywhere begins, but iPhones tell of taps on buttons only. */}
      {(isStopped.value || isSilent.value) && (
        <button type="button" class="play" aria-label={isStopped.value ? '播放' : '打开声音'}>
          {isStopped.value && <LineIcon path={icons.play} />}
        </button>
      )}
      {isWaiting.value && !isStopped.value && !player.isMissing.value && <PictureComes />}
    </>
  );
}

function Top() {
  const book = liveBookInfo.answer.value;
  const anchor = liveUserInfo.answer.value;
  // Off the air only the way out remains; the panel in the middle shows the anchor then.
  if (!isLive.value || !book) return <Anchor leave={leaveRoom} />;
  const lines = (highlights.answer.value ?? []).slice(0, 4);
  // 100 from the book and 7 from the room make 107. If either is no number the sum is NaN, the
  // comparison below fails, and '--' stands there.
  const viewers = Number(book.personNumber) + checkCount.value;
  const announcement = (anchor?.liveAnnouncement ?? '').replace(/↵/g, '');
  return (
    <>
      <Anchor
        leave={leaveRoom}
        face={anchor?.liveLogo}
        name={anchor?.liveName ?? ''}
        action={
          <button type="button" class="follow" disabled={_liveFollow.isBusy.value} onClick={_liveFollow}>
            {isLiveFollow.value ? '已关注' : '关注'}
          </button>
        }
      >
        {viewers >= 0 ? viewers : '--'}人观看
      </Anchor>
      <div class="told glass">
        <p>
          <b>主播公告：</b>
          {announcement}
        </p>
        <ol>
          {lines.map(({ highlights: line }, place) => (
            <li key={line}>
              {place + 1}.{line}
            </li>
          ))}
        </ol>
      </div>
      {isSilent.value && !isStopped.value && <p class="silent glass">点一下，打开声音</p>}
    </>
  );
}

/** Stands in place of the picture while there is none. */
function StatePanel() {
  const anchor = liveUserInfo.answer.value;
  // With 90000 ms left the countdown reads 00 天 00 时 01 分 30 秒, and is worked out again at each
  // tick of now.
  const state = windowState.value;
  const book = liveBookInfo.answer.value;
  return (
    <section class="state">
      <HeadPicture src={anchor?.liveLogo} size={72} />
      {state === 'missing' && <h1>主播暂时不在</h1>}
      {state === 'upcoming' && <h1>直播即将开始</h1>}
      {state === 'ended' && <h1>直播已结束</h1>}
      {state === 'upcoming' && book && <p role="timer">{countdownText(book.startTime - now.value)}</p>}
      {state === 'ended' && (
        <button type="button" class="button" onClick={toReplay}>
          观看回放
        </button>
      )}
      <button type="button" class="button soft" disabled={_liveFollow.isBusy.value} onClick={_liveFollow}>
        {isLiveFollow.value ? '已关注主播' : '关注主播'}
      </button>
    </section>
  );
}
