import { signal } from '@preact/signals';
import { askList, goTo, invitesToSignIn, offer, pop_init, stored, unlessSilent } from 'shell';
import { rebate } from '../ui/balances/red-packets';
import { campaignDay } from '../ui/daily-sign-in';
import { dayKey, isToday, markToday } from '../ui/today';
import { type Advert, AdvertCard, inviteToSignIn } from './daily-cards';
import { openCampaign } from './sign-in-campaign';

/** Whether the home page shows the tab that it starts with; the page keeps it up to date. */
export const onStartTab = signal(true);

/** Each tab starts the pop-ups, however quickly one turns the tabs. */
let isStarting = false;

/**
 * The home page's daily pop-ups: an advert, then the invitation to sign in, each until the member has seen it that day;
 * after them the red packets that wait for him. Each start goes through what is left of the day.
 */
export const signIn = {
  init: () => {
    if (isStarting) return;
    isStarting = true;
    next()
      .catch(unlessSilent)
      .finally(() => {
        isStarting = false;
      });
  },
};

// In the app the shell starts them, when it has looked for an update and whenever it shows the home page again.
offer({ 'signIn.init': signIn.init });

/** The advert comes in it first. The invitations are shown under the same id, so that it closes them, too. */
const popUp = pop_init('daily', 0, advClose, '今日活动');

async function next(): Promise<void> {
  if (!isToday('advTime')) await adv_init();
  else if (!isToday('signInTime')) await signIn_init();
  else await rebate.getOne();
}

async function adv_init(): Promise<void> {
  const [adv] = await askList<Advert>('common/find_lbt_lm', { type: 5 });
  if (!adv || isToday('advTime')) return signIn_init();
  const follow = () => {
    advClose();
    goTo(adv.url);
  };
  popUp.show(<AdvertCard image={adv.image} follow={follow} />);
}

function advClose(): void {
  popUp.hide();
  stored.set('signIn_show_state', 'false');
  markToday('advTime');
  signIn_init().catch(unlessSilent);
}

/** Invites a member who has not signed in today; others go on to their red packets. */
async function signIn_init(): Promise<void> {
  const user = stored.record('phoneUser');
  if (!onStartTab.value) return rebate.getOne();
  if (!user) return;
  if (Number(user.user_star) === 1) return rebate.getOne();
  if (!invitesToSignIn) return;
  if (!isToday('signInTime')) {
    stored.remove('signIn_show_state', 'signIn_state', 'signIninfo');
  }
  const isDue = /^(true)?$/i.test(stored.text('signIn_show_state') ?? '');
  if (dayKey() === campaignDay) return openCampaign(isDue, endInvitation);
  if (!isDue) return rebate.getOne();
  if (await inviteToSignIn(endInvitation)) return endInvitation();
}

/** Goes on to the red packets once he has signed in or closed the invitation. */
function endInvitation(): Promise<void> {
  popUp.hide();
  stored.set('signIn_show_state', 'false');
  markToday('signInTime');
  return rebate.getOne();
}
