/*
 * Draws the bar at the top of the product page: the way back, the tabs to its sections and a list
 * of quick links. Once `followScroll` has been called, scrolling decides how opaque the bar is and
 * which tab is current, while a tap on a tab scrolls the page and marks that tab itself. All of
 * this state lives in signals of the module, so every bar drawn shares it.
 */
import '../../ui/lists/tab-strip.css';
import './top-bar.css';
import { effect, signal } from '@preact/signals';
import {
  $_GET,
  askList,
  BackButton,
  back,
  cover,
  goBack,
  goTo,
  isApp,
  type TabColumn,
  turnBack,
} from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import { Picture } from '../../ui/pictures/picture';
import { goodDetails } from '../choice/product';

/** The parts of the page that a tab leads to. They stand in it under these ids. */
const sections = ['pictures', 'reviews', 'parameters', 'details', 'recommended'];
/**
 * A name belongs to the section at the same index, so both lists must keep one order. Outside the
 * app 推荐 has no tab.
 */
const topBarArr = ['宝贝', '评价', '参数', '详情', '推荐'].slice(0, isApp() ? 5 : 4);

const topOpacity = signal(0);
const currentIndex = signal(0);
const isFastEntranceOpen = signal(false);
const columns = signal<TabColumn[]>([]);

export async function getColumnInfo(): Promise<void> {
  columns.value = await askList<TabColumn>('common/find_column', { column_type: 3 });
}

/** Where the page stood after a tap on a tab, whose section may be too near the end to come to the top. */
let rolledTo = -1;

export function followScroll(): void {
  window.addEventListener('scroll', follow, { passive: true });
}

/**
 * The bar reaches full opacity after 200 pixels: at 100 it is 0.5. At 8 it would be 0.04, which
 * counts as 0, so that `TopBar` sets its `clear` class.
 */
function follow(): void {
  const opacity = Math.min(Math.max(window.scrollY, 0) / 200, 1);
  topOpacity.value = opacity < 0.05 ? 0 : opacity;
  closeFastEntrance();
  // The scroll event that a tap causes finds the page where `roll` left it, and so keeps the
  // tapped tab. Without this check a short last section would lose its mark to an earlier one.
  if (Math.abs(window.scrollY - rolledTo) > 1) currentIndex.value = sectionInSight();
}

/**
 * Counts the sections that have reached the bar, so they must stand in the page in the order of
 * `sections`. With tops at -900, 0 and 400 below the bar two have passed, which gives index 1. A
 * section that isn't there is infinitely far below and doesn't count.
 */
function sectionInSight(): number {
  const passed = sections.slice(0, topBarArr.length).filter((id) => belowBar(id) <= 1);
  return Math.max(0, passed.length - 1);
}

/** How far a section begins below the bar. */
function belowBar(id = ''): number {
  const bar = document.querySelector('.goods-bar')?.clientHeight ?? 0;
  const top = document.getElementById(id)?.getBoundingClientRect().top ?? Number.POSITIVE_INFINITY;
  return top - bar;
}

/**
 * The distance is negative for a section above, which scrolls back. `scrollY` is read only
 * afterwards, since the page may have stopped at its end.
 */
function roll(tab: number): void {
  window.scrollBy(0, belowBar(sections[tab]));
  rolledTo = window.scrollY;
  currentIndex.value = tab;
}

const openFastEntrance = oneAtATime(async () => {
  // They may not have come with the product.
  if (!columns.value.length) await getColumnInfo();
  isFastEntranceOpen.value = !isFastEntranceOpen.value;
});

export function closeFastEntrance(): void {
  isFastEntranceOpen.value = false;
}

// What an effect returns is its cleanup: `release` runs when the signal changes again, so closing
// the list by any way gives the cover back.
effect(() => (isFastEntranceOpen.value ? cover(closeFastEntrance).release : undefined));

function mineBack(): void {
  // WeChat's sign-in has left an entry of its own in the history.
  if ($_GET.unionid) turnBack(() => goBack(2));
  else back();
}

const BackRound = () => <BackButton always class="round back" leave={mineBack} />;

/** What of the bar is there before the product is. */
export const WayBack = () => (
  <header class="goods-bar" style={{ '--shown': 0 }}>
    <div class="row">
      <BackRound />
    </div>
  </header>
);

export function TopBar() {
  const opacity = topOpacity.value;
  const tabs = (
    <nav style={{ opacity }} aria-label="本页内容">
      {topBarArr.map((name, tab) => (
        <button
          key={name}
          type="button"
          class="tab"
          aria-current={tab === currentIndex.value ? 'true' : undefined}
          onClick={() => roll(tab)}
        >
          {name}
        </button>
      ))}
    </nav>
  );
  return (
    <header class={`goods-bar ${opacity ? '' : 'clear'}`} style={{ '--shown': opacity }}>
      <div class="row">
        <BackRound />
        {isApp() ? (
          <span class="thumb" style={{ opacity }}>
            <Picture src={goodDetails.value?.product_cover_image ?? ''} width={35} height={35} />
          </span>
        ) : (
          tabs
        )}
        <button
          type="button"
          class="round more"
          aria-label="更多"
          aria-expanded={isFastEntranceOpen.value}
          onClick={openFastEntrance}
        />
      </div>
      {isApp() && tabs}
      <ul class={`fast-entrance ${isFastEntranceOpen.value ? '' : 'closed'}`}>
        {columns.value.map(({ column_name, column_url, image }) => (
          <li key={column_url}>
            <button
              type="button"
              onClick={() => {
                // Closing runs the effect above at once, so the cover is released before the page
                // is left.
                closeFastEntrance();
                goTo(column_url);
              }}
            >
              <img src={image} alt="" />
              {column_name}
            </button>
          </li>
        ))}
      </ul>
    </header>
  );
}
