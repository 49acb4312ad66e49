import type { UserRecord } from './records';
import { unlessSilent } from './refusal';
import { ask } from './requests';
import { mallDetail, phoneUser, set_phoneUser } from './session';
import { bucket } from './settings';
import { readRecord, writeRecord } from './storage';

/** What the mall answers to a sign-in, of whichever kind. */
export type SignedIn = UserRecord & { token: string };

/** Stores the session that a sign-in has brought. */
export function keepSession(record: SignedIn): void {
  if (phoneUser.value?.user_id !== record.id) {
    // They tell of whoever was signed in before.
    for (const key of ['goodAddressId', 'secondPswExist', 'equipment']) localStorage.removeItem(key);
  }
  writeRecord('phoneCredentials', { token: record.token, account: record.user_account });
  set_phoneUser(record);
}

/** Forgets a session that the mall has ended. */
export function dropSession(): void {
  localStorage.removeItem('phoneUser');
  localStorage.removeItem('phoneCredentials');
  phoneUser.value = null;
}

/** After a logout nothing is left but the time at which the home page last offered the app. */
export function leaveSession(): void {
  const loadDate = localStorage.getItem('loadDate');
  emptyStorage();
  if (loadDate) localStorage.setItem('loadDate', loadDate);
}

/** Empties local and session storage, and what the page has read from there. */
export function emptyStorage(): void {
  sessionStorage.clear();
  emptyLocalStorage();
}

function emptyLocalStorage(): void {
  localStorage.clear();
  localStorage.setItem('bucket', bucket);
  phoneUser.value = null;
  mallDetail.value = null;
}

/** Takes over a session from another site of the operator, in place of the one that was here. */
export function changeMember(record: SignedIn): void {
  emptyLocalStorage();
  keepSession(record);
}

/** Empties storage that another tenant's pages have filled, or a client of the mall from before this one. */
export function claimStorage(): void {
  const owner = localStorage.getItem('bucket');
  const isOutdated = Boolean(readRecord<{ v?: unknown }>('phoneUser')?.v);
  if ((owner && owner !== bucket) || isOutdated) emptyStorage();
  else localStorage.setItem('bucket', bucket);
}

/** Notes the member's default address, which checkout begins with. */
export async function find_user_address(): Promise<void> {
  const addresses = await ask<{ id: number; isdefault: number }[]>('phone/user/find_user_address');
  const first = addresses.filter(({ isdefault }) => Number(isdefault) === 1).pop();
  if (first) localStorage.setItem('goodAddressId', String(first.id));
}

/** Notes whether the member has a payment password; the mall answers 0 when he has. */
export async function check_paypassword(user_id: number): Promise<void> {
  const answer = await ask<number>('phone/password/check_paypassword', { id: user_id });
  localStorage.setItem('secondPswExist', String(Number(answer) === 0));
}

/** What every sign-in asks next. It ends when both answers are there, or will not come, and never fails. */
export async function followUp(user_id: number): Promise<void> {
  const questions = [find_user_address(), check_paypassword(user_id)];
  for (const question of questions) question.catch(unlessSilent);
  await Promise.allSettled(questions);
}
