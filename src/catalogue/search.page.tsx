import { signal } from '@preact/signals';
import { createRef } from 'preact';
import { ask, back, bucket, drawLayer, filter_data, ready, show, stored, unlessSilent } from 'shell';
import { GoodsCard } from '../ui/goods-card';
import { Magnifier } from '../ui/magnifier';
import { PagedList, pagedRows } from '../ui/paged-list';
import { PullDown } from '../ui/pull-down';
import { WaitingGoods } from '../ui/waiting-goods';
import type { Product } from './records';
import { orderAfter, readHistory, readOrder, remember, shorten, writeHistory } from './search';

/** What stands in the search box. */
const val = signal('');
/** What was searched last, to which the results belong; null before the first search. */
const searched = signal<string | null>(null);
const order = signal(readOrder(stored.text('typeid'), stored.text('typeDesc')));
const keywords = signal(readHistory(stored.text('historyVal')));
const hotWords = signal<string[] | null>(null);

const results = pagedRows<Product>(
  (x, y) => {
    const { typeid, typeDesc } = order.value;
    const question = { key_word: searched.value, sort: typeid, desc: typeDesc };
    return ask('productshow/find_search', { ...question, y, x });
  },
  { keep: filter_data },
);

const box = createRef<HTMLInputElement>();
let resultsBox: HTMLElement | undefined;

ready(() => {
  drawLayer('header', <SearchBar />, 'before');
  show(<Search />);
  findHotWords().catch(unlessSilent);
  const searchkey = stored.text('searchkey');
  if (searchkey) fn_search(searchkey);
  else box.current?.focus();
});

async function findHotWords(): Promise<void> {
  try {
    const words = await ask<{ hotSearch: string }[]>('esHotSearch/list', { type: 2 });
    hotWords.value = words.map(({ hotSearch }) => hotSearch);
  } finally {
    hotWords.value ??= [];
  }
}

function fn_search(keyword: string): void {
  val.value = keyword;
  if (!keyword) {
    stored.remove('searchkey');
    if (searched.value !== null) searched.value = '';
    return;
  }
  keywords.value = remember(keyword, keywords.value);
  stored.set('historyVal', writeHistory(keywords.value));
  stored.set('searchkey', keyword);
  searched.value = keyword;
  if (resultsBox) resultsBox.scrollTop = 0;
  results.reload();
}

function set_type(type: number): void {
  order.value = orderAfter(type, order.value);
  stored.set('typeid', String(order.value.typeid));
  stored.set('typeDesc', order.value.typeDesc);
  fn_search(val.value);
}

/** Back to the beginning, with the earlier keywords and the hot words. */
function clear(): void {
  val.value = '';
  searched.value = null;
  stored.remove('searchkey');
  box.current?.focus();
}

const shops: Record<string, string | undefined> = {
  rivashop: 'Zorbu',
  quenta: 'Quentara',
  dovrashop: 'Dovrel',
  moltashop: 'Moltara',
};

function SearchBar() {
  const submit = (event: Event) => {
    event.preventDefault();
    // Puts the phone's keyboard away.
    box.current?.blur();
    fn_search(val.value);
  };
  return (
    <header class="title-bar">
      <button type="button" class="back" aria-label="返回" onClick={back} />
      {/* Without an action some phones offer no search key. */}
      <form action="." onSubmit={submit}>
        <div class="search-box">
          {!val.value && <Magnifier />}
          <input
            ref={box}
            type="search"
            enterkeyhint="search"
            autocomplete="off"
            aria-label="搜索商品"
            placeholder={`${shops[bucket] ?? '商城'}为您服务`}
            value={val.value}
            onInput={({ currentTarget }) => {
              val.value = currentTarget.value;
            }}
          />
          {val.value && <button type="button" class="clear" aria-label="清除" onClick={clear} />}
        </div>
        <button type="submit">搜索</button>
      </form>
    </header>
  );
}

function Search() {
  if (searched.value === null)
    return (
      <>
        <Words title="历史搜索" words={keywords.value.slice(0, 6)} empty="暂无历史搜索" />
        <HotWords />
      </>
    );
  const hasNone = !results.rows.value.length && results.phase.value === 'complete';
  if (!searched.value || hasNone)
    return (
      <>
        <div class="no-results">
          <Magnifier />
          暂无搜索结果
        </div>
        <HotWords />
      </>
    );
  return (
    <div class="still-screen search-results">
      <OrderBar />
      <Results />
    </div>
  );
}

const HotWords = () =>
  hotWords.value && <Words title="热门搜索" words={hotWords.value} empty="暂无热门搜索" />;

function Words({ title, words, empty }: { title: string; words: string[]; empty: string }) {
  return (
    <section class="search-words">
      <h2>{title}</h2>
      {words.length ? (
        <ul>
          {words.map((word) => (
            <li key={word}>
              <button type="button" onClick={() => fn_search(word)}>
                {shorten(word)}
              </button>
            </li>
          ))}
        </ul>
      ) : (
        <p>{empty}</p>
      )}
    </section>
  );
}

const orders = ['默认', '销量', '价格', '评价'];

function OrderBar() {
  const { typeid, typeDesc } = order.value;
  return (
    <nav class="order-bar">
      {orders.map((name, place) => (
        <button
          key={name}
          type="button"
          aria-pressed={typeid === place + 1}
          onClick={() => set_type(place + 1)}
        >
          {name}
          {name === '价格' && <i class={`arrows ${typeDesc}`} />}
        </button>
      ))}
    </nav>
  );
}

const Results = () => (
  <PullDown
    refresh={results.reload}
    scroller={(element) => {
      resultsBox = element;
    }}
  >
    <PagedList
      of={results}
      class="goods-grid"
      empty="暂无搜索结果"
      end="已显示全部商品"
      waiting={<WaitingGoods />}
      row={(product) => <GoodsCard key={product.id} product={product} />}
    />
  </PullDown>
);
