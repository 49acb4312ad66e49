import './foot.css';
import { isLeaving, openPage, passing, settlementArticle, toPage } from 'shell';
import { LineIcon } from '../ui/pictures/line-icon';
import { open } from './alliance';

const icons = {
  首页: 'M4 11 12 4l8 7v8a1 1 0 0 1-1 1h-4v-6H9v6H5a1 1 0 0 1-1-1z',
  分类: 'M5 4h5a1 1 0 0 1 1 1v5a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1V5a1 1 0 0 1 1-1zM14 4h6v7h-6zM4 14h7v6H4zM14 14h6v6h-6z',
  入驻流程: 'M4 10 5.500 5h13L20 10M5 10v9h14v-9M4 10h16M10 19v-5h4v5',
  个人中心: 'M12 12a4 4 0 1 0 0-8 4 4 0 0 0 0 8zM4 20c1-4 4-6 8-6s7 2 8 6',
};

const leads: Record<keyof typeof icons, () => void> = {
  首页: () => openPage(passing.text('allianceIndexUrl') || 'alliance/index.html'),
  分类: () => open('alliance/sort'),
  // The article is named with the mall's site, and lies in this package as well.
  入驻流程: () => openPage(toPage('', '', settlementArticle, 1) ?? settlementArticle),
  个人中心: () => open('personal', { alliance: 1 }),
};

/** The alliance's own tab bar. It names the categories only on their own page. */
export const Foot = ({ current }: { current: '首页' | '分类' }) => (
  <nav class="tab-bar alliance-foot" aria-label="主导航">
    {(Object.keys(icons) as (keyof typeof icons)[])
      .filter((name) => name !== '分类' || current === name)
      .map((name) => (
        <button
          key={name}
          type="button"
          aria-current={name === current ? 'page' : undefined}
          onClick={() => name === current || isLeaving.value || leads[name]()}
        >
          <LineIcon path={icons[name]} />
          {name}
        </button>
      ))}
  </nav>
);
