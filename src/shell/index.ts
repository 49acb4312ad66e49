/**
 * The ground floor of every page: one script, loaded before the page's own. Pages import from it as 'shell'.
 */
import { start } from './start';

export { type Actions, offer } from './actions';
export { set_userLogin } from './bind-phone';
export { get_datetime } from './dates';
export { find_dictionary } from './dictionary';
export { $_GET, fontSize, IsPC, isAndroid, isApp, isIos, isWxBrowser } from './environment';
export { set_header } from './header';
export { drawLayer, show } from './layers';
export { library } from './library';
export { toLogin } from './login-gate';
export * from './money';
export { back, toAdPage, toPage } from './navigation';
export { openPage, packageFolder, pageAddress, pageKey, pageNamedBy } from './page-address';
export { keepPending, type Pending, takePending } from './pending';
export { createMargin, get_imageView, get_img_width, return_newsrc } from './pictures';
export { type PopUp, pop_init } from './pop-up';
export { decoded } from './query';
export type * from './records';
export { ignoreRefusal, Refusal, tell, unlessSilent } from './refusal';
export { filter_data } from './region';
export { replaceable } from './replaceable';
export { ask, askAs, askWhole, type Fields, type Reply, send } from './requests';
export * from './runtime-start';
export * from './session';
export * from './settings';
export { offerWeChatShare, type ShareType, setWeChatShare, shownColumn, withReferee } from './share';
export { share_state } from './share-reward';
export * from './sign-in';
export { begin, ready } from './start';
export { readRecord, writeRecord } from './storage';
export { set_footer } from './tab-bar';
export * from './text';
export { toast } from './toast';
export { getNoRead, noRead_data } from './unread';
export { unreadBadges } from './unread-badges';
export { app_wxlogin, bindWeChat, to_bindUser } from './wechat-sign-in';

start();
