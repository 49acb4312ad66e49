import { signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import type { Failure } from './device';
import { AppIcon, type AppName, Icon } from './icons';
import './dialogs.css';

interface Dialog {
  id: number;
  /** The page that opened it. The dialog goes when the page does. */
  owner: object;
  view: ComponentChildren;
  /** What a press on the back button does; without it the dialog stays. */
  leave?: () => void;
}

let asked = 0;
const dialogs = signal<Dialog[]>([]);
const waiting = signal<{ owner: object; text: string }[]>([]);

/** What a dialog is drawn with: an answer for each way out of it. */
export interface Ways<T> {
  answer(value: T): void;
  fail(failure: Failure): void;
}

/** Shows a dialog above everything else until one of its ways out is taken. */
export function ask<T>(
  owner: object,
  draw: (ways: Ways<T>) => ComponentChildren,
  leave?: (ways: Ways<T>) => void,
): Promise<T> {
  return new Promise((resolve, reject) => {
    const close = () => {
      dialogs.value = dialogs.value.filter((other) => other !== dialog);
    };
    const ways: Ways<T> = {
      answer(value) {
        close();
        resolve(value);
      },
      fail(failure) {
        close();
        reject(failure);
      },
    };
    asked += 1;
    const dialog: Dialog = { id: asked, owner, view: draw(ways), leave: leave && (() => leave(ways)) };
    dialogs.value = [...dialogs.value, dialog];
  });
}

export function startWaiting(owner: object, text: string): void {
  waiting.value = [...waiting.value.filter((other) => other.owner !== owner), { owner, text }];
}

export function endWaiting(owner: object): void {
  waiting.value = waiting.value.filter((other) => other.owner !== owner);
}

export function closeDialogsOf(owner: object): void {
  endWaiting(owner);
  dialogs.value = dialogs.value.filter((dialog) => dialog.owner !== owner);
}

/** Gives a press on the back button to the dialog in front, if there is one. */
export function leaveDialog(): boolean {
  const dialog = dialogs.value.at(-1);
  dialog?.leave?.();
  return Boolean(dialog) || waiting.value.length > 0;
}

export function alert(owner: object, text: string): Promise<void> {
  return ask<void>(
    owner,
    ({ answer }) => <Message text={text} buttons={['确定']} choose={() => answer()} />,
    ({ answer }) => answer(),
  );
}

export function confirm(owner: object, text: string, title: string, buttons: string[]): Promise<number> {
  return ask<number>(owner, ({ answer }) => (
    <Message text={text} title={title} buttons={buttons} choose={answer} />
  ));
}

function Message(props: {
  text: string;
  title?: string;
  buttons: string[];
  choose: (place: number) => void;
}) {
  return (
    <div class="message" role="alertdialog" aria-label={props.title || props.text}>
      {props.title && <h2>{props.title}</h2>}
      <p>{props.text}</p>
      <div class={props.buttons.length > 2 ? 'message-buttons stacked' : 'message-buttons'}>
        {props.buttons.map((button, place) => (
          <button type="button" key={button} onClick={() => props.choose(place)}>
            {button}
          </button>
        ))}
      </div>
    </div>
  );
}

export function actionSheet(
  owner: object,
  title: string,
  cancel: string,
  choices: string[],
): Promise<number> {
  return ask<number>(
    owner,
    ({ answer }) => (
      <div class="choices" role="dialog" aria-label={title || cancel}>
        <div>
          {title && <h2>{title}</h2>}
          {choices.map((choice, place) => (
            <button type="button" key={choice} onClick={() => answer(place + 1)}>
              {choice}
            </button>
          ))}
        </div>
        <button type="button" onClick={() => answer(0)}>
          {cancel}
        </button>
      </div>
    ),
    ({ answer }) => answer(0),
  );
}

/** A sheet of another app that has come up over the page, with that app's name and a way out. */
export function Sheet(props: { app: AppName; name: string; leave: () => void; children: ComponentChildren }) {
  return (
    <div class="sheet" role="dialog" aria-label={props.name}>
      <button type="button" class="sheet-close" aria-label="取消" onClick={props.leave}>
        <Icon name="close" />
      </button>
      <h2>
        <AppIcon name={props.app} />
        {props.name}
      </h2>
      {props.children}
    </div>
  );
}

export function Dialogs() {
  const wait = waiting.value.at(-1);
  return (
    <>
      {dialogs.value.map(({ id, view }) => (
        <div class="cover" key={id}>
          {view}
        </div>
      ))}
      {wait && (
        <div class="cover see-through">
          <div class="waiting" role="status">
            <i />
            {wait.text}
          </div>
        </div>
      )}
    </>
  );
}
