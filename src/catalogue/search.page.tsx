/*
 * Runs the search page from one signal, searched, with three states: null shows earlier keywords
 * and hot words, empty text shows that nothing was found, and a keyword shows the result list.
 * Submits, tapped words and changes of order all go through fn_search, which stores the keyword
 * and restarts the list. The text in the box lives apart in val, so typing alone starts no search.
 */
import { signal } from '@preact/signals';
import { createRef } from 'preact';
import {
  askList,
  BackButton,
  drawLayer,
  filter_data,
  ready,
  shopName,
  show,
  stored,
  unlessSilent,
} from 'shell';
import { Magnifier } from '../ui/forms/magnifier';
import { GoodsCard } from '../ui/goods/goods-card';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { remembered } from '../ui/remembered';
import { Missing, needed } from '../ui/waiting/needed';
import { OrderBar } from './order-bar';
import type { Product } from './records';
import { orderAfter, readHistory, readOrder, remember, shorten, writeHistory } from './search';

const keywords = signal(readHistory(stored.text('historyVal')));
/** What was searched last, to which the results belong; null before the first search. */
const searched = remembered('searched', stored.text('searchkey'));
const order = remembered('order', readOrder(stored.text('typeid'), stored.text('typeDesc')));
/** What stands in the search box. */
const val = signal(searched.value ?? '');
const hotWords = needed(async () => {
  const words = await askList<{ hotSearch: string }>('esHotSearch/list', { type: 2 });
  // Entries that are null or carry no word are dropped, so each one left can serve as both text
  // and key.
  return words.map((word) => word?.hotSearch).filter(Boolean);
});

/**
 * Keyword and order are read inside the callback, so a request gets those of the moment it is
 * called, not those of page load.
 */
const results = pagedRows(
  byOffset<Product>('productshow/find_search', () => {
    const { typeid, typeDesc } = order.value;
    return { key_word: searched.value, sort: typeid, desc: typeDesc };
  }),
  { keep: filter_data },
);

const box = createRef<HTMLInputElement>();

ready(() => {
  drawLayer('header', <SearchBar />, 'before');
  show(<Search />);
  hotWords.ask().catch(unlessSilent);
  // The box takes the focus only where there is no keyword to show results for; it is drawn by the
  // header layer above, which therefore comes first.
  if (!searched.value) box.current?.focus();
});

function fn_search(text: string): void {
  const keyword = text.trim();
  val.value = keyword;
  if (!keyword) {
    stored.remove('searchkey');
    // On the start screen null is kept, so submitting an empty box leaves that screen in place.
    // After a search it becomes empty text, which shows the screen without results.
    if (searched.value !== null) searched.value = '';
    return;
  }
  keywords.value = remember(keyword, keywords.value);
  stored.set('historyVal', writeHistory(keywords.value));
  stored.set('searchkey', keyword);
  // Has to be set before the restart, since the request takes its keyword from here.
  searched.value = keyword;
  results.restart();
}

/**
 * Searches again with the text that stands in the box now, even if it was typed after the last
 * search. With an empty box this ends at the screen without results.
 */
function set_type(type: number): void {
  order.value = orderAfter(type, order.value);
  stored.set('typeid', String(order.value.typeid));
  stored.set('typeDesc', order.value.typeDesc);
  fn_search(val.value);
}

/** Back to the beginning, with the earlier keywords and the hot words. */
function clear(): void {
  val.value = '';
  // Only null brings back the start screen; empty text would show that nothing was found.
  searched.value = null;
  stored.remove('searchkey');
  box.current?.focus();
}

function SearchBar() {
  const submit = (event: Event) => {
    event.preventDefault();
    // Puts the phone's keyboard away.
    box.current?.blur();
    fn_search(val.value);
  };
  return (
    <header class="title-bar">
      <BackButton always />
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
            placeholder={`${shopName}为您服务`}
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
  // The rows can be empty while an answer is still on its way, so the phase must be complete as
  // well before the page says that nothing was found.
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
      <OrderBar order={order.value} choose={set_type} />
      <Results />
    </div>
  );
}

function HotWords() {
  if (hotWords.isMissing.value) return <Missing of={hotWords} />;
  const words = hotWords.answer.value;
  // Without an answer nothing is drawn. An empty list is truthy, so it still draws the heading
  // with its text for no words.
  return words && <Words title="热门搜索" words={words} empty="暂无热门搜索" />;
}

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

const Results = () => (
  <ListBox
    of={results}
    class="goods-grid"
    empty="暂无搜索结果"
    end="已显示全部商品"
    row={(product, place) => <GoodsCard key={product.id} product={product} place={place} />}
  />
);
