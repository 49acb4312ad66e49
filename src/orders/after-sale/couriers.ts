import { get_logistics_code } from '../couriers';

const codes = get_logistics_code();

/** The code of a courier whose name is written as the mall knows it; empty for any other text. */
export const courierCode = (name: string): string => codes[name] ?? '';

/** Couriers whose names hold what the member has typed so far, those that begin with it first. */
export function couriersLike(text: string, count = 6): string[] {
  const wanted = text.trim().toLowerCase();
  if (!wanted || courierCode(text)) return [];
  const placeOf = (name: string) => name.toLowerCase().indexOf(wanted);
  return Object.keys(codes)
    .filter((name) => placeOf(name) >= 0)
    .sort((a, b) => placeOf(a) - placeOf(b))
    .slice(0, count);
}
