import './markup.css';
import { useSignal } from '@preact/signals';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { goTo, library, Retry } from 'shell';

type Cleaner = typeof import('../../libraries/markup').sanitised;
let cleaner: Cleaner | undefined;

/** A page that is made of markup waits for this as well, so that what stands below doesn't move when it is drawn. */
export async function loadMarkup(): Promise<Cleaner> {
  cleaner ??= (await library<typeof import('../../libraries/markup')>('markup')).sanitised;
  return cleaner;
}

/**
 * Text that is meant as markup: product details, articles. It is cleaned before it is shown; links open as pages do.
 * `pictures` says what its pictures are of, for those that don't say so themselves.
 */
export function Markup({
  html,
  pictures = '',
  class: kind = '',
}: {
  html: string;
  pictures?: string;
  class?: string;
}) {
  const clean = useSignal(cleaner && html ? cleaner(html) : '');
  const hasFailed = useSignal(false);
  const box = useRef<HTMLDivElement>(null);

  const draw = async () => {
    hasFailed.value = false;
    try {
      clean.value = (await loadMarkup())(html);
    } catch {
      hasFailed.value = true;
    }
  };
  useEffect(() => {
    if (html) draw();
  }, [html]);
  useLayoutEffect(() => {
    if (box.current) complete(box.current, pictures);
  }, [clean.value]);

  if (hasFailed.value) return <Retry again={draw} />;
  return <div class={`markup ${kind}`} ref={box} dangerouslySetInnerHTML={{ __html: clean.value }} />;
}

/** Gives the markup what a phone needs and its writer did not think of. */
function complete(box: HTMLElement, pictures: string): void {
  // Headings are chosen by their size. Who listens to them hears which one belongs to which.
  let above: string[] = [];
  for (const heading of box.querySelectorAll('h1, h2, h3, h4, h5, h6')) {
    above = [...above.filter((tag) => tag < heading.tagName), heading.tagName];
    heading.setAttribute('aria-level', String(above.length + 1));
  }
  for (const picture of box.querySelectorAll<HTMLImageElement>('img:not([alt])')) picture.alt = pictures;
  keepRoom([...box.querySelectorAll('img')].filter(isWithoutRoom));
  for (const video of box.querySelectorAll('video')) completeVideo(video);
  for (const link of box.querySelectorAll('a')) link.onclick = (event) => openLink(event, link);
  for (const table of box.querySelectorAll('table')) {
    const scroller = document.createElement('div');
    scroller.className = 'wide-table';
    table.replaceWith(scroller);
    scroller.append(table);
  }
}

/** Whether a picture takes no room before it comes. Small ones stand in a line of text, which would jump. */
function isWithoutRoom(picture: HTMLImageElement): boolean {
  const { width } = picture.style;
  const isSmall = Number.parseFloat(width) < 100 && !width.endsWith('%');
  return !picture.complete && !isSmall && !picture.matches('[width][height]:not([width$="%"])');
}

/** Else all of them lie on one spot, and the browser asks for every one as soon as that is near. */
function keepRoom(pictures: HTMLImageElement[]): void {
  for (const [place, picture] of pictures.entries()) {
    const end = () => {
      picture.removeAttribute('data-awaited');
      // Many are strips of a long one, of the same height: what stands below them then stays where it is.
      const room = `${Math.max(picture.offsetHeight, 60)}px`;
      for (const next of pictures.slice(place + 1)) next.style.setProperty('--room', room);
    };
    picture.dataset.awaited = '';
    picture.addEventListener('load', end, { once: true });
    picture.addEventListener('error', end, { once: true });
  }
}

/** It plays within the page, also in the WeChat browser, and shows what it is of: the store draws its first second. */
function completeVideo(video: HTMLVideoElement): void {
  const address = video.src || video.querySelector('source')?.src;
  if (address && !video.poster) video.poster = `${address}?vframe/jpg/offset/1`;
  if (!video.autoplay) video.controls = true;
  for (const name of ['playsinline', 'webkit-playsinline', 'x5-playsinline'])
    video.setAttribute(name, 'true');
}

/** It leads where the same link anywhere else in the mall leads. */
function openLink(event: Event, link: HTMLAnchorElement): void {
  event.preventDefault();
  goTo(link.getAttribute('href') ?? '');
}
