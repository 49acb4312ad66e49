/*
 * Draws the phone and what lies on its screen, from signals that say whether it runs as the app or
 * as a browser, what is open and how the status bar looks. Time and window size are signals of
 * their own, shared by the parts below. The pages live in `stage`, an element made elsewhere that
 * is only hung in here.
 */
import { effect, signal } from '@preact/signals';
import { open, state, statusBar } from './app';
import { BrowserBar, Chat, isOpen, WeChatMenu } from './browser';
import { isApp, isOnline, size, system } from './device';
import { Dialogs } from './dialogs';
import { AppIcon, Signs } from './icons';
import { isAreaOpen, Notifications } from './notifications';
import { tapPush } from './push';
import { stage } from './views';
import './screen.css';

const now = signal(new Date());
setInterval(() => {
  now.value = new Date();
}, 1000);

/**
 * Width before height, the same order as in `size`, because the two are paired by index.
 */
const windowSize = signal([window.innerWidth, window.innerHeight] as const);
window.addEventListener('resize', () => {
  windowSize.value = [window.innerWidth, window.innerHeight];
});

/** What the phone has around its screen, and the page around the phone, in px. */
const casing = 24;
const margin = 48;

/**
 * Draws the phone smaller where the window is too small to show it whole. Not in a browser that a test drives, which
 * would click beside what it aims at.
 */
effect(() => {
  // Returns before any signal is read, so the effect never runs again in such a browser.
  if (navigator.webdriver) return;
  const screen = size.value.split('×');
  // The tighter side decides: 360×640 in a window of 1000 by 500 gives 952 / 384 ≈ 2.48 and 452 /
  // 664 ≈ 0.68, hence 0.68. It never exceeds 1, nor falls below 0.5 even if the phone then doesn't
  // fit.
  const scale = Math.min(
    1,
    ...windowSize.value.map((room, side) => (room - margin) / (Number(screen[side]) + casing)),
  );
  document.documentElement.style.setProperty('--scale', String(Math.max(scale, 0.5)));
});

export function Phone() {
  const isHome = isApp && state.value !== 'open';
  return (
    <div class={`phone ${system.value} ${size.value === '360×640' ? 'small' : 'tall'}`}>
      <div class="screen">
        <StatusBar isPlain={isHome} />
        {!isApp && <BrowserBar />}
        <div
          class="stage"
          ref={(element) => {
            // This runs again on later renders. Appending a connected stage anew would move it,
            // and frames inside it would reload.
            if (element && !stage.isConnected) element.append(stage);
          }}
        />
        <div class="home-bar" />
        {isHome && <Home />}
        {!isApp && !isOpen.value && <Chat />}
        <WeChatMenu />
        <Dialogs />
        <Notifications
          open={({ payload }) => {
            // A notification without a payload opens nothing. For others `tapPush` keeps the
            // payload if no page listens yet, and `takePush` delivers it later.
            if (payload === undefined) return;
            open();
            tapPush(payload);
          }}
        />
      </div>
      <i class="camera" />
    </div>
  );
}

const clock = new Intl.DateTimeFormat('zh-CN', { hour: 'numeric', minute: '2-digit' });
const calendar = new Intl.DateTimeFormat('zh-CN', { month: 'long', day: 'numeric', weekday: 'long' });

function StatusBar({ isPlain }: { isPlain: boolean }) {
  const { background, text, isShown } = statusBar.value;
  // The home screen shows the bar even when a page has hidden it.
  if (!isShown && !isPlain) return null;
  return (
    <button
      type="button"
      class={`status ${isPlain ? 'light' : text}`}
      style={{ background: isPlain ? 'none' : background }}
      aria-label="打开通知中心"
      onClick={() => {
        isAreaOpen.value = true;
      }}
    >
      <time>{clock.format(now.value)}</time>
      <Signs isOnline={isOnline.value} />
    </button>
  );
}

function Home() {
  return (
    <section class="home" aria-label="主屏幕">
      <time>{clock.format(now.value)}</time>
      <p>{calendar.format(now.value)}</p>
      <button type="button" onClick={open}>
        <AppIcon name="mall" />
        商城
      </button>
    </section>
  );
}
