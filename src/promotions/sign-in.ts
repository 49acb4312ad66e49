/** What signing in brings on each day of a streak, in red packets. The ladder starts again after thirty days. */
export const signInReward = (day: number) => 10 * (((day - 1) % 30) + 1);
