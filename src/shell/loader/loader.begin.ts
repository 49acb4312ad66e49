import { digestIn, insertPart, type Part, secondAddress, storeOf } from './part';

/** How long a visitor waits for the page's scripts before he can try again. They still count when they come later. */
const patience = setTimeout(offerReload, 15_000);

/** Puts all parts into the page, and lets the shell begin when they are there. */
export async function insert(parts: Part[]): Promise<void> {
  const come = await Promise.all(parts.map(insertPart));
  return begin(
    parts,
    parts.filter((_, place) => !come[place]),
  );
}

/** Lets the shell begin. What is missing is fetched by its other address first: a page has all of its parts, or none. */
export async function begin(parts: Part[], missing: Part[]): Promise<void> {
  // With it comes what follows it: a page's script has failed without the shell, and its style lies over the shared one.
  const again = parts.filter((part, place) =>
    missing.some((one) => one.isStyle === part.isStyle && parts.indexOf(one) <= place),
  );
  const come = again.map((part) => insertPart({ ...part, address: secondAddress(part.address) }));
  const isWhole = (await Promise.all(come)).every(Boolean);
  if (!isWhole) return loadAnew(again);
  clearTimeout(patience);
  const shell = (window as { Shell?: { begin(): void } }).Shell;
  if (shell) shell.begin();
  else offerReload();
}

/** The site may have a newer document, whose parts are there. Then nothing that is kept may stand before it. */
async function loadAnew(missing: Part[]): Promise<void> {
  const isThere = await fetch(location.pathname, { cache: 'reload' }).then(
    ({ ok }) => ok,
    () => false,
  );
  if (!isThere) return offerReload();
  await Promise.race([forget(missing).catch(() => undefined), new Promise((end) => setTimeout(end, 1000))]);
  if (performance.navigation.type === PerformanceNavigation.TYPE_RELOAD) offerReload();
  else location.reload();
}

async function forget(parts: Part[]): Promise<void> {
  const worker = navigator.serviceWorker?.controller;
  if (!worker) return;
  const folder = new URL('.', worker.scriptURL).href;
  const kept = await caches.open(storeOf(folder));
  const addresses = parts.map(({ address }) => folder + digestIn(address));
  await Promise.all([location.origin + location.pathname, ...addresses].map((key) => kept.delete(key)));
}

function offerReload(): void {
  if (document.readyState === 'loading')
    return document.addEventListener('DOMContentLoaded', offerReload, { once: true });
  const placeholder = document.querySelector('#page.loading');
  if (!placeholder) return;
  placeholder.className = 'loading failed';
  placeholder.innerHTML = `<div class="nothing">
    <i class="picture electric-plug"></i>
    <h2>加载失败</h2>
    <p>请检查网络后再试</p>
    <button class="button">重新加载</button>
  </div>`;
  const [button] = placeholder.getElementsByTagName('button');
  if (button) button.onclick = () => location.reload();
}
