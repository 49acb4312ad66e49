/*
 * Shows the help questions by category, narrows them by a search text and opens an answer in a
 * sheet. The categories are asked for once the page is shown, and `Questions` draws whatever part
 * of them fits `baikeSearch`. Choosing a question fills `read` and opens the sheet, and both the
 * sheet and an empty search result lead on to the feedback page through `gofeedback`.
 */
import './red-header.css';
import { signal } from '@preact/signals';
import { askList, assetFolder, goTo, Nothing, pageTitle, ready, set_header, show, whole } from 'shell';
import { Magnifier } from '../ui/forms/magnifier';
import { Sheet } from '../ui/over/sheet';
import { remembered } from '../ui/remembered';
import { Markup } from '../ui/texts/markup';
import { Awaited, needed } from '../ui/waiting/needed';
import { findQuestions, type HelpCategory, type HelpQuestion } from './help';

/**
 * Handed to `whole` with each category. `Questions` maps over `problemList` without a check, so a
 * category has to have one by then.
 */
const blank: Partial<HelpCategory> = { type_title: '', problemList: [{ id: 0, title: '', content: '' }] };

const problems = needed(async () => {
  const categories = await askList<HelpCategory>('common/common_problem');
  return categories.map((category) => whole(blank, category));
});

/** What somebody searches for; null until he has typed something. */
const baikeSearch = remembered<string | null>('baikeSearch', null);

/** The question whose answer is shown. It stays while the sheet with it slides away. */
const read = signal<HelpQuestion | null>(null);
/**
 * Kept apart from `read`, so that closing the sheet doesn't take its title and text away at once.
 */
const isOpen = signal(false);

ready(() => {
  pageTitle.value = '新手百科';
  set_header('noviceBaike', '新手百科');
  show(<Help />);
  // Asked after `show`, so the page stands at once and `Questions` shows the waiting state until
  // the answer sets the signal.
  problems.ask();
});

/**
 * The question is set before the sheet opens, so the sheet doesn't open with the answer read
 * before.
 */
function show_answer(question: HelpQuestion): void {
  read.value = question;
  isOpen.value = true;
}

function gofeedback(): void {
  // Closes the sheet before leaving. From the empty search result it is already closed, and this
  // changes nothing.
  isOpen.value = false;
  goTo('feedback');
}

const Help = () => (
  <div class="help">
    <Banner />
    <Questions />
    <Sheet isOpen={isOpen} title={read.value?.title ?? ''} class="help-answer">
      {read.value && <Markup html={read.value.content} />}
      <button type="button" class="button soft wide" onClick={gofeedback}>
        没有解决？告诉我们
      </button>
    </Sheet>
  </div>
);

/**
 * The magnifier depends on the trimmed text, so it stays while only spaces are typed. The search
 * itself gets the text untrimmed.
 */
const Banner = () => (
  <header class="help-banner">
    <img src={`${assetFolder}icons/compass.svg`} alt="" />
    <label>
      {!baikeSearch.value?.trim() && <Magnifier />}
      <input
        type="search"
        enterkeyhint="search"
        aria-label="搜索问题"
        placeholder="请输入您要查询的问题"
        value={baikeSearch.value ?? ''}
        onInput={({ currentTarget }) => {
          baikeSearch.value = currentTarget.value;
        }}
      />
    </label>
  </header>
);

function Questions() {
  const all = problems.answer.value;
  if (!all) return <Awaited of={problems} name="新手百科" />;
  // Only null skips the search. A field that was typed in and cleared again holds '', which still
  // goes through `findQuestions`.
  const shown = baikeSearch.value === null ? all : findQuestions(all, baikeSearch.value);
  if (!shown.length) return <Nothing lead={['问问我们', gofeedback]}>没有找到相关问题</Nothing>;
  return (
    <>
      {shown.map(({ type_title, problemList }) => (
        <section key={type_title}>
          <h2>{type_title}</h2>
          <ul>
            {problemList.map((question) => (
              <li key={question.id}>
                <button type="button" class="go" onClick={() => show_answer(question)}>
                  <span class="one-line">{question.title}</span>
                </button>
              </li>
            ))}
          </ul>
        </section>
      ))}
    </>
  );
}
