import './reward.css';
import { signal } from '@preact/signals';
import {
  $_GET,
  ask,
  askList,
  assetFolder,
  getUserInfo,
  ignoreRefusal,
  phoneUser,
  pop_init,
  stored,
  toast,
  tooFast,
} from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import { outcome } from '../../ui/outcome';
import { Markup } from '../../ui/texts/markup';
import { findRules } from '../../ui/texts/rules';
import { needed } from '../../ui/waiting/needed';
import { id } from './about';

/** What reading an article brings: red packets and contribution. */
interface Reward {
  myIntegral: number;
  myContribute: number;
}

type State = 'reading' | 'due' | 'received';

const state = signal<State>('reading');
/** The ring around the badge fills in six steps, from the first time that the member scrolls. */
const step = signal(-1);
const stepTime = 5000;

const received = () =>
  askList<{ integral?: number; contribute?: number }>('phone/viewRewardRecord/selectViewReward', {
    objId: id,
  });

const viewReward = needed(async (): Promise<Reward> => {
  const had = await received();
  const [setting] = await askList<Partial<Reward>>('viewReward/select');
  if (had.length) state.value = 'received';
  const last = (amounts: unknown[]) => amounts.map(Number).filter(Boolean).pop() ?? 0;
  const own = {
    myIntegral: last(had.map(({ integral }) => integral)),
    myContribute: last(had.map(({ contribute }) => contribute)),
  };
  if (own.myIntegral || own.myContribute) return own;
  return { myIntegral: Number(setting?.myIntegral) || 0, myContribute: Number(setting?.myContribute) || 0 };
});

const isSome = ({ myIntegral, myContribute }: Reward) => myIntegral !== 0 || myContribute !== 0;

/** Shows what the article brings. */
export async function rbox_init(): Promise<void> {
  if (viewReward.answer.value) return;
  await viewReward.ask();
  const words = viewReward.refusal.value;
  // Who reads an article hasn't asked for it.
  if (words && words !== tooFast && !viewReward.answer.value) toast(words, 1000);
}

/** Whenever the answer has come: begins to count the time once the member reads on. */
viewReward.answer.subscribe((reward) => {
  if (!reward || !isSome(reward) || state.value !== 'reading') return;
  window.addEventListener('scroll', set_rbox, { once: true, passive: true });
  // A short article is read without scrolling. The rest of the page comes a little later.
  setTimeout(() => {
    if (document.documentElement.scrollHeight <= window.innerHeight + 1) set_rbox();
  }, 2000);
});

function set_rbox(): void {
  if (step.value >= 0) return;
  step.value = 0;
  const timer = setInterval(() => {
    step.value += 1;
    if (step.value < 6) return;
    clearInterval(timer);
    claim();
  }, stepTime);
}

/** The mall gives the reward once. After a refusal or without an answer it is asked whether it has. */
const claim = oneAtATime(async () => {
  state.value = 'due';
  // Who has signed out while he was reading is not sent to sign in for it.
  if (!phoneUser.value) return;
  const { user_referee } = $_GET;
  const claiming = ask('phone/viewRewardRecord/getViewReward', { obj_id: id, user_referee });
  await outcome(claiming, { find: async () => (await received()).length > 0 });
  state.value = 'received';
  getUserInfo().catch(ignoreRefusal);
});

const popUp = pop_init('r_ready', false, undefined, '恭喜您获得');

async function showReward({ myIntegral, myContribute }: Reward): Promise<void> {
  const rules = stored.list('ruleDict') ?? [];
  const rule = (rules[2] ?? (await findRules().catch(() => []))[2])?.comment;
  popUp.show(
    <div class="reward-won">
      <img src={`${assetFolder}icons/red-envelope.svg`} alt="" />
      <h2>恭喜您获得</h2>
      <p class="amounts">
        {myIntegral !== 0 && (
          <span>
            <b>{myIntegral}</b>红包
          </span>
        )}
        {myContribute !== 0 && (
          <span>
            <b>{myContribute}</b>贡献度
          </span>
        )}
      </p>
      {rule && <Markup html={rule} />}
    </div>,
  );
}

const labels: Record<State, string> = { reading: '阅读奖励', due: '领取奖励', received: '已领取' };

export function RewardBadge() {
  if (!phoneUser.value) return null;
  const reward = viewReward.answer.value;
  if (!reward && viewReward.isMissing.value) return <MissingBadge />;
  if (!reward || !isSome(reward)) return null;
  const isReceived = state.value === 'received';
  return (
    <button
      type="button"
      class={`reward-badge ${state.value}`}
      disabled={state.value === 'reading' || claim.isBusy.value}
      onClick={() => (isReceived ? showReward(reward) : claim())}
    >
      <svg viewBox="0 0 56 56" aria-hidden="true">
        <circle cx="28" cy="28" r="25" />
        <circle
          class="ring"
          cx="28"
          cy="28"
          r="25"
          pathLength="6"
          style={{ strokeDashoffset: isReceived ? 0 : 6 - Math.min(step.value + 1, 6) }}
        />
      </svg>
      <img src={`${assetFolder}icons/${isReceived ? 'wrapped-gift' : 'red-envelope'}.svg`} alt="" />
      <span>{labels[state.value]}</span>
    </button>
  );
}

const MissingBadge = () => (
  <button type="button" class="reward-badge" aria-label="重新加载阅读奖励" onClick={rbox_init}>
    <img src={`${assetFolder}icons/red-envelope.svg`} alt="" />
    <span>重新加载</span>
  </button>
);
