import { isOldSession, Refusal } from '../server/refusal';
import { say } from './toast';

let logIn = () => {};

/**
 * Tells the member why something did not happen. Who waited for something that needs a member, and is none any more,
 * signs in at once. Resolves when the member has read it.
 */
export async function tell(refusal: Refusal, duration = 1000): Promise<void> {
  const { message } = refusal;
  if (refusal.explain) return refusal.explain();
  if (!message) return;
  if (isOldSession(refusal)) return logIn();
  await say(message, duration);
}

/**
 * A refusal ends the operation that met it. When the operation does not deal with it itself, the member is told,
 * so that no page needs an error path for the usual case.
 */
export function tellUnhandledRefusals(toLogin: () => void): void {
  logIn = toLogin;
  window.addEventListener('unhandledrejection', (event) => {
    if (!(event.reason instanceof Refusal)) return;
    event.preventDefault();
    tell(event.reason);
  });
}
