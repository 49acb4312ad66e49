import { signal } from '@preact/signals';
import { goTo, isApp, pageTitle, paySourceMall, Retry, ready, set_footer, set_header, show } from 'shell';
import { Magnifier } from '../ui/forms/magnifier';
import { Sections } from '../ui/lists/sections';
import { Picture } from '../ui/pictures/picture';
import { type ColumnNode, isShown } from './columns';
import { openSearch } from './open-search';
import { SearchEntry } from './search-entry';
import { findDepartments } from './stored-columns';

const sortList = signal<ColumnNode[]>([]);
const phase = signal<'loading' | 'failed' | 'ready'>('loading');

ready(() => {
  pageTitle.value = '搜索';
  if (isApp()) set_header('sort', '搜索', false, <SearchButton />);
  set_footer('sort');
  show(<Categories />);
  getSortList();
});

const freshFor = 36 * 60_000;

async function getSortList(): Promise<void> {
  phase.value = 'loading';
  const sent = await findDepartments(freshFor);
  phase.value = sent ? 'ready' : 'failed';
  sortList.value = sent?.filter(isShown) ?? [];
}

const SearchButton = () => (
  <button type="button" class="search-button" aria-label="搜索" onClick={openSearch}>
    <Magnifier />
  </button>
);

function Categories() {
  return (
    <div class="still-screen over-tabs categories">
      {!isApp() && paySourceMall !== 11 && <SearchEntry />}
      {phase.value === 'failed' ? <Retry again={getSortList} /> : <Departments />}
    </div>
  );
}

function Departments() {
  if (phase.value === 'loading') return <WaitingParts />;
  return (
    <Sections
      class="parts"
      names={sortList.value.map(({ label }) => label)}
      section={(place) => <Parts of={sortList.value[place]?.children ?? []} />}
    />
  );
}

const Parts = ({ of: parts }: { of: ColumnNode[] }) => (
  <ul>
    {parts.filter(isShown).map(({ id, fid, image, label }, index) => (
      <li key={id}>
        <button type="button" onClick={() => goTo(`sortProductListShow?id=${id}&fid=${fid}&index=${index}`)}>
          {image ? <Picture src={image} width={60} height={60} /> : <i class="no-picture" />}
          {label}
        </button>
      </li>
    ))}
  </ul>
);

const WaitingParts = () => (
  <div class="panes" role="status" aria-label="正在加载">
    <i class="side-menu" />
    <ul class="sections parts">
      {[1, 2, 3, 4, 5, 6, 7, 8, 9].map((place) => (
        <li key={place} class="waiting" />
      ))}
    </ul>
  </div>
);
