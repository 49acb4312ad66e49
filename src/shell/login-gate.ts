import { isOpenToGuests } from './addresses';
import { $_GET, isWxBrowser } from './environment';
import { openPage, pageAddress, pageKey } from './page-address';
import { notLoginPage } from './settings';
import { app_wxlogin, signsInByWeChat } from './wechat-sign-in';

/** Sends a guest away from a page that needs a member. */
export function goLoginPage(): void {
  if (localStorage.getItem('phoneUser') || isOpenToGuests(pageKey, $_GET.p, notLoginPage)) return;
  toLogin();
}

/** Sends a guest to sign in; he comes back here with the query that he came with. */
export function toLogin(): void {
  if (signsInByWeChat()) app_wxlogin().catch(openLoginPage);
  else openLoginPage();
}

function openLoginPage(): void {
  const { user_referee } = $_GET;
  const referee = !isWxBrowser() && user_referee && user_referee !== 'undefined' ? user_referee : '';
  const here = referee ? withoutReferee(pageAddress()) : pageAddress();
  openPage(`login.html?redirect=${encodeURIComponent(here)}${referee && `&user_referee=${referee}`}`);
}

function withoutReferee(address: string): string {
  const [file, query = ''] = address.split('?');
  const rest = query.split('&').filter((piece) => !/^user_referee(=|$)/.test(piece));
  return [file, rest.join('&')].filter(Boolean).join('?');
}
