import {
  askList,
  get_datetime,
  getUserInfo,
  isOldSession,
  isRefused,
  isUnanswered,
  noAnswer,
  phoneUser,
  send,
  toast,
  toLogin,
  whole,
} from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { type Look, sendOnce } from '../ui/outcome';
import { needed } from '../ui/waiting/needed';
import { consolation, type Period, type Prize, stateOf, type WonPrize } from './prizes';

export interface Activity {
  /** Some draws name none. */
  id?: number;
  period: () => Period;
}

/** What a member can win now. Without an activity there is nothing. */
export interface Offer {
  activity?: Activity;
  prizes: Prize[];
}

/** The activity that the mall runs at present. */
export async function currentActivity(): Promise<Activity | undefined> {
  const found = await askList<{ id: number; startTime: number; endTime: number }>('prize/find_prizes_set');
  return found.slice(0, 1).map(({ id, startTime, endTime }) => {
    const period = [startTime, endTime].map((time) => get_datetime(time, '/').date6) as unknown as Period;
    return { id, period: () => period };
  })[0];
}

interface Options {
  findActivity: () => Promise<Activity | undefined>;
  /** What stands before the activity's time, for members who come too early. */
  timeLabel?: string;
  noChances?: string;
  /** A guest signs in when he wants to draw. Else he has no chances. */
  signsIn?: boolean;
  /** Lets the member see what he has won, by dice or by a wheel. */
  play: (prize: Prize) => Promise<void>;
  /** Leads to the member's prizes, where he finds what became of a draw without an answer. */
  lead: Look['lead'];
}

/**
 * A draw: what there is to be won, the member's chances and what he has won already. One chance at a time is used up,
 * from the tap until he has seen his prize.
 */
export function prizeDraw({
  findActivity,
  timeLabel = '活动时间',
  noChances = '您没有抽奖次数!',
  signsIn,
  play,
  lead,
}: Options) {
  const offer = needed(async (): Promise<Offer> => {
    const activity = await findActivity();
    if (!activity) return { prizes: [] };
    const prizes = await send<Prize[] | null>('common/find_prizes', { activityId: activity.id });
    if (!prizes?.length) throw noAnswer();
    return { activity, prizes: prizes.map((prize) => whole({ prize_name: '奖品' }, prize)) };
  });

  /** While the mall counts them, nothing is drawn: nobody could tell whether the answer is from before or after. */
  let counting: Promise<unknown> | undefined;
  const chances = needed(() => {
    const counted = ofMember(0, findChances);
    counting = counted.catch(() => undefined);
    return counted;
  });

  const won = needed(async (): Promise<WonPrize[]> => {
    const { activity } = offer.answer.value ?? (await findOffer());
    const question = { activityId: activity?.id, is_user: 1, start_time: '', end_time: '' };
    return ofMember([], () => askList<WonPrize>('phone/prize/find_prizes_record', question));
  });

  async function findOffer(): Promise<Offer> {
    await offer.ask();
    return offer.answer.value ?? Promise.reject(noAnswer());
  }

  const rotateDraw = oneAtATime(async () => {
    if (signsIn && !phoneUser.value) return toLogin();
    // Another activity may have begun since.
    if (hasEnded()) await renewAll();
    const activity = offer.answer.value?.activity;
    if (!activity) return;
    const period = activity.period();
    const state = stateOf(period);
    if (state === 'coming') return toast(`抽奖活动还未开始!\n${timeLabel}：${period.join(' - ')}`, 1500);
    if (state === 'over') return toast('抽奖活动已经结束!', 1500);
    await counting;
    // Chances that could not be fetched are not none.
    chances.answer.value ??= await ofMember(0, findChances);
    if (chances.answer.value < 1) return toast(noChances, 1500);

    const prize = await prize_draw(activity);
    chances.answer.value -= 1;
    await play(prize);
    // He may have drawn in another window, too, or have got another chance.
    chances.renew();
    if (prize.prize_name !== consolation.prize_name) renewWon();
  });

  function hasEnded(): boolean {
    const activity = offer.answer.value?.activity;
    return Boolean(activity && stateOf(activity.period()) === 'over');
  }

  async function prize_draw({ id }: Activity): Promise<Prize> {
    const text = '没有收到抽奖结果，这次抽奖可能已用掉一次机会。请先查看您的奖品。';
    try {
      const draw = sendOnce<Prize | null>(
        'phone/prize/prize_draw',
        { activityId: id },
        { look: { text, lead } },
      );
      return (await draw) ?? Promise.reject(noAnswer());
    } catch (reason) {
      if (isUnanswered(reason)) chances.answer.value = null;
      if (isUnanswered(reason) || isRefused(reason)) renewAll();
      throw reason;
    }
  }

  /** Who doesn't show them has not asked for them. */
  const renewWon = () => (won.answer.value || won.isMissing.value ? won.renew() : undefined);

  /** For members who come back: meanwhile they may have paid for something, or signed in. */
  async function refresh(): Promise<void> {
    if (!rotateDraw.isBusy.value) await renewAll();
  }
  async function renewAll(): Promise<void> {
    // Another activity may have begun. Its prizes are others.
    await offer.renew();
    await Promise.all([chances.renew(), renewWon()]);
  }

  return { offer, chances, won, rotateDraw, refresh };
}

/** What the mall tells members only; a guest, also one whose session turns out to have ended, has `none`. */
async function ofMember<T>(none: T, find: () => Promise<T>): Promise<T> {
  if (!phoneUser.value) return none;
  return find().catch((reason) => {
    if (isOldSession(reason)) return none;
    throw reason;
  });
}

async function findChances(): Promise<number> {
  return Number((await getUserInfo()).prizes_number ?? 0);
}
