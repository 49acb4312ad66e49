/*
 * Draws the open problem with its question, a text field or choices, the counter of its limit and
 * the buttons. Both kinds of input write the `given` signal of ./play, and `insertUserAnswer`
 * reads it there, so it takes no argument.
 */
import { assetFolder } from 'shell';
import { Awaited } from '../../ui/waiting/needed';
import {
  answerDetail,
  frequency,
  given,
  insertUserAnswer,
  is_overtime,
  restrictionType,
  showTips,
  timeLeft,
} from './play';
import { Ranking } from './ranking';
import type { ProblemDetail } from './rules';

/** The open problem, above the ranking of its game. */
export function ProblemView() {
  const detail = answerDetail.value;
  if (!detail) return null;
  const found = detail.answer.value;
  if (!found || detail.isMissing.value) return <Awaited of={detail} name="题目" outline="text" />;
  // Once the try is over, the submit button is only aria-disabled. It can still be pressed, and
  // `insertUserAnswer` then shows the 'over' pop-up instead of sending.
  return (
    <div class="still-screen quiz-problem">
      <section class="quiz-card">
        <h2>{found.problem}</h2>
        {found.type === 1 ? <TypedAnswer /> : <Choices of={found} />}
        <div class="quiz-acts">
          <button type="button" class="ghost" aria-busy={showTips.isBusy.value} onClick={() => showTips()}>
            <img src={`${assetFolder}icons/light-bulb.svg`} alt="" />
            提示
          </button>
          <Counter />
          <button
            type="button"
            class="button"
            aria-disabled={is_overtime.value}
            aria-busy={insertUserAnswer.isBusy.value}
            onClick={() => insertUserAnswer()}
          >
            提交
          </button>
        </div>
      </section>
      <Ranking />
    </div>
  );
}

/**
 * The field is bound to the signal itself, so play empties it by setting `given` to '', as it does
 * for a fresh try.
 */
const TypedAnswer = () => (
  <textarea
    aria-label="答案"
    placeholder="请输入答案"
    rows={2}
    value={given}
    onInput={({ currentTarget }) => {
      given.value = currentTarget.value;
    }}
  />
);

/**
 * What is kept and sent is the text of the choice, not its place.
 */
const Choices = ({ of: { answerAnswers } }: { of: ProblemDetail }) => (
  <div class="quiz-choices">
    {answerAnswers.map(({ answer }, place) => (
      <button
        key={place}
        type="button"
        aria-pressed={given.value === answer}
        onClick={() => {
          given.value = answer;
        }}
      >
        {answer}
      </button>
    ))}
  </div>
);

function Counter() {
  const limit = restrictionType.value;
  // Before a limit is chosen there is nothing to count, so the paragraph stays empty.
  if (limit === '1,2') return <p class="counter" />;
  return (
    <p class="counter">
      {limit === 1 ? '答题倒计时' : '答题剩余次数'}
      <b>{limit === 1 ? timeLeft.value : frequency.value}</b>
    </p>
  );
}
