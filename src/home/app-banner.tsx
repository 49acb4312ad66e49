import { signal } from '@preact/signals';
import {
  $_GET,
  followCheckHost,
  IsPC,
  isAppAround,
  isWxBrowser,
  phoneUser,
  stored,
  unlessSilent,
} from 'shell';
import { isToday, markToday } from '../ui/today';
import { Banner, type Invitation } from './banner';
import { askWeChat, findAppId } from './follow-check';

/** What the banner at the top of the page invites a visitor to; none while it is folded away. */
const invitation = signal<Invitation | null>(null);

/** Invites to the app, or to the operator's WeChat account whoever is known not to follow it. */
export function loadbox(): void {
  if (isAppAround() || isToday('loadbox_date')) return;
  setTimeout(() => hideLoad(true), 30_000);
  if (!isWxBrowser() || IsPC()) {
    invitation.value = 'download';
    return;
  }
  const { iback, subscribe } = $_GET;
  if (iback === undefined && !stored.text('subscribe') && phoneUser.value) {
    checkFollowing().catch(unlessSilent);
    return;
  }
  if (subscribe) stored.set('subscribe', subscribe === '1' ? '1' : '0');
  invitation.value = stored.text('subscribe') === '0' ? 'follow' : 'download';
}

async function checkFollowing(): Promise<void> {
  const appId = await findAppId();
  if (location.host === followCheckHost) askWeChat(appId, 'index.html?iback=1', 'replace');
}

/** Folds the banner away: for the rest of the day when the visitor did it, else until the page is opened again. */
function hideLoad(state?: boolean): void {
  if (!state) markToday('loadbox_date');
  invitation.value = null;
}

function isubscribe(): void {
  stored.remove('loadbox_date');
  stored.set('subscribe', '1');
}

export const AppBanner = () => (
  <Banner
    to={invitation.value}
    accept={() => (invitation.value === 'follow' ? isubscribe() : hideLoad())}
    close={() => hideLoad()}
  />
);
