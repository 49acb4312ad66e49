import { signal, useSignalEffect } from '@preact/signals';
import { createRef } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import {
  askList,
  goTo,
  ignoreRefusal,
  isApp,
  pageTitle,
  paySourceMall,
  Retry,
  ready,
  set_footer,
  set_header,
  show,
  stored,
} from 'shell';
import { Magnifier } from '../ui/magnifier';
import { Picture } from '../ui/picture';
import { keepPlace } from '../ui/place';
import { type Column, type ColumnNode, columnTree, freshColumns, isShown } from './columns';
import { openSearch } from './open-search';

const sortList = signal<ColumnNode[]>([]);
const phase = signal<'loading' | 'failed' | 'ready'>('loading');
/** The place of the department whose parts stand at the top of the right pane. */
const current = signal(0);
const pane = createRef<HTMLDivElement>();

ready(() => {
  pageTitle.value = '搜索';
  if (isApp()) set_header('sort', '搜索', false, <SearchButton />);
  set_footer('sort');
  show(<Categories />);
  getSortList();
});

const storedAs = `sortListData_${paySourceMall}` as const;
const freshFor = 36 * 60_000;

async function getSortList(): Promise<void> {
  phase.value = 'loading';
  const sent = freshColumns(stored.record(storedAs), Date.now(), freshFor) ?? (await fetchColumns());
  phase.value = sent ? 'ready' : 'failed';
  sortList.value = sent?.filter(isShown) ?? [];
}

async function fetchColumns(): Promise<ColumnNode[] | null> {
  const question = { column_type: 2, pay_source_mall: paySourceMall };
  const columns = await askList<Column>('common/find_column', question).catch(ignoreRefusal);
  if (!columns) return null;
  const data = columnTree(columns);
  if (data.length) stored.set(storedAs, { time: Date.now(), data });
  return data;
}

/** Brings the parts of a department to the top. */
function selectMenu(place: number): void {
  const section = pane.current?.children[place] as HTMLElement | undefined;
  if (pane.current && section) pane.current.scrollTop = section.offsetTop;
}

function followScroll({ currentTarget: { scrollTop, children } }: { currentTarget: HTMLElement }): void {
  // Positions between two pixels are rounded differently by phones.
  const passed = [...children].filter((section) => (section as HTMLElement).offsetTop <= scrollTop + 1);
  current.value = Math.max(passed.length - 1, 0);
}

const SearchButton = () => (
  <button type="button" class="search-button" aria-label="搜索" onClick={openSearch}>
    <Magnifier />
  </button>
);

function Categories() {
  return (
    <div class="still-screen over-tabs categories">
      {!isApp() && paySourceMall !== 11 && (
        <button type="button" class="search-entry" onClick={openSearch}>
          <Magnifier />
          请输入关键词
        </button>
      )}
      {phase.value === 'failed' ? (
        <Retry again={getSortList} />
      ) : (
        <div class="panes" aria-busy={phase.value === 'loading'}>
          <Menu />
          {phase.value === 'loading' ? <WaitingParts /> : <Departments />}
        </div>
      )}
    </div>
  );
}

function Menu() {
  const menu = useRef<HTMLElement>(null);
  useSignalEffect(() => {
    menu.current?.children[current.value]?.scrollIntoView({ block: 'nearest' });
  });
  return (
    <nav ref={menu}>
      {sortList.value.map(({ id, label }, place) => (
        <button
          key={id}
          type="button"
          aria-current={place === current.value || undefined}
          onClick={() => selectMenu(place)}
        >
          {label}
        </button>
      ))}
    </nav>
  );
}

function Departments() {
  useLayoutEffect(() => (pane.current ? keepPlace(pane.current) : undefined), []);
  return (
    <div class="parts" ref={pane} onScroll={followScroll}>
      {sortList.value.map((department) => (
        <Department key={department.id} department={department} />
      ))}
    </div>
  );
}

function Department({ department: { label, children } }: { department: ColumnNode }) {
  return (
    <section>
      <h2>{label}</h2>
      <ul>
        {children.filter(isShown).map(({ id, fid, image, label }, index) => (
          <li key={id}>
            <button
              type="button"
              onClick={() => goTo(`sortProductListShow?id=${id}&fid=${fid}&index=${index}`)}
            >
              {image ? <Picture src={image} width={60} height={60} /> : <i class="no-picture" />}
              {label}
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}

const WaitingParts = () => (
  <div class="parts" role="status" aria-label="正在加载">
    <ul>
      {[1, 2, 3, 4, 5, 6, 7, 8, 9].map((place) => (
        <li key={place} class="waiting" />
      ))}
    </ul>
  </div>
);
