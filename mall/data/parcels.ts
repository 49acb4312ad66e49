import { type Mall, partOf } from '../mall';

export interface Parcel {
  /** The courier's code, as in `couriers.ts`. */
  code: string;
  /** Who has sent it, and where it goes. */
  from: string;
  to: { province: string; city: string; region: string };
  time: number;
  /** How long it takes from one place to the next, in ms. */
  leg: number;
  /** When it arrived; 0 while it is on its way. */
  signed: number;
}

const parcels = partOf(() => new Map<string, Parcel>());

/** A courier takes a parcel. From then on it can be followed by its waybill number, of whichever kind it is. */
export function dispatch(
  mall: Mall,
  number: string,
  { time = Date.now(), leg = 8000, ...parcel }: Pick<Parcel, 'code' | 'from' | 'to'> & Partial<Parcel>,
): void {
  parcels(mall).set(number, { ...parcel, time, leg, signed: 0 });
}

export function sign(mall: Mall, number: string, time = Date.now()): void {
  const parcel = parcels(mall).get(number);
  if (parcel) parcel.signed = time;
}

export interface Step {
  time: number;
  text: string;
}

/** Where a parcel has been until now, beginning with the sender. */
export function stepsOf(mall: Mall, number: string, now = Date.now()): Step[] {
  const parcel = parcels(mall).get(number);
  if (!parcel) return [];
  const { from, to, time, leg, signed } = parcel;
  const passed = [
    `【${from}】快件已揽收`,
    `快件离开【${from}】，发往【${to.province}转运中心】`,
    `快件到达【${to.province}转运中心】`,
    `快件离开【${to.province}转运中心】，发往【${to.city}${to.region}营业点】`,
    `快件到达【${to.city}${to.region}营业点】，快递员正在派送，请保持电话畅通`,
  ]
    .map((text, place) => ({ time: time + place * leg, text }))
    .filter((step) => step.time <= (signed || now));
  return signed ? [...passed, { time: signed, text: '快件已签收，感谢使用，期待再次为您服务' }] : passed;
}
