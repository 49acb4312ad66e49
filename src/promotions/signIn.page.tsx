/*
 * Signs the member in for the day as soon as his standing is known, and shows the streak, the
 * month's red packets and a week of rewards. `standing` is the one source for the card: it is
 * fetched, and its answer sets off `doSign`, which sends the sign-in and writes the new standing
 * back into the same signal. That write sets off `doSign` once more, which stops because the day
 * is done. The button leads to the same `doSign`, for guests and for when the automatic attempt
 * failed.
 */
import '../ui/over/round-back.css';
import { signal } from '@preact/signals';
import {
  asMember,
  BackButton,
  dcmAdd,
  getUserInfo,
  inYuan,
  isOldSession,
  pageTitle,
  patchPhoneUser,
  phoneUser,
  ready,
  send,
  show,
  stored,
  takePending,
  type UserRecord,
  WhiteStatusBar,
  whenShown,
} from 'shell';
import { firstShown, monthCycle, signInReward, streakOf } from '../ui/daily-sign-in';
import { PullDown } from '../ui/lists/pull-down';
import { pageModules } from '../ui/modules/page-modules';
import { oneAtATime } from '../ui/one-at-a-time';
import { outcome } from '../ui/outcome';
import { Awaited, needed } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';

/** What the operator has arranged below the card. */
const modules = pageModules(2);

/** Where the member stands: his streak, today's part in it, and the red packets that this month has brought. */
interface Standing {
  days: number;
  isDone: boolean;
  total: number;
  /** The day with which the week that the page shows begins. */
  first: number;
}

/** A guest sees what signing in would bring him. */
const guests: Standing = { days: 0, isDone: false, total: 0, first: 1 };

/**
 * Guests get a fixed standing instead of a failure, so the card can be shown to them as well.
 */
const standing = needed(async (): Promise<Standing> => {
  if (!phoneUser.value) return guests;
  stored.set('monthCycle', monthCycle());
  const record: (UserRecord & { month_sign_integral?: number }) | null = await getUserInfo().catch(
    (reason) => {
      // An expired session is treated like a guest. Any other failure is thrown on, so that the
      // page can offer to try again.
      if (isOldSession(reason)) return null;
      throw reason;
    },
  );
  if (!record) return guests;
  const streak = streakOf(record);
  // A record without the month's sum counts as 0, and fractions are cut off.
  const total = Math.floor(Number(record.month_sign_integral ?? 0));
  return { ...streak, total, first: firstShown(streak.days) };
});

pageTitle.value = '签到得红包，红包可在购物时抵扣';

ready(() => {
  takePending();
  show(<SignInPage />);
  modules.ask();
  // Whoever opens the page has come to sign in, so it does so for him.
  standing.answer.subscribe((now) => now && phoneUser.value && doSign());
  // The subscription above runs at once with whatever is there, hence its test of `now`. The
  // answer to this question, and to those asked when the page is shown again, passes through it
  // too and may sign the member in.
  standing.ask();
  whenShown(standing.ask);
});

const doSign = oneAtATime(async () => {
  const before = standing.answer.value;
  // Without this the write to `standing` below would set off another sign-in through the
  // subscription.
  if (!before || before.isDone) return;
  const sign = async () => {
    await send('phone/user/sign');
    // The reward is that of the new day: after a streak of 4 it is the reward for day 5 that is
    // added to the total.
    const days = before.days + 1;
    const total = dcmAdd(before.total, signInReward(days));
    standing.answer.value = { ...before, days, total, isDone: true };
    // The member's record in the shell is brought up to date too, as the new standing was worked
    // out here and not fetched.
    patchPhoneUser({ consecut_check_days: days, signdate: Date.now() });
  };
  // Answers from a fresh standing whether the day is done, for when sending gave no clear outcome.
  const isDone = async () => {
    await standing.ask();
    return standing.answer.value?.isDone;
  };
  await outcome(sign(), { find: isDone });
});

const isScrolled = signal(false);
/**
 * A failed refresh doesn't count as missing while an earlier standing is there, so the card stays
 * in place.
 */
const isMissing = () => standing.isMissing.value && !standing.answer.value;

const SignInPage = () => (
  <div class="still-screen sign-in">
    <BackButton always class={`round-back ${isScrolled.value || isMissing() ? '' : 'light'}`} />
    <PullDown
      refresh={standing.ask}
      onScroll={(top) => {
        // From 110 px down the back button loses its light look. It also does so when the standing
        // is missing.
        isScrolled.value = top >= 110;
      }}
    >
      <div class="ground" style={{ background: modules.background.value }}>
        <h1 class="page-name">每日签到</h1>
        {isMissing() ? (
          <>
            <WhiteStatusBar />
            <Awaited of={standing} name="签到" />
          </>
        ) : (
          <>
            <Card />
            {standing.answer.value && <modules.View />}
          </>
        )}
      </div>
    </PullDown>
  </div>
);

function Card() {
  const now = standing.answer.value;
  if (!now)
    return (
      <section class="sign-card waiting">
        <Outlines />
      </section>
    );
  // `days` already includes today once `isDone` is set. So `days + 1` is the next sign-in to come
  // in both cases, and `days` is the one whose reward has just been received.
  const { days, isDone, total } = now;
  return (
    <section class="sign-card">
      <p>本月签到红包</p>
      <p class="total">
        <small>￥</small>
        {inYuan(total)}
      </p>
      <p class="streak">
        已连续签到<b>{days}</b>天
      </p>
      <div class="panel">
        <Week {...now} />
        <p class="offer">
          {isDone ? '下次签到即可获得' : '签到即可获得'}
          <b>{signInReward(days + 1)}</b>元红包，红包可在购物时抵扣
        </p>
        <button
          type="button"
          class="button wide"
          disabled={isDone || doSign.isBusy.value}
          onClick={() => asMember({ name: 'doSign' }, doSign)}
        >
          {isDone ? '已签' : '签到'}
        </button>
        <p class="got" role="status">
          {isDone && `已经获得${signInReward(days)}元红包`}
        </p>
      </div>
    </section>
  );
}

const week = [0, 1, 2, 3, 4, 5, 6];

/** Seven days of the streak, with what today, the fifth and the last of them bring. */
function Week({ days, first }: Standing) {
  // How many places of the shown week are reached: with a streak of 10 and a week that begins at
  // day 8 it is 10 − 8 + 1 = 3.
  const reached = days - first + 1;
  // These are places in the week, from 1. Up to a streak of 3 the fifth is tagged as well; later
  // it would crowd the tag of the current day. Without a streak `reached` is 0, which matches no
  // place, so the fifth and seventh remain.
  const tagged = days <= 3 ? [reached, 5, 7] : [reached, 7];
  return (
    <div class="week" style={{ '--reached': days ? reached : 0 }}>
      <ol>
        {week.map((place) => {
          // `day` counts along the streak and `place` along the week: in a week from day 8, place
          // 2 is day 10.
          const day = first + place;
          const isCurrent = days > 0 && place + 1 === reached;
          return (
            <li
              key={day}
              class={place + 1 <= reached && days ? 'reached' : ''}
              aria-current={isCurrent ? 'step' : undefined}
            >
              {tagged.includes(place + 1) && <b class="tag">{signInReward(day)}红包</b>}
              <i />
              {day}天
            </li>
          );
        })}
      </ol>
    </div>
  );
}
