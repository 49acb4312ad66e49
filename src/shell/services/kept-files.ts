import { packageFolder } from '../addresses/page-address';
import { isApp } from '../environment';

/** Written in by the build: whether this site's files stay in the browser, so that the next page comes at once. */
declare const KEEPS_FILES: boolean;

/** How long after its last file a page is at rest, in ms. */
const pause = 1500;

/** Once the page has come to rest, it lets a worker answer for the package's files from then on. The app has them. */
export function keepFiles(): void {
  if (!KEEPS_FILES || isApp() || !navigator.serviceWorker) return;
  const begin = () => setTimeout(() => register(navigator.serviceWorker).catch(() => undefined), pause);
  if (document.readyState === 'complete') begin();
  else window.addEventListener('load', begin);
}

/** Without room or leave for it, everything comes from the site, as in browsers that have no workers. */
async function register(workers: ServiceWorkerContainer): Promise<void> {
  await workers.register(`${packageFolder}worker.js`);
  const { active } = await workers.ready;
  const loaded = [...performance.getEntriesByType('navigation'), ...performance.getEntriesByType('resource')];
  active?.postMessage(loaded.map(({ name }) => name).filter((name) => name.startsWith(packageFolder)));
}
