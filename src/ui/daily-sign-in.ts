import { daysAfter, get_datetime } from '../shell/values/dates';

/** What signing in brings on each day of a streak, in red packets. The ladder starts again after thirty days. */
export const signInReward = (day: number) => 10 * (((day - 1) % 30) + 1);

/** On this one day members sign in where they are, on a panel of the operator's. All streaks begin anew after it. */
export const campaignDay = '2020.10.19';
const dayAfterCampaign = '2020.10.20';

/** What that panel tells a member who has signed in: the mall answers with what it has granted, or with a text. */
export function campaignNews(granted: number | string): string {
  if (Number(granted) > 0) return `恭喜您,成功领取${granted}红包！`;
  return Number(granted) === 0 ? '恭喜您,签到成功！' : String(granted);
}

const dayOf = (instant: number) => get_datetime(instant, '.').date1;

/** The streak that a member can go on with: what the mall has counted, if he has signed in today or yesterday. */
export function streakOf(
  { signdate, consecut_check_days }: { signdate?: number | null; consecut_check_days?: number | null },
  now = Date.now(),
): { days: number; isDone: boolean } {
  const today = dayOf(now);
  if (!signdate) return { days: 0, isDone: false };
  const counted = Number(consecut_check_days ?? 0);
  if (dayOf(signdate) === today) return { days: counted, isDone: true };
  const goesOn = dayOf(daysAfter(Number(signdate), 1)) === today && today !== dayAfterCampaign;
  return { days: goesOn ? counted : 0, isDone: false };
}

/** The week of a streak that the page shows: from its first day while it is short, else around today. */
export const firstShown = (days: number) => (days <= 4 ? 1 : days - 2);

/** This month, by the first instants of it and of the next one, in ms. */
export function monthCycle(now = new Date()): { start_month: number; end_month: number } {
  const firstOf = (month: number) => new Date(now.getFullYear(), month, 1).getTime();
  return { start_month: firstOf(now.getMonth()), end_month: firstOf(now.getMonth() + 1) };
}
