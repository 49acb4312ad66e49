import './daily-cards.css';

export interface Advert {
  image: string;
  url: string;
}

export const AdvertCard = ({ image, follow }: { image: string; follow: () => void }) => (
  <button type="button" class="daily-advert" aria-label="查看活动" onClick={follow}>
    <img src={image} alt="" />
  </button>
);

/** Invites a member to sign in for the red packets of today. */
export const SignInInvitation = ({ reward, follow }: { reward: number; follow: () => void }) => (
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
