import { $_GET } from './environment';
import { pageKey } from './page-address';
import { phoneUser } from './session';
import { readRecord, writeRecord } from './storage';

/** What a guest was about to do when he had to sign in first: the name of an action that the page knows. */
export interface Pending {
  name: string;
  argument?: string;
}

/** The product that this page shows. */
const place = `${pageKey}?id=${$_GET.id ?? ''}`;

/** Keeps what a guest was doing on this product page while he signs in. */
export function keepPending({ name, argument }: Pending): void {
  writeRecord('exec_fn', { name, argument, place });
}

/** Gives the member, once, what he was doing here as a guest. */
export function takePending(): Pending | null {
  if (!phoneUser.value) return null;
  const kept = readRecord<Pending & { place: string }>('exec_fn');
  localStorage.removeItem('exec_fn');
  return kept?.place === place ? { name: kept.name, argument: kept.argument } : null;
}

/** A member who has come to another page than the one that he left is doing something else now. */
export function dropStrayPending(): void {
  if (phoneUser.value && readRecord<{ place: string }>('exec_fn')?.place !== place) {
    localStorage.removeItem('exec_fn');
  }
}
