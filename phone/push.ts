import { system } from './device';
import { notify } from './notifications';
import { front, views } from './views';

/** A push message of the mall. Its `type` says what it is about, and so which page it opens. */
export interface PushMessage {
  title: string;
  content: string;
  type: string | number;
}

/** A message that was tapped before any page could take it. */
let tapped: unknown;

const listening = () => [front.value, ...views.value].find((view) => view?.page?.onPush)?.page;

/** A message comes from the mall's server: to the page in front when the app is open, else as a notification. */
export function receivePush(message: PushMessage, isOpen: boolean): void {
  const payload = system.value === 'ios' ? message : JSON.stringify(message);
  notify({ from: 'mall', title: message.title, text: message.content, payload });
  const page = isOpen ? listening() : undefined;
  if (page?.onPush) page.call(page.onPush, payload, 'receive');
}

export function tapPush(payload: unknown): void {
  tapped = payload;
  takePush();
}

export function takePush(): void {
  const page = listening();
  if (tapped === undefined || !page?.onPush) return;
  page.call(page.onPush, tapped, 'click');
  tapped = undefined;
}
