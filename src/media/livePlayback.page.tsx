/*
 * Replays a broadcast that has ended, with its chat, likes and goods around the film. The room
 * from openRoom holds the shared state, and this page adds which part plays and which panels are
 * open. Recording decides by the book alone what stands in the middle: waiting, a failure, the way
 * to the live room, a missing recording, or the film.
 */
import './livePlayback.css';
import { signal } from '@preact/signals';
import { goTo, ready, replaceable, show } from 'shell';
import { Film } from '../ui/films/film';
import { Price } from '../ui/goods/price';
import { Awaited, Missing } from '../ui/waiting/needed';
import { beginDark } from './live/over-picture';
import { openRoom, ownAddress } from './live/room';
import {
  Anchor,
  Barrage,
  Chat,
  CommentBox,
  GoodsBox,
  GoodsRow,
  icons,
  LikeButton,
  PictureComes,
  Tool,
} from './live/room-view';
import { getLiveState } from './live/window-state';

const room = openRoom({ perpage: 10 });
const { liveBookInfo, liveUserInfo, liveLikeNumber, socket } = room;
const panels = { goods: signal(false), say: signal(false) };
/** The part that plays. The mall leaves the first address empty. */
const playbackUrlIndex = signal(1);

// The anchor is asked for right after the book, without waiting for it: until the book's answer is
// there, the question takes the liveId from the page's address.
ready(() => {
  beginDark();
  show(<Replay />);
  liveBookInfo.ask();
  room.liveBookProductInfo.ask();
  liveUserInfo.ask();
  room.likes.ask();
  socket.socketOpen();
});

const toggle = (panel: { value: boolean }) => {
  panel.value = !panel.value;
};

const Replay = () => {
  // Where there is no recording, the page says it in its place.
  const others = liveBookInfo.isMissing.value ? [] : [liveUserInfo, room.likes, room.history];
  // The first that failed is offered, so two failures don't stack up; the next shows once that one
  // is mended.
  const late = others.find(({ isMissing }) => isMissing.value);
  return (
    <div class="room replay">
      <Recording />
      <Barrage of={room} />
      <div class="top">
        <Anchor
          leave={() => replaceable.back()}
          face={liveUserInfo.answer.value?.liveLogo}
          name={liveUserInfo.answer.value?.liveName}
        >
          视频回放
        </Anchor>
        {late && <Missing of={late} />}
      </div>
      <Chat of={room} />
      <nav class="tools">
        <LikeButton count={liveLikeNumber} like={room._ilike} />
        <Tool class="goods" name="商品" path={icons.goods} open={() => toggle(panels.goods)} />
        <Tool name="说点什么" path={icons.say} open={() => toggle(panels.say)} />
      </nav>
      <GoodsBox
        of={room}
        isOpen={panels.goods}
        row={(product) => (
          <GoodsRow of={product}>
            <Price amount={product.productMap.product_shop_money} />
          </GoodsRow>
        )}
      />
      <CommentBox of={room} isOpen={panels.say} submit={() => room.mysubmit()} />
    </div>
  );
};

/** Plays the recorded parts one after the other; the last one stays. */
function Recording() {
  // No answer and no failure means that the question is still on its way.
  const book = liveBookInfo.answer.value;
  if (!book && !liveBookInfo.isMissing.value) return <PictureComes />;
  if (!book)
    return (
      <section class="state">
        <Awaited of={liveBookInfo} name="回放" />
      </section>
    );
  // The clock is read when this renders and doesn't tick here, so the passing of endTime alone
  // changes nothing on the screen.
  if (getLiveState(book, Date.now()) !== 'ended')
    return (
      <State text="直播还没有结束" name="进入直播间" act={() => goTo(ownAddress('livePlayer'), 'replace')} />
    );
  // ',a,b' becomes ['', 'a', 'b']: index 1 plays a, index 2 plays b. Without any address the list
  // is [''], index 1 finds nothing, and the page offers to ask again.
  const parts = String(book.playbackUrl ?? '').split(',');
  const part = parts[playbackUrlIndex.value];
  if (!part) return <State text="回放还没有准备好" name="重新加载" act={liveBookInfo.renew} />;
  // The index moves only if a part follows; otherwise the film would give way to the panel for a
  // missing recording.
  const next = () => {
    if (parts[playbackUrlIndex.value + 1]) playbackUrlIndex.value += 1;
  };
  return <Film src={part} ended={next} />;
}

const State = ({ text, name, act }: { text: string; name: string; act: () => void }) => (
  <section class="state">
    <h1>{text}</h1>
    <button type="button" class="button" onClick={act}>
      {name}
    </button>
  </section>
);
