import { reload } from '../navigation/entries';
import { depart } from '../navigation/shown';
import type { Credentials } from '../server/session-headers';
import { stored } from '../storage';

/**
 * The member whose page this is: it was drawn for him, or he has signed in on it. None for a guest. Somebody else may
 * sign in elsewhere meanwhile, in another window or another web view of the app, and all of them share one session.
 */
let owner: string | null = null;
let token: string | undefined;

/** The page is the present member's from now on. */
export function takePage(): void {
  token = stored.record('phoneCredentials')?.token;
  owner = token ? stored.text('recordsOf') : null;
}

/** Whether this session, which the page would ask and send with, is another member's. */
export function isOthers(session: Credentials | null): boolean {
  if (!session || session.token === token) return false;
  if (owner && owner !== stored.text('recordsOf')) return true;
  // The same member has signed in again, or a guest has.
  takePage();
  return false;
}

const keepers: (() => Promise<unknown>)[] = [];

/** Calls `keep` when the page has to go before its member has finished: he signs in again, or it loads anew. */
export function whenCutShort(keep: () => Promise<unknown>): void {
  keepers.push(keep);
}

/** How long the page waits for that, in ms: there may be pictures to keep. */
const patience = 3000;

/** Lets the page keep what its member has not finished, unless he has signed out or somebody else is here now. */
export async function keepUnfinished(): Promise<void> {
  if (!keepers.length || !owner || owner !== stored.text('recordsOf')) return;
  const kept = Promise.allSettled(keepers.map((keep) => keep()));
  await Promise.race([kept, new Promise((end) => setTimeout(end, patience))]);
}

/**
 * The same for a member whose session has ended. He may go on writing until the login page is there, so that what he has
 * not finished by then is kept as well.
 */
export function keepUntilLogin(): Promise<void> {
  const keepAgain = () => {
    // Who has signed in elsewhere since may have sent it.
    if (!stored.record('phoneCredentials')) keepUnfinished();
  };
  window.addEventListener('pagehide', keepAgain, { once: true });
  return keepUnfinished();
}

/** Draws the page again, for whoever is here now. */
export async function loadAnew(): Promise<void> {
  depart();
  await keepUnfinished();
  reload();
}
