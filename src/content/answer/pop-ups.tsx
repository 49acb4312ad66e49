/*
 * Builds the quiz's pop-ups and keeps them in step with the `inFront` signal of ./play. `popInit`
 * makes three pop-ups and starts an effect that hides the unwanted ones and fills and shows the
 * wanted one. The buttons inside don't close a pop-up directly: they call functions that change
 * `inFront`, and the effect does the rest.
 */
import { effect, signal } from '@preact/signals';
import { assetFolder, pop_init } from 'shell';
import {
  answerDetail,
  closeResult,
  hintsSeen,
  inFront,
  leaveProblem,
  nextHint,
  obtainRemind,
  problemList,
  resetAnswer,
  restrictionType,
  setRestrict,
  showTips,
} from './play';
import { readyPlace } from './rules';

/** Shows whatever lies in front, and nothing else. */
export function popInit(): void {
  const result = pop_init('result', false, closeResult, '答题结果');
  const tips = pop_init('tips', false, hideTips, '提示');
  // Without a limit the problem can't go on, so this one gets the function that leads back to the
  // grid, the same as its 返回 button.
  const restrict = pop_init('restrict', false, leaveProblem, '选择限制类型');
  // A right answer, a wrong one and a spent try share one pop-up, since `inFront` holds one value
  // at a time. The elements are made once, but their components read the signals when they render
  // and so stay current.
  const popUps = {
    success: [result, <Success />, 'trophy'],
    failure: [result, <Failure />, 'thinking-face'],
    over: [result, <Over />, 'hourglass-done'],
    tips: [tips, <Tips />, 'light-bulb'],
    restrict: [restrict, <Restrict />, 'hourglass-done'],
  } as const;
  effect(() => {
    const shown = inFront.value && popUps[inFront.value];
    // The next problem is another choice.
    if (inFront.value === 'restrict') chosen.value = undefined;
    // With nothing in front `shown` is null and all three are hidden. When the last attempt turns
    // 'failure' into 'over', both stand for `result`, which stays open and only gets new content.
    for (const popUp of [result, tips, restrict]) if (popUp !== shown?.[0]) popUp.hide();
    if (shown) shown[0].show(shown[1], <img src={`${assetFolder}icons/${shown[2]}.svg`} alt="" />);
  });
}

function hideTips(): void {
  inFront.value = null;
}

/**
 * `show_result` sets `inFront` before it marks the problem as solved. The label reads problemList
 * as a signal and so catches up: after the last problem readyPlace gives -1 and the button says
 * 完成闯关！
 */
const Success = () => (
  <>
    <p>恭喜你答对了！</p>
    <button type="button" class="button wide" onClick={closeResult}>
      {readyPlace(problemList.value) < 0 ? '完成闯关！' : '进入下一关'}
    </button>
  </>
);

const Failure = () => (
  <>
    <p>不好意思答错了！</p>
    <div class="answers">
      <button type="button" class="button soft grey" onClick={() => showTips()}>
        提示
      </button>
      <button type="button" class="button" onClick={closeResult}>
        返回答题
      </button>
    </div>
  </>
);

/**
 * `closeResult` leads on only after a right answer. Here 返回 leaves the player at the problem,
 * where submitting brings this pop-up back until he has a fresh try.
 */
const Over = () => (
  <>
    <p>{restrictionType.value === 1 ? '您已超时' : '您已无答题次数'}，答题失败！</p>
    <div class="answers">
      <button type="button" class="button soft grey" onClick={closeResult}>
        返回
      </button>
      <button type="button" class="button" onClick={() => resetAnswer()}>
        重新答题
      </button>
    </div>
  </>
);

function Tips() {
  // The number of hints seen is the index of the next one: after 2 of 3 it is answerReminds[2],
  // after 3 of 3 undefined, which disables the button.
  const next = nextHint();
  return (
    <>
      {hintsSeen.value.length ? (
        <ul>
          {hintsSeen.value.map(({ remind }, place) => (
            <li key={place}>{remind}</li>
          ))}
        </ul>
      ) : (
        <p>没有可查看的提示，请获取提示！</p>
      )}
      <p class="price">
        {next && <img src={`${assetFolder}icons/compass.svg`} alt="" />}
        {next ? `提示需要${next.consumeCompass}个指南针` : '没有可获取的提示了'}
      </p>
      <div class="answers">
        <button type="button" class="button soft grey" onClick={hideTips}>
          返回
        </button>
        <button
          type="button"
          class="button"
          disabled={!next}
          aria-busy={obtainRemind.isBusy.value}
          onClick={() => obtainRemind()}
        >
          获取提示
        </button>
      </div>
    </>
  );
}

/**
 * Kept outside `Restrict` so that the effect in `popInit` can empty it. While it is undefined,
 * `setRestrict` asks for a choice and sends nothing.
 */
const chosen = signal<1 | 2 | undefined>(undefined);

function Restrict() {
  // answerTime is in ms, so 90,000 reads 90秒. The zeros stand in while no detail is loaded.
  const { answerTime = 0, frequency = 0 } = answerDetail.value?.answer.value ?? {};
  const kinds = [
    [1, `时间 (${answerTime / 1000}秒)`],
    [2, `次数 (${frequency}次)`],
  ] as const;
  return (
    <>
      <h2>选择限制类型</h2>
      <div class="quiz-choices">
        {kinds.map(([kind, name]) => (
          <button
            key={kind}
            type="button"
            aria-pressed={chosen.value === kind}
            onClick={() => {
              chosen.value = kind;
            }}
          >
            {name}
          </button>
        ))}
      </div>
      <div class="answers">
        <button type="button" class="button soft grey" onClick={leaveProblem}>
          返回
        </button>
        <button
          type="button"
          class="button"
          aria-busy={setRestrict.isBusy.value}
          onClick={() => setRestrict(chosen.value)}
        >
          确认
        </button>
      </div>
    </>
  );
}
