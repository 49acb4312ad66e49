/*
 * Frames the option market as one page with three parts, switched by a bar at the foot. `thispage`
 * holds the place of the part in sight, and the header, the screen and the refreshing all follow
 * it. The part is also stored under `tTab`, so the page opens there again until the member
 * confirms that he leaves.
 */
import { signal } from '@preact/signals';
import { $_GET, back, drawLayer, phoneUser, ready, set_header, show, stored, whenShown } from 'shell';
import { TabPager } from '../ui/lists/tab-pager';
import { confirm } from '../ui/over/dialog';
import { LineIcon } from '../ui/pictures/line-icon';
import { fn_mine, Mine } from './transaction/mine';
import { MarketNews } from './transaction/news';
import { refreshTrading, Trading } from './transaction/trading';

interface Part {
  key: string;
  name: string;
  title: string;
  icon: string;
  refresh?: () => unknown;
}

const parts: [Part, ...Part[]] = [
  {
    key: 'index',
    name: '交易',
    title: '交易市场',
    icon: 'M4 9h15.5L15 4.5M20 15H4.5L9 19.5',
    refresh: refreshTrading,
  },
  {
    key: 'message',
    name: '资讯',
    title: '市场资讯',
    icon: 'M5 4h14v16H5zM8.5 8.5h7M8.5 12h7M8.5 15.5h4',
  },
  {
    key: 'mine',
    name: '我的',
    title: '个人中心',
    icon: 'M12 11.5a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM4.5 20.5v-1a4 4 0 0 1 4-4h7a4 4 0 0 1 4 4v1',
    refresh: fn_mine,
  },
];

/** The part that the member has seen last, unless he has left the market for good. */
const asked = stored.text('tTab') || $_GET.t;
/**
 * An unknown or absent key gives -1, which is raised to 0, the first part; 'mine' gives 2.
 */
const thispage = signal(
  Math.max(
    parts.findIndex(({ key }) => key === asked),
    0,
  ),
);
const current = () => parts[thispage.value] ?? parts[0];

ready(() => {
  // Subscribed before the check for a member, so the header is there without one too. The part
  // 'mine' brings its own head with a back button, hence the shared one is emptied.
  thispage.subscribe(() => {
    const { title, key } = current();
    if (key === 'mine') drawLayer('header', null, 'before');
    else set_header('transaction', title, true, undefined, isback);
  });
  if (!phoneUser.value) return;
  show(<Market />);
  drawLayer('footer', <Footer />);
  const refresh = () => current().refresh?.();
  // Runs at once and so does the first loading too; the part without a `refresh` is passed over.
  thispage.subscribe(refresh);
  whenShown(refresh);
});

async function isback(): Promise<void> {
  if (!(await confirm('确定退出交易市场吗?'))) return;
  // Forgotten before going back, or the next visit would open the part seen last instead of the
  // one the address asks for.
  stored.remove('tTab');
  back();
}

/**
 * Must keep the order of `parts`, as one place picks from both.
 */
const screens = [() => <Trading />, () => <MarketNews />, () => <Mine leave={isback} />];

const Market = () => (
  <div class={`still-screen over-tabs market ${current().key}`}>
    <TabPager current={thispage} count={parts.length} page={(place) => screens[place]?.()} />
  </div>
);

const Footer = () => (
  <nav class="tab-bar market-bar" aria-label="交易市场">
    {parts.map(({ key, name, icon }, place) => (
      <button
        key={key}
        type="button"
        aria-current={place === thispage.value ? 'page' : undefined}
        onClick={() => {
          stored.set('tTab', key);
          thispage.value = place;
        }}
      >
        <LineIcon path={icon} />
        {name}
      </button>
    ))}
  </nav>
);
