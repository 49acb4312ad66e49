/*
 * Shows the mall's broadcasts as a paged list and leads a tap to the page that suits it. What a
 * row says, and where it leads, hangs on isLive first and on the planned times second. An own
 * broadcast that isn't over leads to livePusher, everything else to livePlayer, so own ones that
 * have ended open there too.
 */
import './liveList.css';
import {
  get_datetime,
  goTo,
  isApp,
  Nothing,
  operator,
  phoneUser,
  ready,
  set_header,
  show,
  toast,
  whenShown,
} from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { byPage, pagedRows } from '../ui/lists/paged-list';
import { Picture } from '../ui/pictures/picture';
import type { ListedBroadcast } from './live/records';
import { getLiveState } from './live/window-state';

const broadcasts = pagedRows(byPage<ListedBroadcast>('phone/liveBook/iPage', () => ({ type: 1 })));

ready(() => {
  set_header('liveList', '直播列表');
  show(
    <div class="still-screen live-list">
      <ListBox
        of={broadcasts}
        empty={<Nothing picture="movie-camera">暂无直播视频</Nothing>}
        end="我也是有底线的"
        row={(item) => <Broadcast key={item.id} of={item} />}
      />
    </div>,
  );
});
// Rows keep the isLive and watchNumber they were fetched with; a reload is what brings newer ones.
whenShown(broadcasts.reload);

/**
 * Number() lets an id that came as text match. Without a member the right side is undefined, which
 * no number equals, so nothing is his.
 */
const isOwn = ({ liveUser, userId }: ListedBroadcast) =>
  Number(liveUser?.userId ?? userId) === phoneUser.value?.user_id;
/**
 * Being on the air outweighs the plan: a broadcast that runs past its endTime isn't over while
 * isLive is 1.
 */
const isOver = (item: ListedBroadcast) =>
  Number(item.isLive) !== 1 && getLiveState(item, Date.now()) === 'ended';

/** The anchor comes to the page where he broadcasts, as long as he still can. */
function toLive(item: ListedBroadcast): void {
  const isPusher = isOwn(item) && !isOver(item);
  if (isPusher && !isApp())
    return toast(`网页版暂无开直播功能，请到${operator.brand} APP端或${operator.brand} 小程序开直播`, 1000);
  const { id, liveId, userId } = item;
  goTo(`${isPusher ? 'livePusher' : 'livePlayer'}?id=${id}&liveId=${liveId}&userId=${userId}`);
}

function Broadcast({ of: item }: { of: ListedBroadcast }) {
  const { liveLogo, liveName, shareTitle } = item;
  return (
    <li>
      <button type="button" aria-label={`${liveName} ${shareTitle}`} onClick={() => toLive(item)}>
        <Picture src={liveLogo} width={351} height={176} />
        <State of={item} />
        {isOwn(item) && !isOver(item) && (
          <svg class="play" viewBox="0 0 48 48" aria-hidden="true">
            <path d="M19 14v20l16-10z" />
          </svg>
        )}
        <span class="about">
          <b class="one-line">{shareTitle || liveName}</b>
          {shareTitle && <small class="one-line">{liveName}</small>}
        </span>
      </button>
    </li>
  );
}

function State({ of: item }: { of: ListedBroadcast }) {
  if (Number(item.isLive) === 1)
    return (
      <span class="state live">
        <b>直播中</b>
        {item.watchNumber}人观看
      </span>
    );
  // With startTime 10 and endTime 20, a row off the air reads 预播 up to and including 20, and 回放
  // from 21.
  const { date2, date8 } = get_datetime(item.startTime);
  return (
    <span class="state">
      <b>{isOver(item) ? '回放' : '预播'}</b>
      {date2} {date8}
    </span>
  );
}
