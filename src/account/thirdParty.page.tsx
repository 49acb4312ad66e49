import { useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import {
  $_GET,
  articleRelay,
  decoded,
  goTo,
  handOver,
  isApp,
  isAppAround,
  keyUrls,
  mydomain,
  Nothing,
  noAnswer,
  openPage,
  pageTitle,
  ready,
  replaceable,
  show,
  siteTitles,
  turnBack,
} from 'shell';
import { type Runtime, withRuntime } from '../platform/runtime';
import { remembered } from '../ui/remembered';
import { Awaited, needed } from '../ui/waiting/needed';
import { readable, siteAt } from './thirdParty/site';
import { frameName } from './within-mall';

const site = siteAt(decoded($_GET.extraPageUrl), {
  sites: keyUrls,
  titles: siteTitles,
  open: [new URL(mydomain).host, articleRelay],
});

/** How many pages the history had when this one was opened. Since then the framed page may have added some. */
const lengthAtOpen = remembered('length', history.length);

const patience = 15_000;

const article = needed(async () => {
  const scheme = location.protocol === 'http:' ? 'http:' : 'https:';
  const address = site?.address ?? '';
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  try {
    // It is no server of the mall's: neither session nor edition goes there.
    const answer = await fetch(`${scheme}//${articleRelay}/${address}`, { signal: waiting.signal });
    if (answer.ok) return readable(await answer.text(), address);
  } catch {
    // The same as an answer that brings no article.
  } finally {
    clearTimeout(timer);
  }
  throw noAnswer();
});

ready(() => {
  // A page of ours needs no frame, and no session handed to it.
  if (site && new URL(site.address).origin === location.origin) return goTo(site.address, 'replace');
  if (site?.title) pageTitle.value = site.title;
  show(<Viewer />);
  if (site?.isWeChat) article.ask();
});

/** Leads to where the member was, however far the framed page has moved. */
replaceable.back = () =>
  turnBack(() => {
    if (isApp() && lengthAtOpen.value === 1) withRuntime(closeView);
    else if (!isApp() && (!document.referrer || lengthAtOpen.value === 1)) goTo('index');
    // Where the browser tells this page's own steps from those of the frame, it knows the way better.
    else if (!isApp() && window.navigation?.canGoBack) window.navigation.back();
    else history.go(lengthAtOpen.value - history.length - 1);
  });

function closeView(runtime: Runtime): void {
  const { own, launch } = runtime.views;
  runtime.setStatusBar('#FFFFFF', 'dark');
  if (own.key === launch.key) openPage('index.html', 'replace');
  else own.close();
}

const Viewer = () => (
  <div class="still-screen third-party">
    {site && !site.isOwn && <Host name={site.host} />}
    <div class="shown-page">
      <Content />
    </div>
    <BackControl />
  </div>
);

/** Tells whose page it is, which the address above it doesn't. */
const Host = ({ name }: { name: string }) => (
  <p class="host">
    网页由
    <b>
      <bdi dir="ltr">{name}</bdi>
    </b>
    提供
  </p>
);

/** What a stranger's page opens beside itself would lie over the whole app, where nothing tells whose it is. */
const staysInFrame = isAppAround() && !site?.isOwn;

/** Everything that a page may do in a frame of its own, but for taking the place of the shop around it. */
const permissions = [
  'allow-scripts allow-same-origin allow-forms allow-modals allow-downloads',
  ...(staysInFrame ? [] : ['allow-popups allow-popups-to-escape-sandbox']),
].join(' ');

function Content() {
  if (!site) return <Nothing picture="link">无法打开该链接</Nothing>;
  if (!site.isWeChat) {
    return (
      <iframe
        name={frameName}
        title={site.title ?? '外部网页'}
        src={handOver(site.address)}
        sandbox={permissions}
        // The operator's sites look for shops nearby, and read the codes of orders.
        allow={site.isOwn ? 'camera; geolocation' : ''}
        allowFullScreen={!staysInFrame}
      />
    );
  }
  if (!article.answer.value) return <Awaited of={article} name="文章" />;
  // Whatever it holds, it runs no script and reads nothing of the shop.
  return <iframe title="文章" srcdoc={article.answer.value} sandbox="" />;
}

/** Floats over the page, which has no bar. Where it is in the way, a finger takes it elsewhere. */
function BackControl() {
  const place = useSignal<{ left?: string; top?: string }>({});
  const drag = useRef<{ x: number; y: number; isMoving: boolean } | null>(null);

  const hold = (event: PointerEvent & { currentTarget: HTMLElement }) => {
    const { left, top } = event.currentTarget.getBoundingClientRect();
    drag.current = { x: event.clientX - left, y: event.clientY - top, isMoving: false };
    // Over the frame, its page would take the finger's movements.
    event.currentTarget.setPointerCapture(event.pointerId);
  };
  const move = ({
    buttons,
    clientX,
    clientY,
    currentTarget,
  }: PointerEvent & { currentTarget: HTMLElement }) => {
    const held = drag.current;
    if (!held || !buttons) return;
    const { left, top, width, height } = currentTarget.getBoundingClientRect();
    const [x, y] = [clientX - held.x, clientY - held.y];
    held.isMoving ||= Math.hypot(x - left, y - top) > 6;
    if (!held.isMoving) return;
    const within = (at: number, size: number, room: number) => `${Math.min(Math.max(at, 0), room - size)}px`;
    place.value = { left: within(x, width, innerWidth), top: within(y, height, innerHeight) };
  };
  const tap = () => {
    const wasMoved = drag.current?.isMoving;
    drag.current = null;
    if (!wasMoved) replaceable.back();
  };

  return (
    <button
      type="button"
      class={`float-back ${site?.isOwn ? 'home' : ''}`}
      aria-label={site?.isOwn ? '返回商城' : '返回'}
      style={place.value}
      onPointerDown={hold}
      onPointerMove={move}
      onClick={tap}
    />
  );
}
