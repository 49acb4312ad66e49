import './livePusher.css';
import { signal } from '@preact/signals';
import {
  goTo,
  isApp,
  isOldSession,
  operator,
  phoneUser,
  Refusal,
  ready,
  replaceable,
  send,
  sendOnLeaving,
  show,
  stored,
  wordsOf,
} from 'shell';
import type { RuntimeFailure } from '../platform/runtime';
import { withRuntime } from '../platform/runtime';
import '../ui/forms/switch.css';
import { oneAtATime } from '../ui/one-at-a-time';
import { answerTo, confirm } from '../ui/over/dialog';
import { Sheet } from '../ui/over/sheet';
import { Missing } from '../ui/waiting/needed';
import {
  beginDark,
  darkenStatusBar,
  isUnderPicture,
  layOverPicture,
  leaveFor,
  leaveRoom,
} from './live/over-picture';
import { openRoom, own, ownAddress } from './live/room';
import {
  Anchor,
  Barrage,
  Chat,
  CommentBox,
  GoodsBox,
  GoodsRow,
  icons,
  MemberPrice,
  openCart,
  Tool,
} from './live/room-view';
import { getLiveState } from './live/window-state';

const notice = `系统提示：${operator.brand}直播倡导绿色直播，严禁发布涉政、违法、色情低俗等违规内容。健康直播，文明互动。观看直播时，请在购买前自行判断链接描述与直播推荐商品一致。请勿通过其他方式（如直接转账）进行交易，避免上当受骗。`;

const room = openRoom({ perpage: 10, notice });
const { liveBookInfo, liveUserInfo, liveFollowCount, socket } = room;
const panels = { goods: signal(false), say: signal(false), settings: signal(false) };

/** What the pusher begins with. */
const look = { beauty: 0, whiteness: 0 } as const;
const deviceposition = signal<'front' | 'back'>('front');
const beauty = signal(false);
/** From 0 to 100. */
const whiteness = signal(0);

const isPushStart = signal(false);
/** Who has ended his broadcast begins it no more. */
const hasEnded = signal(false);

const onAir = () => stored.list('onAir') ?? [];
/** The mall has been told of the start, and has not answered the end: also when the anchor has left since. */
const isOnAir = () => onAir().includes(own.id);

function noteOnAir(isOn: boolean): void {
  const others = onAir().filter((id) => id !== own.id);
  stored.set('onAir', isOn ? [...others, own.id] : others);
}

/** He has begun or ended it on this page. Else it may be on the air in another window, and goes on when this one closes. */
let isHere = false;
/**
 * He has said that he ends it. In the app the studio also closes when he goes on from one of his goods to home, or when
 * the phone needs the room: then the broadcast waits for him to go on, since no end can be taken back.
 */
let isOver = false;

const record = (type: 1 | 2) => ({ liveId: own.liveId, liveBookId: own.id, userId: own.userId, type });

const pushstart = oneAtATime(async () => {
  await send('phone/liveBroadcastRecord/save', record(1));
  const wasOnAir = isOnAir();
  isHere = true;
  isOver = false;
  noteOnAir(true);
  if (isApp()) {
    await startPusher().catch((reason) => {
      // Without a picture nothing has begun. An end would close the broadcast for good.
      noteOnAir(wasOnAir);
      throw reason;
    });
  }
  isPushStart.value = true;
  socket.socketOpen();
});

const startPusher = () =>
  new Promise<void>((started, failed) => {
    const explain = ({ message }: RuntimeFailure) =>
      failed(new Refusal('', message || '无法开始直播，请重试'));
    withRuntime(({ pusher }) => pusher.start().then(started, explain));
  });

const stopPusher = () => withRuntime(({ pusher }) => pusher.stop());
const isEnding = signal(false);

/** Ends the broadcast: its picture at once, and for the viewers once the mall knows. Answers whether he leaves. */
async function pushEnd(): Promise<boolean> {
  if (!isOnAir()) return true;
  isHere = true;
  isOver = true;
  stopPusher();
  isEnding.value = true;
  try {
    return await tellEnd();
  } finally {
    isEnding.value = false;
    isPushStart.value = false;
  }
}

/** Goes on until the mall knows it, or the anchor leaves it at that. Who closes the question stays. */
async function tellEnd(): Promise<boolean> {
  try {
    await send('phone/liveBroadcastRecord/save', record(2));
    noteOnAir(false);
    hasEnded.value = true;
    socket.close();
    return true;
  } catch (reason) {
    if (!(reason instanceof Refusal) || isOldSession(reason)) throw reason;
    const trouble = wordsOf(reason) || '网络异常，直播可能还没有结束，观众还在等待';
    const sendsAgain = await answerTo(trouble, { yes: '重新发送', no: '离开' });
    return sendsAgain ? tellEnd() : sendsAgain === false;
  }
}

/** A page that is just going can't wait for an answer. Until there is one, he can end the broadcast on his next visit. */
function endOnLeaving(): void {
  if (!isHere || !isOnAir()) return;
  isPushStart.value = false;
  stopPusher();
  socket.close();
  if (isOver || !isApp()) sendOnLeaving('phone/liveBroadcastRecord/save', record(2));
}

/** Whatever leads away from the studio ends the broadcast. */
const leaveBy = oneAtATime(async (leave: () => void) => {
  if (hasEnded.value && !isOnAir()) return leave();
  // The phone's back button has begun to leave already.
  darkenStatusBar();
  if (!(await confirm('确定要关闭直播吗? 还有人在观看哦'))) return;
  if (await pushEnd()) leave();
});

const back = () => leaveBy(leaveRoom);

/** In the app a product covers the studio, where the broadcast goes on. */
function toProduct(address: string): void {
  const open = () => goTo(address);
  if (isApp() || !isOnAir()) open();
  else leaveBy(open);
}

/** The mall makes the recording once it knows of the end. */
const toReplay = oneAtATime(async () => {
  if (await pushEnd()) leaveFor(ownAddress('livePlayback'));
});

replaceable.back = back;

ready(() => {
  beginDark();
  if (isUnderPicture) {
    show(null);
    return layOverPicture('livePusher', 'c_pusher', ({ pusher }, address) => pusher.open(address, look));
  }
  show(<Studio />);
  liveBookInfo.ask();
  room.liveBookProductInfo.ask();
  liveUserInfo.ask();
  window.addEventListener('pagehide', endOnLeaving);
});

/** Any other member than the anchor of this broadcast comes to its room. A guest is on his way to sign in. */
liveBookInfo.answer.subscribe((book) => {
  const member = phoneUser.value;
  if (book && member && Number(book.userId) !== member.user_id) leaveFor(ownAddress('livePlayer'));
  if (book && getLiveState(book, Date.now()) === 'ended') hasEnded.value = true;
});

function mysubmit(): boolean {
  const { liveName = phoneUser.value?.user_name } = liveBookInfo.answer.value ?? {};
  return room.mysubmit(`${liveName}(主播)`);
}

const toggle = (panel: { value: boolean }) => {
  panel.value = !panel.value;
};

function Studio() {
  const anchor = liveUserInfo.answer.value;
  const followers = (Number.parseInt(String(anchor?.fictitiousFollow), 10) || 0) + liveFollowCount.value;
  const late = [liveBookInfo, liveUserInfo, room.history].find(({ isMissing }) => isMissing.value);
  return (
    <div class="room studio">
      <div class="shade" />
      <Barrage of={room} />
      {hasEnded.value && !isPushStart.value && !isEnding.value && (
        <section class="state">
          <h1>直播已结束</h1>
          <button type="button" class="button" disabled={toReplay.isBusy.value} onClick={toReplay}>
            观看回放
          </button>
        </section>
      )}
      <div class="top">
        <Anchor leave={back} face={anchor?.liveLogo} name={anchor?.liveName}>
          关注人数：{followers}人
        </Anchor>
        {late && <Missing of={late} />}
      </div>
      {isEnding.value && (
        <section class="state" role="status">
          <h1>正在结束直播</h1>
        </section>
      )}
      <Chat of={room} />
      {isPushStart.value ? (
        <nav class="tools">
          <Tool class="goods" name="商品" path={icons.goods} open={() => toggle(panels.goods)} />
          <button type="button" class="write" onClick={() => toggle(panels.say)}>
            说点什么...
          </button>
          <Tool
            name="直播设置"
            path="M4 8h9M17 8h3M4 16h3M11 16h9M13 8a2 2 0 1 0 4 0 2 2 0 1 0-4 0M7 16a2 2 0 1 0 4 0 2 2 0 1 0-4 0"
            open={() => toggle(panels.settings)}
          />
        </nav>
      ) : (
        !hasEnded.value && (
          <section class="before" aria-label="直播设置">
            <Settings />
            <button type="button" class="button wide" disabled={pushstart.isBusy.value} onClick={pushstart}>
              开始直播
            </button>
          </section>
        )
      )}
      <GoodsBox
        of={room}
        isOpen={panels.goods}
        toProduct={toProduct}
        toCart={() => leaveBy(openCart)}
        row={(product) => (
          <GoodsRow of={product}>
            <MemberPrice {...product} />
          </GoodsRow>
        )}
      />
      <CommentBox of={room} isOpen={panels.say} submit={mysubmit} />
      <Sheet isOpen={panels.settings} title="直播设置" class="studio-settings">
        <Settings />
      </Sheet>
    </div>
  );
}

const sides = { front: '前置', back: '后置' } as const;

function turnTo(side: keyof typeof sides): void {
  if (side === deviceposition.value) return;
  deviceposition.value = side;
  withRuntime(({ pusher }) => pusher.switchCamera());
}

function Settings() {
  return (
    <div class="settings">
      <fieldset>
        <legend>
          <span>摄像头</span>
        </legend>
        {(['front', 'back'] as const).map((side) => (
          <label key={side}>
            <input
              type="radio"
              name="camera"
              checked={deviceposition.value === side}
              onChange={() => turnTo(side)}
            />
            {sides[side]}
          </label>
        ))}
      </fieldset>
      <label>
        美颜
        <input
          type="checkbox"
          class="switch"
          checked={beauty.value}
          onChange={({ currentTarget: { checked } }) => {
            beauty.value = checked;
            withRuntime(({ pusher }) => pusher.change({ beauty: checked ? 1 : 0 }));
          }}
        />
      </label>
      <label>
        美白
        <input
          type="range"
          min={0}
          max={100}
          value={whiteness}
          onInput={({ currentTarget: { value } }) => {
            whiteness.value = Number(value);
            withRuntime(({ pusher }) => pusher.change({ whiteness: Math.floor(Number(value) / 20) }));
          }}
        />
        <output>{whiteness}</output>
      </label>
    </div>
  );
}
