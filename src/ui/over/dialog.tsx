import './dialog.css';
import { pop_init } from 'shell';

/** Tells the member something that he has to know, and waits until he has read it. */
export async function inform(text: string): Promise<void> {
  await answerTo(text, false);
}

/** Asks the member before something is done. */
export function confirm(text: string): Promise<boolean> {
  return answerTo(text, true);
}

function answerTo(text: string, isQuestion: boolean): Promise<boolean> {
  return new Promise((resolve) => {
    const answer = (yes: boolean) => {
      dialog.hide();
      resolve(yes);
    };
    const dialog = pop_init('dialog', true, () => answer(false));
    dialog.show(
      <>
        <p>{text}</p>
        <div class="answers">
          {isQuestion && (
            <button type="button" onClick={() => answer(false)}>
              取消
            </button>
          )}
          <button type="button" class="button" onClick={() => answer(true)}>
            确定
          </button>
        </div>
      </>,
    );
  });
}
