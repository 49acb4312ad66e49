import { consolation, type Prize, type WonPrize } from '../../src/promotions/prizes';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { moveBalance, type Purse } from './ledger';

interface KeptPrize extends Prize, WonPrize {
  prize_grade: string;
  /** How many of a hundred draws bring it. */
  share: number;
  /** What the member gets at once. All else is sent to him. */
  gives?: [purse: Purse, amount: number];
}

type Row = [name: string, grade: string, share: number, gives?: KeptPrize['gives']];

const listed = (rows: Row[]): KeptPrize[] =>
  rows.map(([prize_name, prize_grade, share, gives], prize_sort) => ({
    prizes_id: prize_name === consolation.prize_name ? consolation.prizes_id : 11 + prize_sort,
    ...{ prize_sort, prize_name, prize_grade, share, gives },
  }));

const usual = listed([
  ['手工月饼', '一秀', 30],
  ['10元红包', '二举', 25, ['user_integral', 10]],
  ['秦岭土蜂蜜', '四进', 10],
  ['羊毛围巾', '三红', 7],
  ['紫砂茶壶', '对堂', 4],
  ['100期权', '状元', 3, ['option_stock', 100]],
  ['智能手机', '状元王中王', 1],
  [consolation.prize_name, '加油哦', 20],
]);

/** The draw that names no activity. */
const withoutActivity = listed([
  ['11111元礼包', '一等奖', 1],
  ['智能手机', '二等奖', 2],
  ['紫砂茶壶', '三等奖', 5],
  ['羊毛围巾', '四等奖', 7],
  ['秦岭土蜂蜜', '五等奖', 10],
  ['手工月饼', '六等奖', 25],
  ['111元期权', '七等奖', 20, ['option_stock', 111]],
  ['111元购物红包', '八等奖', 30, ['user_integral', 111]],
]);

export const prizesOf = (activityId: number) => (activityId ? usual : withoutActivity);

const day = 86_400_000;
const activity = (from: number, to: number) => ({
  id: 12,
  startTime: Date.now() + from * day,
  endTime: Date.now() + to * day,
});

export const draws = partOf(() => ({
  /** The activity that runs at present; none, where the operator has none. */
  activities: [activity(-5, 30)],
  /** What the next draws bring, by `prize_sort`. Without any it is chance. */
  coming: [] as number[],
  records: [] as (WonPrize & { user_id: number; activityId: number; create_time: number })[],
}));

const times: [name: string, activities: () => ReturnType<typeof activity>[]][] = [
  ['抽奖活动进行中', () => [activity(-5, 30)]],
  ['抽奖活动还未开始', () => [activity(1, 30)]],
  ['抽奖活动已经结束', () => [activity(-30, -1)]],
  ['没有抽奖活动', () => []],
];
const turned = partOf(() => ({ to: 0 }));

/** The operator runs the activity at another time, or none at all. Gives what holds now. */
export function turnActivity(mall: Mall): string {
  const place = turned(mall);
  place.to = (place.to + 1) % times.length;
  const [name, activities] = times[place.to] as (typeof times)[number];
  draws(mall).activities = activities();
  return name;
}

/** These can always be drawn in: an earlier one, and the one that draws mean which name none. */
const alwaysOpen = [3, 0];

/** An order of so much, in yuan, brings a chance. */
const forChance = 200;

export function grantChance(buyer: Member | undefined, paid: number): void {
  if (buyer && paid >= forChance) buyer.prizes_number += 1;
}

/** Uses up one of the member's chances, and gives him what he has won. */
export function draw(mall: Mall, member: Member, activityId: number): Prize {
  const { activities, coming, records } = draws(mall);
  if (!alwaysOpen.includes(activityId)) {
    const { startTime, endTime } = activities.find(({ id }) => id === activityId) ?? refuse('抽奖活动不存在');
    if (Date.now() < startTime) refuse('抽奖活动还未开始');
    if (Date.now() > endTime) refuse('抽奖活动已经结束');
  }
  if (member.prizes_number < 1) refuse('您没有抽奖次数');
  const { prizes_id, prize_sort, prize_name, gives } = pick(activityId, coming.shift());
  member.prizes_number -= 1;
  records.push({ user_id: member.id, activityId, prizes_id, prize_name, create_time: Date.now() });
  if (gives) moveBalance(member, ...gives, 101);
  return { prize_sort, prize_name };
}

function pick(activityId: number, prize_sort?: number): KeptPrize {
  const prizes = prizesOf(activityId);
  let left = Math.random() * prizes.reduce((sum, { share }) => sum + share, 0);
  const found = prizes.find((prize) => {
    left -= prize.share;
    return prize_sort === undefined ? left < 0 : prize.prize_sort === prize_sort;
  });
  return found ?? refuse('奖品不存在');
}
