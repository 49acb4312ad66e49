import { ownRow, pageAddress } from '../addresses/page-address';
import { $_GET, isApp } from '../environment';
import { depart, isAfresh } from '../navigation/shown';
import { replaceable } from '../replaceable';
import { isDetourOver, isForm, openForm } from './detour';
import { phoneUser } from './session';
import { app_wxlogin, signsInByWeChat } from './wechat-sign-in';
import { keepUntilLogin } from './whose-page';

/** Whether the visitor is a guest and the page, this one or another, is for members only. */
export const isClosed = ({ notLoginPage } = ownRow) => !phoneUser.value && !notLoginPage;

/** Sends a guest away from a page that needs a member. */
export function goLoginPage(): void {
  if (isClosed()) toLogin();
}

/**
 * Whether the page would only send the visitor on. Who opens it is sent on; who comes back to it goes on back, or he
 * would never get past it.
 */
export const isInTheWay = () => isClosed() || isDetourOver();

/**
 * In a browser the pages of the tab bar take the place of home. Of one that the visitor had as a member, this place is
 * left: back from the login page leads there, and on to home. A guest who asks for one comes from another page.
 */
const standsForHome = !isApp() && ownRow.tab && (phoneUser.value || !isAfresh);

/**
 * Sends a guest to sign in; he comes back here with the query that he came with. A page that needs a member is not his
 * to see, so that back does not lead to it.
 */
export const toLogin = () => replaceable.toLogin();

replaceable.toLogin = () => {
  if (isForm) return;
  const how = isClosed() && !standsForHome ? 'replace' : undefined;
  depart();
  keepUntilLogin().then(() => {
    if (signsInByWeChat()) app_wxlogin(how).catch(() => openLoginPage(how));
    else openLoginPage(how);
  });
};

function openLoginPage(how?: 'replace'): void {
  const { user_referee } = $_GET;
  const referee = user_referee && user_referee !== 'undefined' ? user_referee : '';
  const here = referee ? withoutReferee(pageAddress()) : pageAddress();
  const query = `redirect=${encodeURIComponent(here)}${referee && `&user_referee=${referee}`}`;
  openForm(`login.html?${query}`, how);
}

function withoutReferee(address: string): string {
  const [file, query = ''] = address.split('?');
  const rest = query.split('&').filter((piece) => !/^user_referee(=|$)/.test(piece));
  return [file, rest.join('&')].filter(Boolean).join('?');
}
