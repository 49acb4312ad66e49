import './daily-cards.css';
import { getUserInfo, goTo, pop_init, stored } from 'shell';
import { signInReward, streakOf } from '../ui/daily-sign-in';

export interface Advert {
  image: string;
  url: string;
}

export const AdvertCard = ({ image, follow }: { image: string; follow: () => void }) => (
  <button type="button" class="daily-advert" aria-label="查看活动" onClick={follow}>
    <img src={image} alt="" />
  </button>
);

/** Invites a member to sign in for the red packets of today. Resolves with whether he has done so already. */
export async function inviteToSignIn(close: () => void): Promise<boolean> {
  // A session that has ended is no reason to take a shopper away from the shop.
  stored.set('noJump', '1');
  const { days, isDone } = streakOf(await getUserInfo());
  const follow = () => {
    close();
    goTo('pubIndex?p=signIn');
  };
  const invitation = <SignInInvitation reward={signInReward(days + 1)} follow={follow} />;
  if (!isDone) pop_init('daily', 0, close, '每日签到').show(invitation);
  return isDone;
}

const SignInInvitation = ({ reward, follow }: { reward: number; follow: () => void }) => (
  <button type="button" class="red-packet" onClick={follow}>
    <span class="invitation-offer">
      签到即可获得
      <span class="packet-amount">
        {reward}
        <small>红包</small>
      </span>
    </span>
    <span class="packet-coin" aria-hidden>
      签
    </span>
    <span class="packet-note">连续签到可获得更多红包奖励</span>
  </button>
);
