import { signal } from '@preact/signals';
import { $_GET, downurl, followUrl, IsPC, isAppAround, isWxBrowser, stored, unlessSilent } from 'shell';
import { Banner, type Invitation } from '../banner';
import { askWeChat, findAppId } from '../follow-check';

const invitation = signal<Invitation | null>(null);
/** How long nobody is invited again who has closed the banner or fetched the app, in ms. */
const peace = 24 * 3600_000;

/** Invites every visitor of the site, unless the mall has nothing to invite him to. */
export function loadbox(): void {
  const last = Date.now() - Number(stored.text('loadDate') ?? 0);
  if (isAppAround() || (last > 0 && last < peace)) return;
  setTimeout(hideLoad, 30_000);
  if (isWxBrowser() && !IsPC() && followUrl) {
    const { iback, subscribe } = $_GET;
    if (iback === undefined && !stored.text('subscribe')) {
      checkFollowing().catch(unlessSilent);
      return;
    }
    if (subscribe) stored.set('subscribe', subscribe === '1' ? '1' : '0');
    if (stored.text('subscribe') === '0') {
      invitation.value = 'follow';
      return;
    }
  }
  if (downurl) invitation.value = 'download';
}

/** Who turns back from WeChat without an answer finds the page, and is not sent there again. */
async function checkFollowing(): Promise<void> {
  const appId = await findAppId();
  stored.set('subscribe', '0');
  const { tab } = $_GET;
  askWeChat(appId, `pubIndex.html?p=index1&iback=1${tab ? `&tab=${tab}` : ''}`);
}

function hideLoad(): void {
  invitation.value = null;
}

const rest = () => stored.set('loadDate', String(Date.now()));

function isubscribe(): void {
  stored.remove('loadDate');
  stored.set('subscribe', '1');
}

export const VisitorsBanner = () => (
  <Banner
    to={invitation.value}
    accept={() => (invitation.value === 'follow' ? isubscribe() : rest())}
    close={() => {
      rest();
      hideLoad();
    }}
  />
);
