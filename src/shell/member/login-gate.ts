import { isOpenToGuests } from '../addresses/addresses';
import { openPage, pageAddress, pageKey } from '../addresses/page-address';
import { $_GET } from '../environment';
import { notLoginPage } from '../settings';
import { phoneUser } from './session';
import { app_wxlogin, signsInByWeChat } from './wechat-sign-in';

/** Sends a guest away from a page that needs a member. It never was his, so that back does not lead to it. */
export function goLoginPage(): void {
  if (phoneUser.value || isOpenToGuests(pageKey, $_GET.p, notLoginPage)) return;
  signIn('replace');
}

/** Sends a guest to sign in; he comes back here with the query that he came with. */
export function toLogin(): void {
  signIn();
}

function signIn(how?: 'replace'): void {
  if (pageKey === 'login') return;
  if (signsInByWeChat()) app_wxlogin(how).catch(() => openLoginPage(how));
  else openLoginPage(how);
}

function openLoginPage(how?: 'replace'): void {
  const { user_referee } = $_GET;
  const referee = user_referee && user_referee !== 'undefined' ? user_referee : '';
  const here = referee ? withoutReferee(pageAddress()) : pageAddress();
  const query = `redirect=${encodeURIComponent(here)}${referee && `&user_referee=${referee}`}`;
  openPage(`login.html?${query}`, how);
}

function withoutReferee(address: string): string {
  const [file, query = ''] = address.split('?');
  const rest = query.split('&').filter((piece) => !/^user_referee(=|$)/.test(piece));
  return [file, rest.join('&')].filter(Boolean).join('?');
}
