import type { ComponentChildren } from 'preact';
import type { TabEntry, UserRecord } from './server/records';

/**
 * Operations of the shell that a page may replace with a version of its own. The shell itself calls them through
 * this object, so that the page's version serves wherever the name is meant.
 */
export interface Replaceable {
  back(): void;
  toLogin(): void;
  getUserInfo(): Promise<UserRecord>;
  set_header(
    page: string,
    title: ComponentChildren,
    isback?: boolean | 0 | '',
    right_text?: ComponentChildren,
    fn_back?: () => void,
  ): void;
  set_footer(page?: string): Promise<void>;
  /** Without `data` it keeps their places free. */
  set_footer_html(page: string | undefined, data: TabEntry[] | null): void;
  setWeChatShare(): void;
  set_userLogin(state?: 1 | 2 | 5, callback?: () => void): Promise<void>;
  /** These two follow every sign-in. Where a page has its own, it also goes on by itself after one in WeChat. */
  find_user_address(): Promise<void>;
  check_paypassword(user_id: number): Promise<void>;
}

export const replaceable = {} as Replaceable;
