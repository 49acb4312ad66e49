import { withRuntime } from '../platform/runtime';
import { openPage, ownRow, pageKey } from './addresses/page-address';
import { renewFooter } from './bars/tab-bar';
import { followTyping } from './bars/typing';
import { followUnread, recountUnread } from './bars/unread';
import { $_GET, followWidth, isApp, isWxBrowser } from './environment';
import { followDetour } from './member/detour';
import { goLoginPage, isClosed, isInTheWay, toLogin } from './member/login-gate';
import { dropStrayPending } from './member/pending';
import {
  followSession,
  getMallDetails,
  is_show_paynumber,
  mallDetail,
  phoneUser,
  rereadMember,
  wx_setting,
} from './member/session';
import { claimStorage, dropSession } from './member/sign-in';
import { finishWeChatBinding, finishWeChatSignIn } from './member/wechat-sign-in';
import { loadAnew } from './member/whose-page';
import { takeActions } from './navigation/actions';
import { passOver } from './navigation/back-button';
import { fromFirstEntry } from './navigation/entries';
import { isLeaving, whenShown } from './navigation/shown';
import { hasLogic, ready, takeSteps } from './ready';
import { followPictures } from './screen/lost-pictures';
import { followStatusBar } from './screen/status-bar';
import { tellUnhandledRefusals } from './screen/tell';
import { showUnknownPage } from './screen/unknown-page';
import { beside } from './server/missing';
import { ignoreRefusal } from './server/refusal';
import { onSessionEnd, send } from './server/requests';
import { keepFiles } from './services/kept-files';
import { plusReady } from './services/runtime-start';
import { setWeChatShare } from './services/share';
import { theme } from './settings';
import { stored } from './storage';
import { get_datetime } from './values/dates';

/** Runs as soon as the shell is there, before the page's logic. */
export function start(): void {
  claimStorage();
  followWidth();
  followSession();
  followDetour();
  followUnread();
  followTyping();
  followPictures();
  tellUnhandledRefusals(toLogin);
  onSessionEnd((noJump) => {
    dropSession();
    // On a page that is open to guests the visitor stays as one.
    if (!noJump) setTimeout(() => isLeaving.value || goLoginPage(), 500);
  });
  toRegisterPage();
  takeActions();
  ready(prepare);
  keepFiles();
  withRuntime(plusReady);
}

/** Called by the loader when everything that the page refers to has arrived. */
export function begin(): void {
  const run = () => {
    const finishing = finishWeChatSignIn();
    if (finishing) finishing.then(beginPage);
    else beginPage();
  };
  // The entry of a closed layer may lie ahead of a page that has taken this one's place, and leads back to it.
  const arrive = () => (isReturn() ? fromFirstEntry(run) : run());
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', arrive);
  // The page's script has run just now: a slow phone answers to a finger between the two.
  else setTimeout(arrive);
}

function beginPage(): void {
  const drawnFor = phoneUser.value?.user_id;
  // Also when the same member has signed in again, since he may have left something unfinished.
  let isOutdated = false;
  phoneUser.subscribe((user) => {
    isOutdated ||= user?.user_id !== drawnFor;
  });
  const renew = (hasReturned: boolean) => {
    rereadMember();
    if (isOutdated && hasReturned && isInTheWay()) return passOver();
    if (isOutdated) return void loadAnew();
    dropStrayPending();
    renewFooter();
  };
  whenShown(() => renew(true));
  // A browser's tab comes to the front as it was left; in the app it is a web view, and somebody returns to it.
  document.addEventListener('visibilitychange', () => document.hidden || renew(isApp()));
  // Signing out empties storage. Nothing that was open for the member stays in the app.
  window.addEventListener('storage', ({ key }) => key === null && isApp() && isClosed() && passOver());
  if (isReturn() && isInTheWay()) return passOver();
  takeSteps();
  if (!hasLogic()) showUnknownPage();
  // A page that has drawn no title bar has none.
  document.querySelector('#header.blank')?.remove();
}

/** Whether the page has been loaded since somebody came back to it. Older phones know of no other way to ask. */
const isReturn = () => performance.navigation.type === PerformanceNavigation.TYPE_BACK_FORWARD;

/** What every page does before its own start. */
function prepare(): void {
  if (theme) document.body.classList.add(theme);
  withRuntime(followStatusBar);
  // Nobody has to sign in to learn that there is nothing.
  if (hasLogic()) goLoginPage();
  dropStrayPending();
  finishWeChatBinding();
  mallDetail.value = stored.record('mallDetail');
  if (mallDetail.value) is_show_paynumber.value = Number(mallDetail.value.is_show_paynumber || 0);
  onceDrawn(() => {
    wx_setting().catch(ignoreRefusal);
    markNoticeRead().catch(ignoreRefusal);
    followMall();
  });
  if (isWxBrowser() && !ownRow.sharesByItself) setWeChatShare();
}

/** The pages of the tab bar show the mall's settings. */
const followMall = beside(async () => {
  if (ownRow.tab || stored.text('mallDetail_date') !== get_datetime(0, '/').date1) await getMallDetails();
});

/** What nobody waits for must not keep a slow phone from drawing the page. A page out of sight is not drawn at all. */
function onceDrawn(act: () => void): void {
  let isDue = true;
  const once = () => {
    if (isDue) act();
    isDue = false;
  };
  requestAnimationFrame(() => setTimeout(once));
  setTimeout(once, 1000);
}

/** The message list notes which notice was opened; the mall learns of it on the next page. */
async function markNoticeRead(): Promise<void> {
  const notice_id = stored.text('dataId');
  if (!notice_id) return;
  await send('phone/dynamic/update_notice', { notice_id, is_read: 1, s: 1 });
  stored.remove('dataId');
  await recountUnread();
}

/** Links of the mall's earlier site, such as `index?user_referee=88#/register`, lead to the registration page. */
function toRegisterPage(): void {
  if (!/#.*register|register.*#/.test(location.href) || pageKey === 'register') return;
  const { user_id, user_referee } = $_GET;
  const from = `${user_id ? `&user_id=${user_id}` : ''}${user_referee ? `&user_referee=${user_referee}` : ''}`;
  openPage(`register.html?ai=1${from}`, 'replace');
}
