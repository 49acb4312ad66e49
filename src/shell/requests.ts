import { toLogin } from './login-gate';
import { Refusal } from './refusal';
import { readCredentials } from './session';
import { adminBaseUrl, baseUrl, paySourceMall, smsUrl, vendorUrlFragments } from './settings';
import { dropSession } from './sign-in';
import { type Credentials, stamp } from './stamp';

/** What the mall server answers to every request. */
export interface Reply<T> {
  /** "0" when all went well; -998 is a refusal that pages pass over, -999 says that the session has ended. */
  status: string;
  errMsg: string;
  data: T;
  /** The number of records, on the lists that are asked for by offset and count. */
  total?: number;
}

export type Fields = Record<string, string | number | boolean | null | undefined>;

/** How long a member waits for an answer before he learns that none will come. */
const patience = 15000;

/** Asks the mall for something and resolves with its `data`. Rejects with a `Refusal`. */
export async function ask<T>(path: string, fields: Fields = {}): Promise<T> {
  return (await askWhole<T>(path, fields)).data;
}

/** Asks as the member of a session that is not the stored one. */
export async function askAs<T>(credentials: Credentials, path: string, fields: Fields = {}): Promise<T> {
  return (await request<T>(`${addressOf(path)}?${encoded(fields)}`, undefined, credentials)).data;
}

/** Sends the mall a form and resolves with the `data` of its answer. Rejects with a `Refusal`. */
export async function send<T>(path: string, fields: Fields = {}): Promise<T> {
  return (await request<T>(addressOf(path), encoded(fields))).data;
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

export function encoded(fields: Fields): URLSearchParams {
  const given = Object.entries(fields).filter(([, value]) => value !== undefined && value !== null);
  return new URLSearchParams(given.map(([name, value]) => [name, String(value)]));
}

async function request<T>(
  address: string,
  form?: URLSearchParams,
  credentials = readCredentials(),
): Promise<Reply<T>> {
  const destinations = {
    paySourceMall,
    ownServers: [baseUrl, smsUrl, adminBaseUrl],
    vendorHosts: vendorUrlFragments,
  };
  const stamped = stamp(address, destinations, credentials);
  const method = form ? 'POST' : 'GET';
  const reply = await answerTo<T>(stamped.address, { method, headers: stamped.headers, body: form });
  const status = String(reply.status);
  if (status === '-999') endSession(stamped.address, credentials);
  if (status !== '0') throw new Refusal(status, reply.errMsg ?? '');
  return reply;
}

async function answerTo<T>(address: string, how: RequestInit): Promise<Reply<T>> {
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  try {
    const answer = await fetch(address, { ...how, signal: waiting.signal });
    const reply = await answer.json();
    if (reply && typeof reply === 'object' && 'status' in reply) return reply;
  } catch {
    // No connection, no answer in time, or one that is no reply: to the member it is the same.
  } finally {
    clearTimeout(timer);
  }
  throw new Refusal('', '网络异常，请稍后再试');
}

/** The session that the request carried is over. One that the member has begun since then is not. */
function endSession(address: string, carried: Credentials | null): void {
  if (readCredentials()?.token !== carried?.token) return;
  dropSession();
  if (!new URL(address).searchParams.has('noJump')) setTimeout(() => readCredentials() || toLogin(), 500);
}
