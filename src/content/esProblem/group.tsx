/*
 * Keeps the texts of a question in signals, draws them as a form and sends them to the mall.
 * `newGroup` makes the signals, `add` and `change` replace their arrays while somebody types, and
 * `mysubmit` reads them when the form is submitted. A group without an `id` is a new question,
 * which may have several phrasings and is emptied once it is saved; a corrected one keeps its
 * texts.
 */
import { type Signal, signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { say, toast } from 'shell';
import { Form } from '../../ui/forms/form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { answersOf, type Problem, written } from '../problems';

/** A question while it is written, in one or more phrasings, with its answers. */
export interface Group {
  /** The one that is corrected; none for a new one. */
  id?: number;
  /**
   * The signals stay the same while their arrays are replaced, so others may hold on to them, as
   * `keepUnsent` does.
   */
  titles: Signal<string[]>;
  answers: Signal<string[]>;
}

/**
 * Without a problem there is still one empty title and one empty answer, so that the form has a
 * field for each.
 */
export const newGroup = (problem?: Problem): Group => ({
  id: problem?.id,
  titles: signal([problem?.title ?? '']),
  answers: signal(problem ? answersOf(problem.content) : ['']),
});

/** Each phrasing becomes a question of its own. What the mall has taken of new ones leaves the form. */
const mysubmit = oneAtATime(async ({ id, titles, answers }: Group) => {
  // Equal phrasings are sent once: "a", "b", "a" make two requests.
  const phrasings = [...new Set(written(titles.value))];
  const texts = written(answers.value);
  if (!phrasings.length) return toast('问题不能为空', 1000);
  if (!texts.length) return toast('答案不能为空', 1000);
  const saveOrUpdate = (title: string) => {
    // The answers travel as one JSON text, and each phrasing carries the whole set.
    const form = { title, content: JSON.stringify(texts), id };
    return sendOnce('esProblem/saveOrUpdate', form, { wish: true, canRepeat: true });
  };
  // Waits for all requests even if one fails, and keeps their order, so that an outcome can be
  // matched to its phrasing by its place.
  const outcomes = await Promise.allSettled(phrasings.map(saveOrUpdate));
  const open = phrasings.filter((_, place) => outcomes[place]?.status === 'rejected');
  // If "b" of "a", "b" and "c" is refused, "b" alone stays in the form. The answers stay too,
  // since "b" needs them when it is sent again.
  if (!id) titles.value = open.length ? open : [''];
  if (!id && !open.length) answers.value = [''];
  // With one of three refused, 1 < 3, so the success is told first and the failure is thrown
  // afterwards. If all were refused, no success is told.
  if (open.length < phrasings.length) await say(id ? '修改成功' : '新增成功');
  // The first failure ends the loop, so one reason is passed on even if several requests failed.
  for (const outcome of outcomes) if (outcome.status === 'rejected') throw outcome.reason;
});

const add = (texts: Signal<string[]>) => {
  // A new array is needed: a signal does not notice a push into the old one, and the new field
  // would not be drawn.
  texts.value = [...texts.value, ''];
};

const change = (texts: Signal<string[]>, place: number, text: string) => {
  texts.value = texts.value.map((old, position) => (position === place ? text : old));
};

/**
 * `mysubmit` is shared by all groups, so while one is being sent the fields of every form on the
 * screen are disabled. The fields are keyed by their place, because their texts change with each
 * letter and may be equal.
 */
export function GroupForm({ group, label }: { group: Group; label: string }) {
  const { id, titles, answers } = group;
  const isNew = !id;
  return (
    <Form class="answer-group" submit={() => mysubmit(group)}>
      <fieldset disabled={mysubmit.isBusy}>
        <header>
          <h2>{label}</h2>
          {isNew && <More act={() => add(titles)}>添加问答问法</More>}
        </header>
        {titles.value.map((title, place) => (
          <input
            key={place}
            aria-label={`${label} ${place + 1}`}
            placeholder="请输入问题"
            value={title}
            onInput={({ currentTarget }) => change(titles, place, currentTarget.value)}
          />
        ))}
        {answers.value.map((answer, place) => (
          <label key={place}>
            答案{place + 1}
            <textarea
              rows={3}
              placeholder={isNew ? '请输入答案' : ''}
              value={answer}
              onInput={({ currentTarget }) => change(answers, place, currentTarget.value)}
            />
          </label>
        ))}
        <More act={() => add(answers)}>新增答案</More>
        <button type="submit" class="button wide">
          提交
        </button>
      </fieldset>
    </Form>
  );
}

const More = ({ act, children }: { act: () => void; children: ComponentChildren }) => (
  <button type="button" class="more" onClick={act}>
    ＋ {children}
  </button>
);
