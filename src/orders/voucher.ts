import { get_datetime, stored } from 'shell';
import type { PickupStore } from '../checkout/stores';
import { sendOnce } from '../ui/outcome';

/** Where a voucher can be used. */
export interface VoucherMerchant
  extends Pick<
    PickupStore,
    'id' | 'agentName' | 'province' | 'city' | 'region' | 'agentDetailedAddress' | 'anglex' | 'angley'
  > {
  agentLog: string;
}

/** A member's right to something at a merchant, which he can use once. */
export interface Voucher {
  id: number;
  title: string;
  /** 0 not used, 1 used, 2 expired. */
  state: number;
  startTime: number;
  endTime: number;
  /** What he has to spend for it, in yuan. */
  maxMoney: number;
  specialDescript: string;
  productCoverImage: string;
  /** Set when any of several merchants accepts it: `userOperatGrades`. Otherwise there is one, `userOperatGrade`. */
  userGradeIds?: string | null;
  userOperatGrades?: VoucherMerchant[] | null;
  userOperatGrade?: VoucherMerchant | null;
}

/** How a voucher stands, in words. */
export const stateOf = ({ state }: Pick<Voucher, 'state'>): string =>
  ['未核销', '已核销'][Number(state)] ?? '已失效';

/** Uses a voucher up. Of two who do so at once, one learns that it was used. */
export const confirmUse = (id: string) =>
  sendOnce('phone/productWriteUser/confirmWrite', { id }, { wish: true, canRepeat: true });

export const isUsable = ({ state }: Pick<Voucher, 'state'>) => Number(state) === 0;

export function merchantsOf({ userGradeIds, userOperatGrades, userOperatGrade }: Voucher): VoucherMerchant[] {
  if (userGradeIds) return userOperatGrades ?? [];
  return userOperatGrade ? [userOperatGrade] : [];
}

/** The picture of what several merchants offer, or the sign of the one that does. */
export const pictureOf = ({ userGradeIds, productCoverImage, userOperatGrade }: Voucher): string =>
  (userGradeIds ? productCoverImage : userOperatGrade?.agentLog) || stored.record('mallDetail')?.logo || '';

export function validity({ startTime, endTime }: Voucher, between = '-'): string {
  return [startTime, endTime].map((time) => get_datetime(Number(time), '.').date1).join(between);
}
