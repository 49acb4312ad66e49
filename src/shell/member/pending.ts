import { pageKey } from '../addresses/page-address';
import { $_GET } from '../environment';
import { isOldSession } from '../server/refusal';
import { stored } from '../storage';
import { toLogin } from './login-gate';
import { phoneUser } from './session';

/** What a guest was about to do when he had to sign in first: the name of an action that the page knows. */
export interface Pending {
  name: string;
  argument?: string;
}

export type StoredPending = Pending & { place: string };

/** What this page shows. The way to the login page and back may change the rest of its address. */
const place = [pageKey, $_GET.p, $_GET.id, $_GET.mid].join();

/**
 * Does what needs a member. A guest, also one whose session turns out to have ended, signs in at once; the page takes
 * up `pending` when he is back.
 */
export async function asMember(pending: Pending, act: () => unknown): Promise<void> {
  try {
    if (phoneUser.value) return void (await act());
  } catch (reason) {
    if (!isOldSession(reason)) throw reason;
  }
  const { name, argument } = pending;
  stored.set('exec_fn', { name, argument, place });
  toLogin();
}

/** Gives the member, once, what he was doing here as a guest. */
export function takePending(): Pending | null {
  if (!phoneUser.value) return null;
  const kept = stored.record('exec_fn');
  stored.remove('exec_fn');
  return kept?.place === place ? { name: kept.name, argument: kept.argument } : null;
}

/**
 * A member who has come to another page than the one that he left is doing something else now, and so is a guest who
 * has come back to it without signing in.
 */
export function dropStrayPending(): void {
  const isHere = stored.record('exec_fn')?.place === place;
  if (isHere !== Boolean(phoneUser.value)) stored.remove('exec_fn');
}
