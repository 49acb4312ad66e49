import { ask, askList, get_datetime, goTo, pop_init, type SignPanel, stored } from 'shell';
import { rebate } from '../../ui/balances/red-packets';
import { campaignDay } from '../../ui/daily-sign-in';
import { dayKey, isToday, markToday } from '../../ui/today';
import { type Advert, AdvertCard, inviteToSignIn } from '../daily-cards';
import { openCampaign } from '../sign-in-campaign';

/** The tab in front, and whether the page has started with it. */
export const front = { place: 0, isStart: true };

const advert = pop_init('daily', 0, () => close('1'), '今日活动');

/** Notes that the member has seen what the day had for him; `show_adv` 1: it was an advert. */
function close(show_adv: '0' | '1'): void {
  advert.hide();
  stored.set('show_adv', show_adv);
  markToday('advTime');
  stored.set('signIn_show_state', 'false');
}

let packets: Promise<void> | undefined;

/** The red packets that wait for a member come first. */
export function showPackets(): void {
  packets = rebate.getOne();
}

/** Waits until no other pop-up lies over the page. */
async function untilAlone(): Promise<void> {
  await packets;
  while (document.querySelector('.pop-up')) await new Promise((later) => setTimeout(later, 200));
}

/** Shows the day's advert until it has been closed. Where there is none, the second tab invites members to sign in. */
export async function set_signIn(): Promise<void> {
  await untilAlone();
  const [found] = await askList<Advert>('common/find_lbt_lm', { type: 5 });
  if (!found) return inviteOnSecondTab();
  if (isToday('advTime') && stored.text('show_adv') === '1') return;
  const follow = () => {
    close('1');
    goTo(found.url);
  };
  advert.show(<AdvertCard image={found.image} follow={follow} />);
}

async function inviteOnSecondTab(): Promise<void> {
  if (front.place !== 1) return;
  stored.set('show_adv', '0');
  const user = stored.record('phoneUser');
  if (!front.isStart || !user || Number(user.user_star) === 1) return;
  const settings = await ask<SignPanel | null>('common/find_sign');
  if (Number(settings?.is_sign) !== 1) return;

  const today = get_datetime().date1;
  if (stored.text('signIn_date') !== today) {
    stored.remove('signIn_show_state', 'signIn_state', 'signIninfo');
    stored.set('signIn_date', today);
  }
  const isDue = stored.text('signIn_show_state') !== 'false';
  const end = () => close('0');
  if (dayKey() === campaignDay) return openCampaign(isDue, end);
  if (isDue) await inviteToSignIn(end);
}
