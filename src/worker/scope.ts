import { storeOf } from '../shell/loader/part';

/** What a service worker has beside the globals of a page, as far as this one needs it. */
interface Scope {
  clients: { claim(): Promise<void> };
  registration: { scope: string; unregister(): Promise<boolean> };
  skipWaiting(): Promise<void>;
  addEventListener(type: 'install' | 'activate', act: () => void): void;
  addEventListener(type: 'fetch', act: (event: Question) => void): void;
  addEventListener(type: 'message', act: (event: Task & { data: unknown }) => void): void;
}

/** The browser keeps the worker alive until what it waits for is done. */
export interface Task {
  waitUntil(work: Promise<unknown>): void;
}

/** A page asks for something, or somebody for a page. */
export interface Question extends Task {
  request: Request;
  respondWith(answer: Promise<Response>): void;
}

export const worker = self as unknown as Scope;

/** The package's folder, with a "/" at the end. */
export const folder = worker.registration.scope;

export const ownStore = storeOf(folder);
/** Where the first workers have kept files, for all packages on a host. */
export const earlierStore = 'package';
