import './offers.css';
import '../../ui/balances/red-packets.css';
import { computed, signal } from '@preact/signals';
import { ask, type Fields, goTo, phoneUser, pop_init, type SignPanel, stored } from 'shell';
import { refreshBalances, userInfo } from '../../ui/balances/figures';
import { rebateReceive } from '../../ui/balances/red-packets';
import { campaignDay, campaignNews } from '../../ui/daily-sign-in';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { dayKey, isToday, markToday } from '../../ui/today';
import { needed } from '../../ui/waiting/needed';
import { dividendText } from './figures';
import type { Dividend } from './records';
import { layout, tokenCount } from './state';

/** Commissions that wait until the member opens them. */
export const hasPackets = signal(false);

/** How the operator has set up signing in; none where the member has no part in it. */
export const panel = needed(async () => ({ own: await findSignIn() }));
const ownPanel = computed(() => panel.answer.value?.own);
export const hasSignIn = computed(() => Number(ownPanel.value?.is_sign) === 1);
/** Most members have some, so that there is room for them from the beginning. */
export const areOffersAwaited = computed(() => !panel.answer.value && !panel.isMissing.value);

export const hasDividend = computed(() => {
  const { option_start_time: start, option_end_time: end } = userInfo.answer.value ?? {};
  return Boolean(ownPanel.value && start && end && start < Date.now() && Date.now() < end);
});

export async function refreshOffers(): Promise<void> {
  const note = (isClickCollect: number) => {
    hasPackets.value = Boolean(isClickCollect);
  };
  await Promise.all([rebateReceive.find_data(note, refreshBalances), panel.ask()]);
}

async function findSignIn(): Promise<SignPanel | null> {
  // Who has just come signs in for nothing yet, and agents don't at all.
  if (layout.isForAgents || Number(phoneUser.value?.user_star) === 1) return null;
  const sent = await ask<SignPanel | null>('common/find_sign');
  // The day itself is the home page's to note: in the app this page is there before anybody has seen it.
  if (Number(sent?.is_sign) === 1 && !isToday('signInTime')) {
    stored.remove('signIn_show_state', 'signIn_state', 'signIninfo');
  }
  return sent;
}

/** Opens the packets. Whatever becomes of them, the page shows his balance. */
export const cashbalance_init = () => rebateReceive.cashbalance_init(refreshBalances);

/** What the pop-up says; empty while the mall is asked. */
const result = signal('');
const popUp = pop_init('centre-sign-in', 0, closeSign, '签到');

function closeSign(): void {
  popUp.hide();
  stored.set('signIn_show_state', 'false');
}

/** Signs the member in on a page of its own, or claims the dividend of his options here. */
export function setSign(mode?: 'option'): Promise<void> | void {
  if (mode) return claimDividend();
  if (dayKey() === campaignDay) return signIn();
  goTo('pubIndex?p=signIn');
}

const claimDividend = oneAtATime(async () => {
  result.value = '';
  popUp.show(<DividendCard />);
  const star_id = phoneUser.value?.user_star;
  const dividend = await orClose(claim<Dividend | null>('phone/option/user_option_info', { star_id }));
  result.value = dividendText(dividend ?? {});
  if (dividend?.optionToken) await tokenCount.ask();
});

/** What is due today the mall gives once. */
const claim = <Answer,>(path: string, fields: Fields = {}) =>
  sendOnce<Answer>(path, fields, { wish: dayKey(), canRepeat: true });

const signIn = oneAtATime(async () => {
  result.value = '';
  popUp.show(<CampaignCard />);
  stored.set('signIn_show_state', 'true');
  result.value = campaignNews(await orClose(claim<number | string>('phone/user/sign')));
  stored.set('signIn_state', 'true');
  stored.set('signIninfo', '今天您已经签到过，请明天再来!');
  markToday('signInTime');
});

/** A card without a result would keep the member waiting. He may have been given something all the same. */
function orClose<T>(answer: Promise<T>): Promise<T> {
  answer.catch(closeSign).finally(refreshBalances);
  return answer;
}

const DividendCard = () => (
  <div class="red-packet">
    <h2>期权分红</h2>
    <p role="status">{result.value || '领取中...'}</p>
    <button type="button" class="packet-coin" aria-label="收下" disabled={!result.value} onClick={closeSign}>
      <span aria-hidden>{result.value ? '收' : '…'}</span>
    </button>
  </div>
);

/** The operator has designed it, and changes its pictures without changing their addresses. */
function CampaignCard() {
  if (!ownPanel.value) return null;
  const { signbg_front, signbg_back, sign_style, midurl, midpic } = ownPanel.value;
  const fresh = (picture: string) => `${picture}?${dayKey()}`;
  const follow = () => {
    closeSign();
    goTo(midurl);
  };
  return (
    <div class="campaign" style={sign_style}>
      <img src={fresh(result.value ? signbg_back : signbg_front)} alt="" />
      <p role="status">{result}</p>
      {result.value && midurl && midpic && (
        <button type="button" aria-label="查看活动" onClick={follow}>
          <img src={fresh(midpic)} alt="" />
        </button>
      )}
    </div>
  );
}
