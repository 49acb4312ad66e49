/** What a service worker has beside the globals of a page, as far as this one needs it. */
interface Scope {
  clients: {
    claim(): Promise<void>;
    get(id: string): Promise<Client | undefined>;
    matchAll(options: { type: 'window' }): Promise<Client[]>;
  };
  registration: { scope: string; unregister(): Promise<boolean> };
  skipWaiting(): Promise<void>;
  addEventListener(type: 'install' | 'activate', act: (event: Task) => void): void;
  addEventListener(type: 'fetch', act: (event: Question) => void): void;
  addEventListener(type: 'message', act: (event: Task & { data: unknown }) => void): void;
}

/** A page that is open. */
interface Client {
  id: string;
  url: string;
  navigate?(address: string): Promise<unknown>;
}

/** The browser keeps the worker alive until what it waits for is done. */
export interface Task {
  waitUntil(work: Promise<unknown>): void;
}

/** A page asks for something: `clientId`. To open a page is to ask as well, for the one that it will be. */
export interface Question extends Task {
  request: Request;
  clientId: string;
  resultingClientId: string;
  respondWith(answer: Promise<Response>): void;
}

export const worker = self as unknown as Scope;

/** Where the browser keeps the package's files. */
export const keptFiles = 'package';
