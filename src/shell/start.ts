import { withRuntime } from '../platform/runtime';
import { takeActions } from './actions';
import { get_datetime } from './dates';
import { $_GET, followWidth, isWxBrowser } from './environment';
import { goLoginPage } from './login-gate';
import { openPage, pageKey } from './page-address';
import { dropStrayPending } from './pending';
import { ignoreRefusal, tellUnhandledRefusals, unlessSilent } from './refusal';
import { send } from './requests';
import { plusReady } from './runtime-start';
import { followSession, getMallDetails, is_show_paynumber, mallDetail, wx_setting } from './session';
import { bucket } from './settings';
import { setWeChatShare } from './share';
import { claimStorage } from './sign-in';
import { readRecord } from './storage';
import { getNoRead } from './unread';
import { finishWeChatBinding, finishWeChatSignIn } from './wechat-sign-in';

/** Runs as soon as the shell is there, before the page's logic. */
export function start(): void {
  claimStorage();
  followWidth();
  followSession();
  tellUnhandledRefusals();
  toRegisterPage();
  takeActions();
  withRuntime(plusReady);
  wx_setting().catch(ignoreRefusal);
}

const steps: (() => void)[] = [prepare];
let hasBegun = false;

/** Called by a page with what it does once its document is there. */
export function ready(step: () => void): void {
  if (hasBegun) step();
  else steps.push(step);
}

/** Called by the loader when everything that the page refers to has arrived. */
export function begin(): void {
  const takeSteps = () => {
    hasBegun = true;
    for (const step of steps) step();
  };
  const run = () => {
    const signIn = finishWeChatSignIn();
    if (signIn) signIn.then(takeSteps);
    else takeSteps();
  };
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', run);
  // The page's script has run just now: a slow phone answers to a finger between the two.
  else setTimeout(run);
}

/** What every page does before its own start. */
function prepare(): void {
  if (bucket === 'moltashop') document.body.classList.add('molta');
  markNoticeRead().catch(ignoreRefusal);
  goLoginPage();
  dropStrayPending();
  finishWeChatBinding();
  followMall().catch(unlessSilent);
  if (isWxBrowser() && !sharesByItself.includes(pageKey)) setWeChatShare();
}

/** Pages that set the share menus when they know what they show: a product, or one of their columns. */
const sharesByItself = ['', 'index', 'mallInformation', 'sortProductListShow', 'goodDetails'];

/** Pages that the tab bar leads to, and the bare site, show the mall's settings and the unread messages. */
const tabPages = ['', 'index', 'sort', 'message', 'cart', 'personal'];

async function followMall(): Promise<void> {
  const isTabPage = tabPages.includes(pageKey);
  mallDetail.value = readRecord('mallDetail');
  if (isTabPage) getNoRead();
  if (isTabPage || localStorage.getItem('mallDetail_date') !== get_datetime(0, '/').date1)
    await getMallDetails();
  else is_show_paynumber.value = Number(mallDetail.value?.is_show_paynumber || 0);
}

/** The message list notes which notice was opened; the mall learns of it on the next page. */
async function markNoticeRead(): Promise<void> {
  const notice_id = localStorage.getItem('dataId');
  if (!notice_id) return;
  await send('phone/dynamic/update_notice', { notice_id, is_read: 1, s: 1 });
  localStorage.removeItem('dataId');
  localStorage.removeItem('noReadData');
  await getNoRead();
}

/** Links of the mall's earlier site, such as `index?user_referee=88#/register`, lead to the registration page. */
function toRegisterPage(): void {
  if (!/#.*register|register.*#/.test(location.href) || pageKey === 'register') return;
  const { user_id, user_referee } = $_GET;
  const from = `${user_id ? `&user_id=${user_id}` : ''}${user_referee ? `&user_referee=${user_referee}` : ''}`;
  openPage(`register.html?ai=1${from}`);
}
