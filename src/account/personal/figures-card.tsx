/*
 * Shows the member's numbers as a row of buttons, with a second row and a panel about his team
 * that open on demand. `Row` looks up each name in `figures`, whose `count` functions read signals
 * while the row is drawn, so a number changes when its answer arrives. `phoneUser` decides between
 * the short row and the full one, and `memberCentre` names the figures of the full one.
 */
import './figures-card.css';
import { signal } from '@preact/signals';
import { goTo, memberCentre, phoneUser } from 'shell';
import type { FigureName } from '../../tenants/tenant';
import { userInfo } from '../../ui/balances/figures';
import { fansCount, progressOf } from './figures';
import { newcomersFigures } from './layout';
import { fans, fansGoal, tokenCount } from './state';
import { ledgerOf } from './tiles';

interface Figure {
  title: string;
  count: () => number | string | null | undefined;
  open: () => void;
}

/**
 * Both signals belong to the module and not to a component, so what is open stays open when the
 * card is drawn anew. The team's panel needs both: closing the second row hides it, and opening
 * that row again brings it back.
 */
const isMoreOpen = signal(false);
const areFansOpen = signal(false);

/** Opens the panel with the member's team, or closes it. */
function showMyFans(): void {
  areFansOpen.value = !areFansOpen.value;
  // The goal is asked for only when the panel opens and no answer is there yet; later openings use
  // the answer that has come.
  if (areFansOpen.value && !fansGoal.answer.value) fansGoal.ask();
}

const record = () => userInfo.answer.value;

const figures: Record<FigureName, Figure> = {
  expected: {
    title: '预计额度',
    count: () => record()?.expected_option_stock,
    open: () =>
      goTo(
        ledgerOf({ kind: 'expected_option_stock', amount: String(record()?.expected_option_stock ?? '') }),
      ),
  },
  held: {
    title: '持有额度',
    count: () => record()?.points_held,
    open: () => goTo('pubIndex?p=purse&done=releaseRecord&com=1'),
  },
  tokens: {
    title: '我的通证',
    count: () => tokenCount.answer.value,
    open: () => goTo('pubIndex?p=purse&com=1'),
  },
  trail: { title: '浏览历史', count: () => record()?.user_trail, open: () => goTo('collect?typeid=2') },
  follows: { title: '关注店铺', count: () => record()?.user_follow, open: () => goTo('collect?typeid=1') },
  favourites: {
    title: '收藏商品',
    count: () => record()?.user_favorite,
    open: () => goTo('collect?typeid=0'),
  },
  fans: {
    title: `我的${memberCentre.fans}`,
    // Before the answer is there this gives no number, and `Row` puts -- in its place.
    count: () => fans.answer.value && fansCount(fans.answer.value),
    open: showMyFans,
  },
};

/** The member's numbers, of which some wait behind 更多服务. Who has just come has few, and all in sight. */
export function Figures() {
  // A missing level becomes NaN and a level of 0 stays 0; both count as newcomers.
  if (!Number(phoneUser.value?.user_star_level)) {
    return (
      <section class="figures" aria-label="我的数据">
        <Row of={newcomersFigures} />
      </section>
    );
  }
  return (
    <section class="figures" aria-label="我的数据">
      <Row of={memberCentre.figures} hasMore />
      {isMoreOpen.value && <Row of={memberCentre.more} />}
      {isMoreOpen.value && areFansOpen.value && <FansPanel />}
    </section>
  );
}

/**
 * Picks a class by the number of characters, point included: up to 7 get none, 8 to 10 get long,
 * more get longest. So 12345.67, with 8 characters, is long.
 */
function lengthOf({ length }: string): string {
  if (length > 10) return 'longest';
  return length > 7 ? 'long' : '';
}

const Row = ({ of: names, hasMore }: { of: FigureName[]; hasMore?: true }) => (
  <ul>
    {names.map((name) => {
      const { title, count, open } = figures[name];
      // Only null and undefined turn into --; a count of 0 is shown as 0.
      const number = String(count() ?? '--');
      return (
        <li key={name}>
          <button
            type="button"
            aria-expanded={name === 'fans' ? areFansOpen.value : undefined}
            onClick={open}
          >
            <b class={lengthOf(number)}>{number}</b>
            {title}
          </button>
        </li>
      );
    })}
    {hasMore && (
      <li>
        <button type="button" class="more" aria-expanded={isMoreOpen.value} onClick={set_twobar}>
          更多服务
        </button>
      </li>
    )}
  </ul>
);

function set_twobar(): void {
  isMoreOpen.value = !isMoreOpen.value;
}

function FansPanel() {
  const levels = fans.answer.value;
  if (!levels) return null;
  // The pairs become three rows in this order, and the index of a row is also the `typeid` of the
  // page it opens, from 0 to 2.
  const { a, b, c, d, e, f } = levels;
  const goal = fansGoal.answer.value;
  // There is no bar while the goal is unanswered, nor where `progressOf` gives null.
  const progress = goal && progressOf(goal);
  const title = goal?.sj_description || levels.sj_description || '';
  return (
    <div class="fans">
      <p>{title.replace(/粉丝/g, memberCentre.fans)}</p>
      {progress && (
        <div class="progress">
          <span>
            <i style={{ width: progress.width }} />
          </span>
          {progress.label}
        </div>
      )}
      <ul>
        {[`${a}/${b}`, `${c}/${d}`, `${e}/${f}`].map((count, level) => (
          <li key={level}>
            <button type="button" onClick={() => goTo(`fans?typeid=${level}`)}>
              <b>{count}</b>
              {'一二三'[level]}级{memberCentre.fans}
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}
