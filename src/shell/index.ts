/**
 * The ground floor of every page: one script, loaded before the page's own. Pages import from it as 'shell'. They
 * read each export once, when they start: what changes later is a signal or a function.
 */
import './missing-functions';
import { start } from './start';

export {
  assetFolder,
  openPage,
  ownRow,
  packageFolder,
  pageAddress,
  pageKey,
  pageNamedBy,
} from './addresses/page-address';
export { decoded, keyIn } from './addresses/query';
export { BackButton, set_header } from './bars/header';
export { set_footer } from './bars/tab-bar';
export { getNoRead, noRead_data, recountUnread } from './bars/unread';
export { unreadBadges } from './bars/unread-badges';
export * from './environment';
export { library } from './loader/library';
export type { Outline } from './loader/loader';
export { set_userLogin } from './member/bind-phone';
export { endDetour, isDetourOver, openForm, wantedPage } from './member/detour';
export { toLogin } from './member/login-gate';
export { asMember, type Pending, takePending } from './member/pending';
export * from './member/session';
export * from './member/sign-in';
export {
  app_wxlogin,
  bindWeChat,
  fieldsOfProfile,
  returnAddress,
  takeReturn,
  to_bindUser,
} from './member/wechat-sign-in';
export { keepUnfinished, keepUntilLogin, whenCutShort } from './member/whose-page';
export { type Actions, offer } from './navigation/actions';
export { back } from './navigation/back-button';
export { fromFirstEntry, goBack, keepHere, reload } from './navigation/entries';
export { goTo, handOver, toAdPage, toPage } from './navigation/navigation';
export { depart, isAfresh, isBelow, isLeaving, turnBack, whenShown } from './navigation/shown';
export { ready } from './ready';
export { replaceable } from './replaceable';
export { holdPage } from './screen/hold-page';
export type { Icon } from './screen/icons';
export { type Cover, cover } from './screen/in-front';
export { drawLayer, Part, show } from './screen/layers';
export { Failed, type Lead, Nothing } from './screen/nothing';
export { type PopUp, pop_init } from './screen/pop-up';
export { Retry } from './screen/retry';
export { statusBar, WhiteStatusBar } from './screen/status-bar';
export { tell } from './screen/tell';
export { say, toast } from './screen/toast';
export { find_dictionary } from './server/dictionary';
export * from './server/missing';
export type * from './server/records';
export * from './server/refusal';
export {
  ask,
  askAs,
  askForFile,
  askList,
  askRecord,
  askSome,
  askWhole,
  asList,
  ownSession,
  type Reply,
  send,
  sendForText,
  sendOnLeaving,
  sendWhole,
} from './server/requests';
export type { Fields } from './server/session-headers';
export { whole } from './server/whole';
export {
  offerWeChatShare,
  type ShareType,
  setWeChatShare,
  sharedQuery,
  shownColumn,
  withReferee,
} from './services/share';
export { share_state } from './services/share-reward';
export { weChat } from './services/wechat-page';
export * from './settings';
export { begin } from './start';
export { passing, stored } from './storage';
export { daysAfter, get_datetime } from './values/dates';
export * from './values/money';
export { createMargin, get_imageView, get_img_width, return_newsrc } from './values/pictures';
export { filter_data, isSoldIn, type RegionRestricted } from './values/region';
export * from './values/text';

start();
