import { encoded, type Fields, stamp } from '../server/session-headers';
import { stored } from '../storage';

/** A question that the page's head has sent to the mall before the scripts were there. */
export interface FirstQuestion {
  address: string;
  /** What was sent with it, where it is a form. */
  form: string | undefined;
  /** Of the session that it was asked with. */
  token: string | undefined;
  answer: Promise<string>;
}

declare global {
  interface Window {
    firstQuestions?: FirstQuestion[];
  }
}

/** What the build writes into a page's first questions. */
export interface FirstFacts {
  bucket: string;
  baseUrl: string;
  /** The tenant's own colours: a class of `theme.css`. */
  theme?: string;
  edition: number;
  /** The column tab that the home page shows first. */
  homePage: number;
}
declare const FIRST: FirstFacts;
declare const LOCAL: boolean;

/**
 * Asks as `ask` does, which takes the answer when the page gets to the same question. Resolves with its `data`, or
 * never. For a page's `<name>.first.ts`, which the build puts into its head.
 */
export const askFirst = <T>(path: string, fields: Fields) =>
  begin<T>(`${path}.shtml?${encoded(fields)}`, undefined);

/** The same for what `send` asks. */
export const sendFirst = <T>(path: string, fields: Fields = {}) => begin<T>(`${path}.shtml`, encoded(fields));

function begin<T>(path: string, form: URLSearchParams | undefined): Promise<T> {
  const baseUrl = LOCAL ? `http://${location.host}/brevashop/` : FIRST.baseUrl;
  const destinations = { paySourceMall: FIRST.edition, ownServers: [baseUrl], vendorHosts: [] };
  const session = isOurs() ? stored.record('phoneCredentials') : null;
  const { address, headers } = stamp(baseUrl + path, destinations, session);
  const answer = fetch(address, { method: form ? 'POST' : 'GET', headers, body: form }).then((reply) =>
    reply.text(),
  );
  const question = { address, form: form?.toString(), token: session?.token, answer };
  window.firstQuestions = [...(window.firstQuestions ?? []), question];
  setTimeout(() => dropFirst(question), patience);
  return new Promise((resolve) => {
    answer
      .then((text) => {
        const { status, data } = JSON.parse(text);
        if (String(status) === '0' && data) resolve(data);
      })
      .catch(() => undefined);
  });
}

/** Newer code of the page may ask otherwise. Then the answer is of no use, and would be too old one day. */
const patience = 15_000;

function dropFirst(question: FirstQuestion): void {
  window.firstQuestions = window.firstQuestions?.filter((other) => other !== question);
}

/** Whether storage is this tenant's. The shell empties that of another one. */
export const isOurs = () => (stored.text('bucket') ?? FIRST.bucket) === FIRST.bucket;

const withoutTime = (address: string) => address.replace(/([?&](?:unix)?time)=\d+/g, '$1');

/** Gives the answer to a question that has been asked already, once. */
export function takeFirst(
  address: string,
  form: string | undefined,
  token: string | undefined,
): Promise<string> | undefined {
  const question = window.firstQuestions?.find(
    (asked) =>
      withoutTime(asked.address) === withoutTime(address) && asked.form === form && asked.token === token,
  );
  if (question) dropFirst(question);
  return question?.answer;
}
