/*
 * Keeps one list of vouchers per mall, made when first asked for, and decides who may see a
 * voucher and use it up. State 0 is unused and 1 is used; 2, expired, is never stored but worked
 * out on each reading. Both vouchersOf and voucherFor hand out vouchers through that step, and
 * writeOff goes through voucherFor before it changes the stored record.
 */
import type { Voucher } from '../../src/orders/voucher';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import type { Store } from './merchants';

/** A voucher as the mall keeps it. Whether it has expired depends on the day. */
export interface HeldVoucher extends Voucher {
  user_id: number;
  /**
   * Set when exactly one store accepts the voucher; with several, this is null and the list below
   * is filled.
   */
  userOperatGrade: Store | null;
  userOperatGrades: Store[] | null;
}

const day = 86_400_000;

const vouchers = partOf((mall): HeldVoucher[] => {
  // Merchants without a store drop out here, so places in this list are not places among the
  // merchants.
  const stores = [...mall.merchants.values()].flatMap(({ store }) => store ?? []);
  const today = new Date().setHours(0, 0, 0, 0);
  const all: HeldVoucher[] = [];
  // Fields in own win over the defaults, as they are spread last. The default end is one second
  // before a midnight, so the last day counts in full.
  const give = (title: string, accepting: Store[], own: Partial<HeldVoucher> = {}) =>
    all.push({
      id: all.length + 1,
      user_id: 1,
      title,
      state: 0,
      startTime: today - 10 * day,
      endTime: today + 30 * day - 1000,
      maxMoney: 30,
      specialDescript: '每次到店限用一张，不与店内其他优惠同享。\n请在结账前出示二维码。',
      productCoverImage: '',
      userGradeIds: accepting.length > 1 ? accepting.map(({ id }) => id).join() : '',
      userOperatGrade: accepting.length > 1 ? null : (accepting[0] ?? null),
      userOperatGrades: accepting.length > 1 ? accepting : null,
      ...own,
    });
  // A slice, not an index: a place beyond the stores gives an empty list instead of undefined.
  const one = (place: number) => stores.slice(place, place + 1);
  give('现磨咖啡一杯', one(0));
  give('会员下午茶双人套餐', stores.slice(0, 3), {
    productCoverImage: `${mall.files}/goods/teacup-without-handle.svg`,
    maxMoney: 0,
  });
  give('鲜花包装与手写贺卡服务', one(1), { maxMoney: 68 });
  // More than one page of them.
  for (let place = 0; place < 12; place += 1)
    give(place % 2 ? '早餐豆浆券' : '满减体验券', one(place % stores.length), {
      state: 1,
      startTime: today - (60 + place * 7) * day,
      endTime: today - (30 + place * 7) * day - 1000,
    });
  // Its state stays 0 although its end has passed, so this is the one that reads as expired.
  give('开业礼：鸡蛋 6 枚', one(2), { startTime: today - 60 * day, endTime: today - 30 * day - 1000 });
  return all;
});

const isExpired = ({ state, endTime }: HeldVoucher) => state === 0 && endTime < Date.now();

/**
 * Changes a copy, so the stored state stays 0 or 1.
 */
const asOfToday = (voucher: HeldVoucher): HeldVoucher =>
  isExpired(voucher) ? { ...voucher, state: 2 } : voucher;

export const vouchersOf = (mall: Mall, member: Member): HeldVoucher[] =>
  vouchers(mall)
    .filter(({ user_id }) => user_id === member.id)
    .map(asOfToday);

const accepts = (member: Member, { userOperatGrade, userOperatGrades }: HeldVoucher) =>
  [userOperatGrade, ...(userOperatGrades ?? [])].some((store) => store?.userId === member.id);

/** A voucher for its holder, or for a merchant that accepts it. */
export function voucherFor(mall: Mall, member: Member, id: string | undefined): HeldVoucher {
  // A missing id becomes NaN, which equals no id, and ends in the same refusal as a stranger's
  // voucher.
  const found = vouchers(mall).find((voucher) => voucher.id === Number(id));
  const isConcerned = found && (found.user_id === member.id || accepts(member, found));
  return isConcerned ? asOfToday(found) : refuse('核销信息不存在');
}

/** Uses a voucher up. */
export function writeOff(mall: Mall, member: Member, id: string | undefined): void {
  const { state, startTime } = voucherFor(mall, member, id);
  if (state === 1) refuse('该券已核销');
  if (state !== 0) refuse('该券已失效');
  if (startTime > Date.now()) refuse('该券还未到使用时间');
  // The mark has to go on the stored record, since voucherFor may hand out a copy.
  for (const voucher of vouchers(mall)) if (voucher.id === Number(id)) voucher.state = 1;
}
