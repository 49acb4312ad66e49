/** An order that a store hands over, as its own list has it. */
export interface SelfOrder {
  orderNumber: string;
  /** In ms. */
  createTime: number;
  orderEndTime?: number | null;
  orderProducts: { productName: string; productNumber: number; productAttribute?: string }[];
  /** 2: collected at the store; else it is brought from there. */
  distributionMode: number;
  /** The store's: one text, or contact, phone and address with commas between them. */
  agentAddress?: string;
  province: string;
  city: string;
  region: string;
  detailedAddress: string;
  consigneeName: string;
  phone: string;
  /** 1: the store still has the goods. */
  orderState: number;
  totalAmount: number;
  advancePay: number;
  /** 1: the mall's own goods. */
  isAutarky: number;
}

/** A name without the tag that it begins with: "【秒杀】蜂蜜" is "蜂蜜". */
export const plainName = (name: string): string => (name.includes('】') ? (name.split('】')[1] ?? '') : name);

export const isCollected = ({ distributionMode }: SelfOrder): boolean => Number(distributionMode) === 2;

export const buyersAddress = ({ province, city, region, detailedAddress }: SelfOrder): string =>
  [province, city, region, detailedAddress].join('');

/** Where the goods change hands. */
export function placeOf(order: SelfOrder): string {
  if (!isCollected(order)) return buyersAddress(order);
  const { agentAddress = '' } = order;
  return agentAddress.split(',')[2] ?? agentAddress;
}

/** The store notes what it has brought, and gives out the mall's own goods. For all else it scans the buyer's code. */
export const canHandOver = (order: SelfOrder): boolean =>
  Number(order.orderState) === 1 && (Number(order.isAutarky) === 1 || !isCollected(order));

/** From the first moment of its first day to the last of its last one, in ms. */
export interface Range {
  startTime: number;
  endTime: number;
}

const longest = 31;

/** The range between two days, written as 2015-02-05, or what is wrong with it. */
export function rangeOf(start: string, end: string): Range | string {
  if (!start) return '请选择开始时间';
  if (!end) return '请选择结束时间';
  const midnight = (day: string, more = 0) => {
    const [year = 0, month = 1, date = 1] = day.split('-').map(Number);
    return new Date(year, month - 1, date + more).getTime();
  };
  const range = { startTime: midnight(start), endTime: midnight(end, 1) };
  if (range.endTime <= range.startTime) return '开始时间不能小于结束时间';
  // A day may be an hour shorter or longer than the others.
  const days = Math.round((range.endTime - range.startTime) / 86_400_000);
  return days > longest ? '开始时间和结束时间跨度不能超过31天' : range;
}
