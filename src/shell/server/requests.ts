import { isAlliancePage } from '../environment';
import { takeFirst } from '../loader/first';
import { isOthers, loadAnew } from '../member/whose-page';
import { toast } from '../screen/toast';
import { adminBaseUrl, baseUrl, paySourceMall, smsUrl, vendorUrlFragments } from '../settings';
import { stored } from '../storage';
import { noAnswer, noRecord, Refusal } from './refusal';
import { type Credentials, encoded, type Fields, stamp } from './session-headers';

/** What the mall server answers to every request. */
export interface Reply<T> {
  /** "0" when all went well; -998 is a refusal that pages pass over, -999 says that the session has ended. */
  status: string;
  errMsg: string;
  data: T;
  /** The number of records, on the lists that are asked for by offset and count. */
  total?: number;
  /**
   * The mall has done nothing anew: this is its answer to an earlier form with the same `idempotency_key`, and with
   * another `attempt`.
   */
  isRepeated?: boolean;
}

/** How long a member waits for an answer before he learns that none will come. */
const patience = 15000;

export function readCredentials(): Credentials | null {
  const record = stored.record('phoneCredentials');
  return record?.token && record.account ? record : null;
}

/**
 * The session that the page asks and sends with. Where it is another member's than the page's, nothing may reach his
 * record, nor come from there: the page is drawn for him first, and this never resolves.
 */
export async function ownSession(): Promise<Credentials | null> {
  const session = readCredentials();
  if (!isOthers(session)) return session;
  // One that is out of sight does so once somebody comes back to it.
  if (!document.hidden) toast('登录账号已变更，正在刷新页面', 1500, '', loadAnew);
  return new Promise(() => undefined);
}

let endSession = (_noJump: boolean) => {};

/** Sets what follows when the mall has ended the stored session. `noJump`: the question asked to stay on the page. */
export function onSessionEnd(follow: (noJump: boolean) => void): void {
  endSession = follow;
}

/**
 * Asks the mall for something and resolves with its `data`, which is null where there is none. Rejects with a
 * `Refusal`.
 */
export async function ask<T>(path: string, fields: Fields = {}): Promise<T> {
  return (await askWhole<T>(path, fields)).data;
}

/** Asks for a list. None is an empty one; anything else is no answer. */
export async function askList<T>(path: string, fields: Fields = {}): Promise<T[]> {
  return asList<T>(await ask<unknown>(path, fields));
}

/** Asks for a list that cannot be empty, such as the ways of paying: none is no answer, and is asked for again. */
export async function askSome<T>(path: string, fields: Fields = {}): Promise<T[]> {
  const list = await askList<T>(path, fields);
  if (!list.length) throw noAnswer();
  return list;
}

export function asList<T>(data: unknown): T[] {
  if (data === null || data === undefined) return [];
  if (Array.isArray(data)) return data;
  throw noAnswer();
}

/** Asks for a record that there has to be. None is the answer that there is none, as when somebody has deleted it. */
export async function askRecord<T extends object>(path: string, fields: Fields = {}): Promise<T> {
  const record = await ask<T | null>(path, fields);
  if (record === null || record === undefined) throw noRecord();
  if (typeof record === 'object' && !Array.isArray(record)) return record;
  throw noAnswer();
}

/** Asks as the member of a session that is not the stored one. */
export async function askAs<T>(credentials: Credentials, path: string, fields: Fields = {}): Promise<T> {
  return (await request<T>(`${addressOf(path)}?${encoded(fields)}`, undefined, credentials)).data;
}

/** Sends the mall a form and resolves with the `data` of its answer. Rejects with a `Refusal`. */
export async function send<T>(path: string, fields: Fields = {}): Promise<T> {
  return (await sendWhole<T>(path, fields)).data;
}

/** The same, for callers that need what stands beside `data`. */
export function sendWhole<T>(path: string, fields: Fields): Promise<Reply<T>> {
  return request<T>(addressOf(path), encoded(fields));
}

/** Sends a form while the page is being left. It arrives all the same; nobody is there for the answer. */
export function sendOnLeaving(path: string, fields: Fields): void {
  const session = readCredentials();
  if (isOthers(session)) return;
  const { address, headers } = stampedFor(addressOf(path), session);
  fetch(address, { method: 'POST', headers, body: encoded(fields), keepalive: true }).catch(() => undefined);
}

/** Sends a form to an endpoint that answers with something else than the mall's usual reply: a text, or other JSON. */
export async function sendForText(path: string, fields: Fields = {}): Promise<string> {
  const { answer, session } = await ownAnswer(addressOf(path), encoded(fields));
  const reply = parseReply(answer);
  // It may refuse in the usual way all the same.
  if (reply && String(reply.status) !== '0') throw refusalOf(reply, session, false);
  return answer;
}

/** Asks for a file, as the member who may have it. */
export async function askForFile(path: string, fields: Fields = {}): Promise<Blob> {
  const session = await ownSession();
  const { address, headers } = stampedFor(`${addressOf(path)}?${encoded(fields)}`, session);
  const file = await inTime(async (signal) => (await fetch(address, { headers, signal })).blob());
  await ownSession();
  if (!/json|text/.test(file.type)) return file;
  const reply = parseReply(await file.text());
  throw reply ? refusalOf(reply, session, false) : noAnswer();
}

/** The same as `ask`, for callers that need what stands beside `data`. */
export function askWhole<T>(path: string, fields: Fields = {}): Promise<Reply<T>> {
  const query = encoded(fields).toString();
  return request<T>(addressOf(path) + (query && `?${query}`));
}

/** An endpoint of the mall server by its path, or one of another server by its whole address. */
function addressOf(path: string): string {
  return `${/^https?:/.test(path) ? '' : baseUrl}${path}.shtml`;
}

async function request<T>(
  address: string,
  form?: URLSearchParams,
  credentials?: Credentials,
): Promise<Reply<T>> {
  const { answer, session } = credentials
    ? { answer: await answerTo(address, form, credentials), session: credentials }
    : await ownAnswer(address, form);
  const reply = parseReply<T>(answer);
  if (!reply) throw noAnswer();
  if (String(reply.status) === '0') return reply;
  throw refusalOf(reply, session, /[?&]noJump=/.test(address));
}

/** What the mall answers to the page's member, unless somebody else has signed in while it was on its way. */
async function ownAnswer(address: string, form?: URLSearchParams) {
  const session = await ownSession();
  const answer = await answerTo(address, form, session);
  await ownSession();
  return { answer, session };
}

function stampedFor(address: string, credentials: Credentials | null) {
  const destinations = {
    paySourceMall,
    ownServers: [baseUrl, smsUrl, adminBaseUrl],
    vendorHosts: vendorUrlFragments,
    isAnonymous: isAlliancePage,
  };
  return stamp(address, destinations, credentials);
}

async function answerTo(
  address: string,
  form: URLSearchParams | undefined,
  credentials: Credentials | null,
): Promise<string> {
  const stamped = stampedFor(address, credentials);
  const first = takeFirst(stamped.address, form?.toString(), credentials?.token);
  return inTime(async (signal) => {
    if (first) return orAbort(first, signal);
    const method = form ? 'POST' : 'GET';
    return (await fetch(stamped.address, { method, headers: stamped.headers, body: form, signal })).text();
  });
}

/** Whatever keeps an answer from coming, and one that takes too long, is none. */
async function inTime<T>(asking: (signal: AbortSignal) => Promise<T>): Promise<T> {
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  try {
    return await asking(waiting.signal);
  } catch {
    throw noAnswer();
  } finally {
    clearTimeout(timer);
  }
}

function orAbort<T>(answer: Promise<T>, signal: AbortSignal): Promise<T> {
  return new Promise((resolve, reject) => {
    answer.then(resolve, reject);
    signal.addEventListener('abort', reject);
  });
}

function parseReply<T>(answer: string): Reply<T> | null {
  try {
    const reply = JSON.parse(answer);
    return reply && typeof reply === 'object' && 'status' in reply ? reply : null;
  } catch {
    return null;
  }
}

function refusalOf(
  { status, errMsg }: Reply<unknown>,
  carried: Credentials | null,
  noJump: boolean,
): Refusal {
  // The session that the request carried is over. One that the member has begun since then is not.
  if (String(status) === '-999' && readCredentials()?.token === carried?.token) endSession(noJump);
  return new Refusal(String(status), errMsg ?? '');
}
