import type { Mall, Member } from './mall';

/** A request to the mall server, as the functions that answer it see it. */
export interface Question {
  mall: Mall;
  /** Query and form fields together, decoded. */
  params: Record<string, string>;
  /** The site whose page asks, without a "/" at its end. */
  site: string;
  /** Of the session that the request carries, known or not. */
  token: string;
  /** The member whose session the request carries; a guest's request is refused with "-999". */
  member(): Member;
  /** The same, for what a guest may ask as well. */
  visitor(): Member | undefined;
}

/**
 * One function for each endpoint, by its path without ".shtml". What it returns becomes the `data` of the mall's usual
 * reply. A `Response` is sent as it is: a page, or a redirect. To refuse, it calls `refuse`. Every file in
 * `mall/answers/` exports such a table as `answers`.
 */
export type Answers = Record<string, (question: Question) => unknown>;

export class Refusal extends Error {
  constructor(
    readonly status: string,
    message: string,
  ) {
    super(message);
  }
}

export function refuse(errMsg: string, status = '1'): never {
  throw new Refusal(status, errMsg);
}

/** For the lists that give their count beside `data`. */
export class Reply {
  constructor(
    readonly data: unknown,
    readonly beside: Record<string, unknown>,
  ) {}
}
