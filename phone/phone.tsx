import { render } from 'preact';
import type { WeChatScript } from '../src/platform/wechat';
import { adopt } from './adopt';
import { startApp } from './app';
import { adoptInBrowser, authorise, startBrowser, weChatFor } from './browser';
import { phone } from './control';
import { isApp } from './device';
import { Menu } from './menu';
import { Phone } from './screen';
import { receiveTexts } from './texts';
import './phone.css';

window.phone = phone;
window.adoptPage = isApp ? adopt : adoptInBrowser;
window.authorise = authorise;
window.weChatFor = weChatFor;
render(
  <main>
    <Phone />
    <Menu />
  </main>,
  document.body,
);
if (!('navigation' in window))
  document.body.textContent = 'The phone needs a browser with the Navigation API.';
else if (isApp) startApp();
else startBrowser();
receiveTexts();

declare global {
  interface Window {
    /** Called by every page as it begins, with its own window. */
    adoptPage(page: Window): void;
    /** Called by WeChat's page of authorisation. */
    authorise(page: Window): void;
    /** Called by WeChat's own script on a page. */
    weChatFor(page: Window): WeChatScript;
  }
}
