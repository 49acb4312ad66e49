/**
 * The ground floor of every page: one script, loaded before the page's own. Pages import from it as 'shell'.
 */
import { start } from './start';

export { type Actions, offer } from './actions';
export { get_datetime } from './dates';
export { find_dictionary } from './dictionary';
export { $_GET, fontSize, IsPC, isAndroid, isApp, isIos, isWxBrowser } from './environment';
export { set_header } from './header';
export { drawLayer, show } from './layers';
export { toLogin } from './login-gate';
export * from './money';
export { back, toAdPage, toPage } from './navigation';
export { openPage, pageAddress, pageKey } from './page-address';
export { createMargin, get_imageView, get_img_width, return_newsrc } from './pictures';
export { type PopUp, pop_init } from './pop-up';
export type * from './records';
export { ignoreRefusal, Refusal, tell, unlessSilent } from './refusal';
export { filter_data } from './region';
export { replaceable } from './replaceable';
export { ask, askWhole, type Fields, type Reply, send } from './requests';
export * from './runtime-start';
export * from './session';
export * from './settings';
export { begin, ready } from './start';
export { readRecord, writeRecord } from './storage';
export { set_footer } from './tab-bar';
export * from './text';
export { toast } from './toast';
export { getNoRead, noRead_data } from './unread';
export { unreadBadges } from './unread-badges';

start();
