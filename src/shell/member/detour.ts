import { readPage } from '../addresses/addresses';
import { openPage, ownRow, pageNamedBy } from '../addresses/page-address';
import { rowOf } from '../addresses/page-table';
import { $_GET } from '../environment';
import { goBack, keepHere } from '../navigation/entries';
import { turnBack } from '../navigation/shown';
import { passing } from '../storage';
import { phoneUser } from './session';

/**
 * To become a member is a detour: when it is over, the visitor is back on the page that he left, with nothing of it
 * behind him in the history. So each of its forms knows how many steps back that page lies; 0 when it is not there.
 */
export const isForm = Boolean(ownRow.signsIn);

/** Noted with the form's entry in the history, and only for a guest. */
const noted = (): number | undefined => history.state?.detour;

/** Called by every page as it begins: what a form has been told goes with its own entry from then on. */
export function followDetour(): void {
  const steps = Number(passing.take('detour'));
  if (isForm && !phoneUser.value && noted() === undefined) keepHere({ detour: steps });
}

/** How many steps back the page that the guest has left will lie from the one that this page leads to. */
export function stepsFromNext(how?: 'replace'): number {
  const steps = noted() ?? 0;
  if (how) return steps;
  return isForm && !steps ? 0 : steps + 1;
}

/** Opens one of the forms. */
export function openForm(address: string, how?: 'replace'): void {
  passing.set('detour', String(stepsFromNext(how)));
  openPage(address, how);
}

/** Whether the visitor has become a member since he came to this form. */
export const isDetourOver = () => Boolean(isForm && phoneUser.value && noted() !== undefined);

/** Leads the new member back to where he was a guest. Where that is not in the history, `open` opens what he wants. */
export function endDetour(open: () => void, steps = noted()): void {
  if (!steps || history.length <= steps) return open();
  turnBack(() => goBack(steps));
}

/** The page that a guest on one of the forms came for; empty when he named none, or only a form. */
export function wantedPage(): string {
  const address = pageNamedBy($_GET.redirect);
  const page = readPage(address);
  return page && rowOf(page).signsIn ? '' : address;
}
