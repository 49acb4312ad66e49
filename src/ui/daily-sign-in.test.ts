/*
 * Checks the date rules of signing in with fixed local times, so that the results don't depend on
 * the day of the run.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { get_datetime } from '../shell/values/dates';
import { firstShown, monthCycle, signInReward, streakOf } from './daily-sign-in';

const dayOf = (instant: number) => get_datetime(instant, '.').date1;

test('a streak goes on from yesterday, and is broken by a day without', () => {
  const now = new Date(2027, 0, 1, 0, 5).getTime();
  const at = (signdate: number | undefined, today = now) => {
    const { days, isDone } = streakOf({ signdate, consecut_check_days: 12 }, today);
    return [days, isDone];
  };
  assert.deepEqual(at(undefined), [0, false]);
  // Calendar days count, not hours: one day after this is still 31 December, so the twelve days
  // are lost.
  assert.deepEqual(at(new Date(2026, 11, 30, 23, 59).getTime()), [0, false]);
  assert.deepEqual(at(new Date(2026, 11, 31, 0, 0).getTime()), [12, false]);
  assert.deepEqual(at(new Date(2027, 0, 1, 0, 1).getTime()), [12, true]);
  const campaign = new Date(2020, 9, 19, 12).getTime();
  // Signed in only yesterday, yet today is 2020.10.20, on which no streak goes on.
  assert.deepEqual(at(campaign, campaign + 86_400_000), [0, false]);
});

test('rewards grow for thirty days, and the page shows the week around today', () => {
  // Day 31 gives 10 * (30 % 30 + 1) = 10, and day 0 gives 10 * (-1 + 1) = 0.
  assert.deepEqual([0, 1, 30, 31, 60].map(signInReward), [0, 10, 300, 10, 300]);
  assert.deepEqual([0, 4, 5, 26].map(firstShown), [1, 1, 3, 24]);
});

test('the month that is asked for ends with the next one, also in December', () => {
  const cycle = ({ start_month, end_month }: ReturnType<typeof monthCycle>) => [
    dayOf(start_month),
    dayOf(end_month),
  ];
  assert.deepEqual(cycle(monthCycle(new Date(2027, 0, 31))), ['2027.01.01', '2027.02.01']);
  // Month 12 rolls over into January of the next year.
  assert.deepEqual(cycle(monthCycle(new Date(2027, 11, 31))), ['2027.12.01', '2028.01.01']);
});
