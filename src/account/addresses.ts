import { cityName, type Region, regionText } from '../ui/forms/regions';
import { keptText, shownText } from '../ui/texts/kept-text';

/** Where goods go. */
export interface Address extends Region {
  id: number;
  consignee_name: string;
  phone: string;
  detailed_address: string;
  postalcode: string;
  /** 1: the member's default address. */
  isdefault: number;
}

/** An address as the mall sends it: texts may be escaped, and codes be numbers. */
export type AddressRecord = { [Field in keyof Address]?: string | number | null } & { id: number };

/** Reads an address for the screen, so that what draws it need not know how the mall keeps it. */
export function readAddress(record: AddressRecord): Address {
  const province = shownText(record.province);
  // 0 stands for none.
  const code = (value: string | number | null | undefined) => String(value || '');
  return {
    id: Number(record.id),
    consignee_name: shownText(record.consignee_name),
    phone: shownText(record.phone),
    province,
    city: cityName(shownText(record.city), province),
    region: shownText(record.region),
    province_code: code(record.province_code),
    city_code: code(record.city_code),
    region_code: code(record.region_code),
    detailed_address: shownText(record.detailed_address),
    postalcode: shownText(record.postalcode),
    isdefault: Number(record.isdefault),
  };
}

/** The fields of a form that saves an address, in the order in which the mall gets them. */
export function addressFields(address: Omit<Address, 'id'>): Record<string, string> {
  const names = [
    'province',
    'city',
    'region',
    'detailed_address',
    'consignee_name',
    'phone',
    'isdefault',
    'province_code',
    'city_code',
    'region_code',
    'postalcode',
  ] as const;
  return Object.fromEntries(names.map((name) => [name, keptText(address[name])]));
}

/** 浙江省 杭州市 西湖区 文三路 398 号 */
export const addressLine = (address: Address) => `${regionText(address)} ${address.detailed_address}`;
