import { toast } from './toast';

/** Why a request brought no result. */
export class Refusal extends Error {
  constructor(
    /** The mall's status code; empty when no answer came. */
    readonly status: string,
    errMsg: string,
  ) {
    super(errMsg);
  }
}

const tooFast = '您操作过快，请稍后在试!';

/** Tells the member why something did not happen, unless he was only too quick. Resolves once he has read it. */
export async function tell({ message }: Refusal, duration = 1000): Promise<void> {
  if (message && message !== tooFast) await new Promise<void>((read) => toast(message, duration, '', read));
}

/**
 * A refusal ends the operation that met it. When the operation does not deal with it itself, the member is told,
 * so that no page needs an error path for the usual case.
 */
export function tellUnhandledRefusals(): void {
  window.addEventListener('unhandledrejection', (event) => {
    if (!(event.reason instanceof Refusal)) return;
    event.preventDefault();
    tell(event.reason);
  });
}

/** For requests that nobody waits for (`ask(…).catch(unlessSilent)`): no answer is no news, a refusal still is. */
export function unlessSilent(reason: unknown): void {
  if (!(reason instanceof Refusal) || reason.status) throw reason;
}

/** For requests whose failure changes nothing for the member. */
export function ignoreRefusal(reason: unknown): void {
  if (!(reason instanceof Refusal)) throw reason;
}
