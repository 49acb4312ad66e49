/*
 * Shows a search field with either the answers found or the words that others search for, as
 * `isSearch` decides. Every new search goes through `fn_search`, which stores the keyword and the
 * mode, and `results` then fetches by them. `typed` follows the field, while `keyword` is what was
 * last searched, so the two may differ until the form is submitted.
 */
import '../../ui/lists/tab-strip.css';
import { askList, pop_init, setWeChatShare, toast } from 'shell';
import { Form } from '../../ui/forms/form';
import { PagedList, pagedRows } from '../../ui/lists/paged-list';
import { remembered } from '../../ui/remembered';
import { copyText } from '../../ui/texts/copy-text';
import { Missing, needed } from '../../ui/waiting/needed';
import { answersOf, type Problem } from '../problems';
import { findProblems, keyword, type, typed } from './state';

/** Whether results are shown, or what others search for. */
const isSearch = remembered('isSearch', Boolean(keyword.value));

/** All of them come at once. */
const results = pagedRows<Problem>(async (from) => (from ? [] : findProblems()), { count: 1000 });

const esHotSearch = needed(() => askList<{ hotSearch: string }>('esHotSearch/list'));

/**
 * The hot words are asked for only if they are on show; `submit` asks for them when it leads back
 * to them.
 */
export function startSearch(): void {
  if (!isSearch.value) esHotSearch.ask();
}

/**
 * The keyword and the mode have to be set before `restart`, because `findProblems` takes no
 * arguments and reads both from the signals. The share texts are built from them as well, so they
 * are renewed last. Without a `mode`, the one chosen last stays.
 */
function fn_search(text: string, mode = type.value): void {
  keyword.value = text;
  type.value = mode;
  isSearch.value = true;
  results.restart();
  setWeChatShare();
}

/** An empty field leads back to what others search for. */
function submit(): void {
  if (typed.value) return fn_search(typed.value);
  // The hot words are on show already, so an empty field has nothing to change.
  if (!isSearch.value) return;
  isSearch.value = false;
  esHotSearch.ask();
  setWeChatShare();
}

/**
 * A hot word is searched exactly (1), even if the looser mode was chosen before. The field is
 * filled too, so that it shows what was searched.
 */
function selectHotSearch(word: string): void {
  typed.value = word;
  fn_search(word, 1);
}

async function copy(text: string): Promise<void> {
  toast((await copyText(text)) ? '复制成功' : '复制失败', 1000);
}

/**
 * One pop-up serves all answers; each `showText` gives it new content.
 */
const popUp = pop_init('showText', true, undefined, '答案');

const showText = (text: string) =>
  popUp.show(
    <div class="whole-answer">
      <p>{text}</p>
      <button type="button" class="button wide" onClick={() => copy(text)}>
        复制
      </button>
    </div>,
  );

export const SearchScreen = () => (
  <div class="answer-search">
    <Form class="answer-search-row" submit={submit}>
      <input
        aria-label="搜索"
        placeholder="请输入您想了解的内容"
        enterkeyhint="search"
        value={typed}
        onInput={({ currentTarget }) => {
          // Typing alone searches nothing; that waits for the form to be submitted.
          typed.value = currentTarget.value;
        }}
      />
      {typed.value && (
        <button
          type="button"
          class="clear"
          aria-label="清除"
          onClick={() => {
            // The results stay on the screen, since `isSearch` is not touched. Submitting the
            // empty field then leads to the hot words.
            typed.value = '';
            keyword.value = '';
          }}
        />
      )}
      <button type="submit" class="button soft">
        搜索
      </button>
    </Form>
    {isSearch.value ? <Results /> : <HotSearches />}
  </div>
);

/**
 * `as const` keeps the numbers as the types 1 and 2, which `fn_search` demands; otherwise they
 * would widen to `number`.
 */
const modes = [
  [1, '精确查找'],
  [2, '模糊查找'],
] as const;

/**
 * A tab repeats the last search in its own mode, not what is in the field: after a search for "a",
 * with "b" typed but not submitted, it searches "a" again.
 */
const Results = () => (
  <>
    <nav class="tab-strip">
      {modes.map(([mode, name]) => (
        <button
          key={mode}
          type="button"
          class="tab"
          aria-current={mode === type.value ? 'true' : undefined}
          onClick={() => fn_search(keyword.value, mode)}
        >
          {name}
        </button>
      ))}
    </nav>
    <PagedList
      of={results}
      class="answer-list"
      empty="没有搜索到相关内容"
      end="没有其他更多相关内容"
      row={({ id, title, content }) => (
        <li key={id}>
          <h2>{title}</h2>
          {answersOf(content).map((answer, place) => (
            <div key={place}>
              <button type="button" class="two-lines" onClick={() => showText(answer)}>
                {answer}
              </button>
              <button type="button" class="button soft" onClick={() => copy(answer)}>
                复制
              </button>
            </div>
          ))}
        </li>
      )}
    />
  </>
);

function HotSearches() {
  const words = esHotSearch.answer.value;
  // Nothing is drawn while the answer is awaited. An empty list is an answer too, and shows the
  // heading alone.
  if (!words) return esHotSearch.isMissing.value ? <Missing of={esHotSearch} /> : null;
  return (
    <section class="hot-answers">
      <h2>热门搜索</h2>
      <ul>
        {words.map(({ hotSearch }) => (
          <li key={hotSearch}>
            <button type="button" onClick={() => selectHotSearch(hotSearch)}>
              {hotSearch}
            </button>
          </li>
        ))}
      </ul>
    </section>
  );
}
