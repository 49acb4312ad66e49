import { goTo, stored } from 'shell';
import type { Address } from '../../account/addresses';

/** Where goods go, with its parts apart: a name may have a blank in it. */
export interface Receiver {
  /** The number of the address. */
  id: number;
  consignee_name: string;
  phone: string;
  place: string;
}

export const receiverOf = ({
  id,
  consignee_name,
  phone,
  province,
  city,
  region,
  detailed_address,
}: Address): Receiver => ({
  id,
  consignee_name,
  phone,
  // In a municipality the city has the name of the province.
  place: [...new Set([province, city, region]), detailed_address].join(''),
});

/** The same in one line, for the mall. */
export const recipientInformation = ({ consignee_name, place, phone }: Receiver) =>
  `${consignee_name} ${place} ${phone}`;

/** What a member has chosen out of a cloud store. */
export interface ChosenGoods {
  /** The member out of whose store it comes. */
  yuncangUserId: number;
  productId: number;
  number: number;
  /** How many there are. */
  maxNumber: number;
}

/** The same with the buyer's account, and where the goods go. */
export interface Shipment extends ChosenGoods {
  userAccount: string;
  receiver: Receiver;
}

/** What was handed on to this page; for a buyer who has no account yet, the goods alone. */
export function handedOn(): (ChosenGoods & Partial<Shipment>) | null {
  const goods = stored.record('doi');
  return goods?.productId && goods.yuncangUserId ? goods : null;
}

/** Hands goods, whose buyer is known by now, on to the page on which they are paid. */
export function set_orderInfo(
  shipment: Shipment,
  { toStore = false, how }: { toStore?: boolean; how?: 'replace' } = {},
): void {
  stored.set('doi', shipment);
  goTo(`pubIndex?p=cloudstore&type=confirm&s=${toStore ? 1 : 2}`, how);
}
