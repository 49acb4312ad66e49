/*
 * Holds the two writing screens: one finds questions and lists a form for each, the other has a
 * single form for a new question. Both build on `newGroup` and `GroupForm`, and both hand their
 * texts to `keepUnsent` when they start. A search reads `keyword`, so that has to be set first.
 */
import { signal } from '@preact/signals';
import { goTo, setWeChatShare, toast } from 'shell';
import { Form } from '../../ui/forms/form';
import { TextField } from '../../ui/forms/text-field';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { Problem } from '../problems';
import { type Group, GroupForm, newGroup } from './group';
import { findProblems, keyword, typed } from './state';

/** The questions that were found, while they are corrected. */
const groups = signal<Group[]>([]);

/** The same as the mall would send them, so that corrections outlast signing in again. */
const corrected = {
  get value(): Problem[] {
    // One title is enough here, since a group made from a found question starts with one and its
    // form offers no button for more.
    return groups.value.map(({ id = 0, titles, answers }) => ({
      id,
      title: titles.value[0] ?? '',
      content: JSON.stringify(answers.value),
    }));
  },
  set value(problems) {
    groups.value = problems.map(newGroup);
  },
};

/**
 * A search without results leaves the earlier groups, and what was typed in them, on the screen.
 */
const fn_search = oneAtATime(async () => {
  const found = await findProblems();
  setWeChatShare();
  if (found.length) groups.value = found.map(newGroup);
  else toast('暂无搜索结果', 1000);
});

export function startEdit(): void {
  keepUnsent({ corrected });
  // Groups that are already there keep this search from running, because its results would replace
  // them and the corrections in them.
  if (keyword.value && !groups.value.length) fn_search();
}

function submit(): void {
  // An empty field changes nothing: the last keyword and its groups stay.
  if (!typed.value) return;
  keyword.value = typed.value;
  fn_search();
}

export const EditScreen = () => (
  <div class="answer-edit">
    <Form class="answer-search-row" submit={submit}>
      <TextField text={typed} label="新增问题" placeholder="请输入问题" />
      <button type="submit" class="button soft" disabled={fn_search.isBusy}>
        搜索题库
      </button>
    </Form>
    <header class="answer-base">
      <h2>海量题库</h2>
      <button type="button" class="go" onClick={() => goTo('esProblem?classify=2')}>
        新增问题
      </button>
    </header>
    {groups.value.map((group) => (
      <GroupForm key={group.id} group={group} label="问题" />
    ))}
  </div>
);

/**
 * Made once for the page, so that `NewScreen` and `keepUnsent` work on the same two signals
 * however often the screen is drawn.
 */
const fresh = newGroup();

export function startNew(): void {
  keepUnsent({ titles: fresh.titles, answers: fresh.answers });
}

export const NewScreen = () => (
  <div class="answer-edit">
    <GroupForm group={fresh} label="新增问题" />
  </div>
);
