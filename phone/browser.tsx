import { effect, signal } from '@preact/signals';
import type { OfferedShare, ShareMenu, WeChatScript, WeChatShare } from '../src/platform/wechat';
import { openOtherApp, setStatusBar } from './app';
import { firstPage, isWeChat, type PageWindow, packageFolder, rememberPage } from './device';
import { closeDialogsOf, leaveDialog } from './dialogs';
import { Icon, type IconName } from './icons';
import { askMember, LinkCard, weChatMember } from './services';
import { stage } from './views';
import { scriptFor } from './wechat';
import { settle } from './world';
import './browser.css';

/** The page that the browser shows, with what it has set for the share menus. */
interface Visit {
  window: PageWindow;
  /** With which it has come. */
  address: string;
  offers?: Partial<Record<ShareMenu, OfferedShare>>;
}

const visit = signal<Visit | undefined>(undefined);
const title = signal('');
/** Whether the browser is open. Behind it is the chat from which it was opened. */
export const isOpen = signal(false);
const isMenuOpen = signal(false);
/** The link that opens the mall again from the chat. */
const lastLink = signal({ title: '商城', href: new URL(firstPage, packageFolder).href });

let frame: HTMLIFrameElement | undefined;

/**
 * Opens the browser. It has a single frame, so the tab's own history is the browser's. One entry more marks where
 * that history begins: who comes back to it has left the browser.
 */
export function openBrowser(address: string): void {
  if (history.state === null) history.replaceState('chat', '');
  else if (history.state !== 'chat') history.pushState('chat', '');
  history.pushState('browser', '');
  frame?.remove();
  frame = document.createElement('iframe');
  frame.className = 'shown front';
  frame.title = 'page';
  frame.referrerPolicy = 'no-referrer';
  frame.addEventListener('load', () => {
    title.value = frame?.contentDocument?.title ?? '';
  });
  frame.src = address;
  stage.append(frame);
  isOpen.value = true;
}

export function closeBrowser(): void {
  if (visit.value) lastLink.value = { title: title.value || '商城', href: visit.value.window.document.URL };
  frame?.remove();
  frame = undefined;
  sessionStorage.clear();
  visit.value = undefined;
  isOpen.value = false;
  isMenuOpen.value = false;
}

/** Opens the browser again where it was. */
export function reopen(): void {
  if (isOpen.value) closeBrowser();
  openBrowser(lastLink.value.href);
}

export function startBrowser(): void {
  setStatusBar('#ededed', 'dark');
  window.addEventListener('popstate', ({ state }) => {
    if (state === 'chat') closeBrowser();
  });
  effect(() => rememberPage(visit.value?.window.document.URL));
  openBrowser(lastLink.value.href);
}

export function goBack(): void {
  if (isMenuOpen.value) isMenuOpen.value = false;
  else if (isOpen.value && !leaveDialog()) history.back();
}

/** Receives a page as it begins, before anything on it has run. */
export function adoptInBrowser(window: PageWindow): void {
  settle(window, (address) => openOtherApp(window, address));
  if (window !== frame?.contentWindow) return;
  const { document } = window;
  visit.value = { window, address: document.URL };
  lastLink.value = { title: '商城', href: document.URL };
  const readTitle = () => {
    title.value = document.title;
  };
  new window.MutationObserver(readTitle).observe(document.head, {
    childList: true,
    characterData: true,
    subtree: true,
  });
  window.addEventListener('pagehide', () => {
    closeDialogsOf(window);
    visit.value = undefined;
  });
  // It would wait for the back button of the browser around the phone.
  if (!isWeChat) Reflect.deleteProperty(window, 'CloseWatcher');
}

/**
 * Answers WeChat's web authorisation: goes on to the address that the site has named, with a code. A real site
 * exchanges the code for what WeChat knows of the member; this one is that record itself, as JSON in base64url.
 */
export async function authorise(window: PageWindow): Promise<void> {
  const asked = new URLSearchParams(window.location.search);
  const target = new URL(asked.get('redirect_uri') ?? '');
  if (!/^https?:$/.test(target.protocol)) throw new Error(`WeChat cannot return to ${target}`);
  const isSilent = asked.get('scope') === 'snsapi_base';
  const agrees =
    isSilent || (await askMember(window, 'weixin', '微信', weChatMember.nickname).catch(() => false));
  if (!agrees) return history.back();
  const bytes = new TextEncoder().encode(JSON.stringify(weChatMember));
  const code = btoa(String.fromCharCode(...bytes))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '');
  target.searchParams.set('code', code);
  target.searchParams.set('state', asked.get('state') ?? '');
  window.location.replace(target.href);
}

/** Gives a page what WeChat's own script puts there. */
export function weChatFor(page: PageWindow): WeChatScript {
  const { address = page.document.URL } = visitOf(page) ?? {};
  return scriptFor(page, address, (to, message) => {
    const current = visitOf(page);
    if (current) visit.value = { ...current, offers: { ...current.offers, [to]: message } };
  });
}

const visitOf = (page: PageWindow) => (visit.value?.window === page ? visit.value : undefined);

/** What the share menu sends: what the page has set, or else the page itself. */
export function shareMessage(): WeChatShare {
  const link = visit.value?.window.document.URL ?? '';
  return visit.value?.offers?.friend ?? { title: title.value || link, desc: '', link, imgUrl: '' };
}

export function share(to: ShareMenu): void {
  isMenuOpen.value = false;
  const { window, offers } = visit.value ?? {};
  window?.setTimeout(() => offers?.[to]?.success());
}

const destinations: [to: ShareMenu, name: string, icon: IconName][] = [
  ['friend', '发送给朋友', 'friend'],
  ['timeline', '分享到朋友圈', 'timeline'],
  ['qq', '分享到 QQ', 'chat'],
];

function reload(): void {
  isMenuOpen.value = false;
  visit.value?.window.location.reload();
}

/** What the phone's own browser and WeChat's have above the page. */
export function BrowserBar() {
  return (
    <header class="browser-bar">
      <button type="button" aria-label="返回" onClick={goBack}>
        <Icon name="back" />
      </button>
      <button type="button" aria-label="关闭" onClick={closeBrowser}>
        <Icon name="close" />
      </button>
      <h1>{title.value}</h1>
      {isWeChat ? (
        <button type="button" aria-label="更多" onClick={() => (isMenuOpen.value = true)}>
          <Icon name="more" />
        </button>
      ) : (
        <button type="button" aria-label="刷新" onClick={reload}>
          <Icon name="restart" />
        </button>
      )}
    </header>
  );
}

export function WeChatMenu() {
  if (!isMenuOpen.value) return null;
  const { title, desc, link, imgUrl } = shareMessage();
  return (
    <div class="cover">
      <div class="share-menu" role="dialog" aria-label="分享">
        <LinkCard title={title} text={desc} picture={imgUrl} href={link} />
        <div class="destinations">
          {destinations.map(([to, name, icon]) => (
            <button type="button" key={to} onClick={() => share(to)}>
              <Icon name={icon} />
              {name}
            </button>
          ))}
          <button type="button" onClick={reload}>
            <Icon name="restart" />
            刷新
          </button>
        </div>
        <button type="button" class="quiet-button" onClick={() => (isMenuOpen.value = false)}>
          取消
        </button>
      </div>
    </div>
  );
}

export function Chat() {
  const { title, href } = lastLink.value;
  return (
    <section class="chat">
      <h1>林小满</h1>
      <p>给你看个商城</p>
      <button type="button" onClick={() => openBrowser(href)}>
        <LinkCard title={title} text="点开看看" picture="" href={new URL(href).pathname} />
      </button>
    </section>
  );
}
