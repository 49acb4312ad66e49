import { lasting, lastingInTab } from '../../stored';
import { replaceable } from '../replaceable';
import type { UserRecord } from '../server/records';
import { noAnswer, noStorage, unlessSilent } from '../server/refusal';
import { ask, askList } from '../server/requests';
import { bucket } from '../settings';
import { passing, stored } from '../storage';
import { mallDetail, phoneUser, set_phoneUser } from './session';
import { takePage } from './whose-page';

/** What the mall answers to a sign-in, of whichever kind. */
export type SignedIn = UserRecord & { token: string };

/** An answer without a session is none. */
function assertSession(record: Partial<SignedIn> | null): void {
  if (!record?.id || !record.token) throw noAnswer();
}

/** Stores the session that a sign-in has brought. What is stored of another member goes. */
export function keepSession(record: SignedIn): void {
  assertSession(record);
  claimRecords(record.id);
  if (!stored.set('phoneCredentials', { token: record.token, account: record.user_account })) {
    // The next page would not know of it, and ask him to sign in again.
    dropSession();
    throw noStorage();
  }
  set_phoneUser(record);
  takePage();
}

function claimRecords(member: number): void {
  if (stored.text('recordsOf') !== String(member)) dropFiles();
  stored.claim(String(member), lasting);
  passing.claim(String(member), lastingInTab);
}

/** The database in which pages keep a member's files. They go with his other records. */
export const fileBase = 'unsent';

function dropFiles(): void {
  try {
    indexedDB.deleteDatabase(fileBase);
  } catch {
    // Where the phone allows no database there is none.
  }
}

/** Forgets a session that the mall has ended. */
export function dropSession(): void {
  stored.remove('phoneUser', 'phoneCredentials');
  phoneUser.value = null;
}

/**
 * After a logout nothing is left but the time at which the home page last offered the app, and what a member has begun
 * and not seen the end of: see `keepingBegun`.
 */
export function leaveSession(): void {
  const loadDate = stored.text('loadDate');
  keepingBegun(emptyStorage);
  if (loadDate) stored.set('loadDate', loadDate);
}

/** Makes room for a new member: nothing is left but what was begun, and what he was doing as a guest. */
export function beginAfresh(): void {
  const pending = stored.record('exec_fn');
  keepingBegun(emptyStorage);
  if (pending) stored.set('exec_fn', pending);
}

/**
 * Who signs in again would else get twice what he has ordered or sent before, and could not end a broadcast of his that
 * goes on. These records name nobody, and nothing that he has.
 */
function keepingBegun(empty: () => void): void {
  const openWishes = stored.record('openWishes');
  const openOrders = stored.list('openOrders');
  const onAir = stored.list('onAir');
  empty();
  if (onAir) stored.set('onAir', onAir);
  if (openWishes) stored.set('openWishes', openWishes);
  if (openOrders) stored.set('openOrders', openOrders);
}

/** Empties local and session storage, and what the page has read from there. The app still takes no older code. */
function emptyStorage(): void {
  passing.clear();
  emptyLocalStorage();
}

function emptyLocalStorage(): void {
  const newestRun = stored.text('newestRun');
  dropFiles();
  stored.clear();
  stored.set('bucket', bucket);
  if (newestRun) stored.set('newestRun', newestRun);
  phoneUser.value = null;
  mallDetail.value = null;
}

/** Takes over a session from another site of the operator, in place of the one that was here. */
export function changeMember(record: SignedIn): void {
  assertSession(record);
  keepingBegun(emptyLocalStorage);
  keepSession(record);
}

/** Empties storage that another tenant's pages have filled, or a client of the mall from before this one. */
export function claimStorage(): void {
  const owner = stored.text('bucket');
  const isOutdated = Boolean((stored.record('phoneUser') as { v?: unknown } | null)?.v);
  if ((owner && owner !== bucket) || isOutdated) emptyStorage();
  else if (!owner) stored.set('bucket', bucket);
  if (phoneUser.value) claimRecords(phoneUser.value.user_id);
  // Somebody has signed out, or in, in another window.
  else passing.claim(stored.text('recordsOf') ?? '', lastingInTab);
  takePage();
}

/** Notes the member's default address, which checkout begins with. */
export const find_user_address = () => replaceable.find_user_address();

async function noteAddress(): Promise<void> {
  const addresses = await askList<{ id: number; isdefault: number }>('phone/user/find_user_address');
  const first = addresses.filter(({ isdefault }) => Number(isdefault) === 1).pop();
  if (first) stored.set('goodAddressId', String(first.id));
}

/** Notes whether the member has a payment password; the mall answers 0 when he has. */
export const check_paypassword = (user_id: number) => replaceable.check_paypassword(user_id);

async function notePassword(user_id: number): Promise<void> {
  const answer = await ask<number | null>('phone/password/check_paypassword', { id: user_id });
  stored.set('secondPswExist', String(String(answer) === '0'));
}

replaceable.find_user_address = noteAddress;
replaceable.check_paypassword = notePassword;

/** Whether the shop goes on by itself once somebody has signed in. */
export const isFollowedUp = () =>
  replaceable.find_user_address === noteAddress && replaceable.check_paypassword === notePassword;

/** What every sign-in asks next. It ends when both answers are there, or will not come, and never fails. */
export async function followUp(user_id: number): Promise<void> {
  const questions = [find_user_address(), check_paypassword(user_id)];
  for (const question of questions) question.catch(unlessSilent);
  await Promise.allSettled(questions);
}
