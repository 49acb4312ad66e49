/*
 * Asks the mall whether a share earns a reward, shows it in a pop-up and claims it at a tap.
 * `share_state` fills `shareData`, which the pop-up and `leadOn` read later, and `state` decides
 * what a tap on the one button does: claim, nothing, or move on.
 */
import { signal } from '@preact/signals';
import { pageAddress } from '../addresses/page-address';
import { IsPC, isApp, isWxBrowser } from '../environment';
import { phoneUser } from '../member/session';
import { goTo } from '../navigation/navigation';
import { pop_init } from '../screen/pop-up';
import type { SignPanel } from '../server/records';
import { ignoreRefusal } from '../server/refusal';
import { ask, send } from '../server/requests';
import { randomString } from '../values/text';
import type { ShareType } from './share';

const shareData = signal<SignPanel | null>(null);
const state = signal<'unclaimed' | 'sending' | 'claimed'>('unclaimed');
const box = pop_init('sharebox', false, undefined, '分享奖励');

/** Offers a member the reward for a share that he has completed. */
export async function share_state(shareType: ShareType): Promise<void> {
  if (!phoneUser.value) return;
  try {
    const reward = await ask<SignPanel | null>('common/find_sign', { type: 2 });
    // A missing reward gives NaN here and ends the matter, as any flag but 1 does.
    if (Number(reward?.is_sign) !== 1) return;
    shareData.value = reward;
    // Awaited, so that a failure in there also reaches the catch below.
    await sharebox_init(shareType);
  } catch (reason) {
    ignoreRefusal(reason);
  }
}

/** Shows the reward, unless the member has had one for this page. */
async function sharebox_init(shareType: ShareType): Promise<void> {
  const shareUrl = rewardKey(pageAddress());
  if (await ask('phone/shareRecord/findUserShare', { shareUrl })) return;
  box.show(<Reward claim={() => addShareIntegral(shareUrl, shareType)} />);
  // One text holds the styles of three parts, split at `*` and matched by position: `a**c` styles
  // the section and the button and leaves `.close` as it is.
  const styles = shareData.value?.sign_style?.split('*') ?? [];
  for (const [place, part] of ['section', '.close', '.share-reward'].entries()) {
    const element = document.querySelector<HTMLElement>(`#sharebox ${part}`);
    if (element && styles[place]) element.style.cssText = styles[place];
  }
}

/** The page that was shared, without what only says how the member came to it. */
function rewardKey(address: string): string {
  // `/x/goods.html?id=5&from=app&p=2#top` becomes `goods.html?id=5`. A name must match whole, so
  // `page=2` stays; empty pieces go, and with nothing kept there is no `?`.
  const [path = '', query = ''] = address.replace(/#.*$/, '').split('?');
  const passing = /^(user_referee|from|p|key)?(=|$)/;
  const kept = query.split('&').filter((piece) => !passing.test(piece));
  return [path.replace(/^.*\//, ''), kept.join('&')].filter(Boolean).join('?');
}

/**
 * The first match wins, so the order matters; 2 is what remains.
 */
const platformType = () => (IsPC() ? 1 : isApp() ? 5 : isWxBrowser() ? 3 : 2);

async function addShareIntegral(shareUrl: string, shareType: ShareType): Promise<void> {
  // After a successful claim the same button closes the box; while a claim is under way further
  // taps do nothing.
  if (state.value === 'claimed') return leadOn();
  if (state.value === 'sending') return;
  state.value = 'sending';
  try {
    await send('phone/shareRecord/addShareIntegral', {
      shareUrl,
      platformType: platformType(),
      shareType,
      // A browser may send it again by itself, and would hear that he has had it already.
      idempotency_key: randomString(),
    });
    state.value = 'claimed';
  } catch (reason) {
    // He learns why, and can try again.
    state.value = 'unclaimed';
    throw reason;
  }
}

function leadOn(): void {
  box.hide();
  const { ismidurl, midurl, mid_start_time: start, mid_end_time: end } = shareData.value ?? {};
  const now = Date.now();
  if (!Number(ismidurl) || !midurl) return;
  // The period counts only if both ends are given, in ms like `Date.now()`. With 1000 and 2000, a
  // tap at 1500 leads on and one at 2500 just closes the box; with an end missing or 0 it leads on
  // at any time.
  if (!Number(start) || !Number(end) || (Number(start) <= now && now <= Number(end))) goTo(midurl);
}

/**
 * Reads the signals while rendering, so picture and label change by themselves once `state` is
 * `claimed`.
 */
function Reward({ claim }: { claim: () => void }) {
  const isClaimed = state.value === 'claimed';
  return (
    <>
      <img src={isClaimed ? shareData.value?.signbg_back : shareData.value?.signbg_front} alt="" />
      <button
        type="button"
        class="share-reward"
        aria-label={isClaimed ? '好的' : '领取分享奖励'}
        onClick={claim}
      />
    </>
  );
}
