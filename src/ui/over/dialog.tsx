import './dialog.css';
import type { ComponentChildren } from 'preact';
import { pop_init } from 'shell';

/** A button that leads on from what the member reads. */
export interface Lead {
  name: string;
  follow: () => void;
}

/**
 * Tells the member something that he has to know, and waits until he has read it or followed where it leads. `other` is
 * a way on that few will want.
 */
export async function inform(text: string, lead?: Lead, other?: Lead): Promise<void> {
  const answers = lead ? { yes: lead.name, no: '知道了' } : { yes: '确定' };
  if (await answerTo(text, { ...answers, other })) lead?.follow();
}

/** Asks the member before something is done. */
export async function confirm(question: ComponentChildren): Promise<boolean> {
  return Boolean(await answerTo(question, { yes: '确定', no: '取消' }));
}

interface Answers {
  yes: string;
  no?: string;
  /** A third way on. It stands below the question, and answers "no". */
  other?: Lead;
}

let last: Promise<unknown> = Promise.resolve();

/**
 * Asks the member by names of the page's own. Who closes the question has said neither yes nor no. What comes up by
 * itself waits for the question in front: in its place, nobody would ever answer that, and what waits for it would hang.
 */
export function answerTo(question: ComponentChildren, answers: Answers): Promise<boolean | undefined> {
  const answer = last.then(() => ask(question, answers));
  last = answer;
  return answer;
}

function ask(question: ComponentChildren, { yes, no, other }: Answers): Promise<boolean | undefined> {
  return new Promise((resolve) => {
    const answer = (isYes?: boolean) => {
      dialog.hide();
      resolve(isYes);
    };
    const follow = () => {
      answer(false);
      other?.follow();
    };
    const dialog = pop_init('dialog', true, () => answer());
    dialog.show(
      <>
        {typeof question === 'string' ? <p>{question}</p> : question}
        {other && (
          <button type="button" class="other go" onClick={follow}>
            {other.name}
          </button>
        )}
        <div class="answers">
          {no && (
            <button type="button" class="button soft grey" onClick={() => answer(false)}>
              {no}
            </button>
          )}
          <button type="button" class="button" onClick={() => answer(true)}>
            {yes}
          </button>
        </div>
      </>,
    );
  });
}
