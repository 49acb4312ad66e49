import { stored } from '../storage';

/** The fields by which the operator sells a product in some regions only. */
export interface RegionRestricted {
  /** 0 when it is sold everywhere. */
  is_address?: number | string | null;
  /** 1 by province, 2 by city, 3 by district. */
  restriction_type?: number | string | null;
  /** Codes of the region table, "110000,120000". */
  province_code?: string | null;
  city_code?: string | null;
}

/** Where the shopper is, or chose to be. */
export interface ShopperPlace {
  provinceCode: string | null;
  /** "-1" stands for the whole province. */
  cityCode: string | null;
}

/** The codes that the phone keeps now. */
export const shopperPlace = (): ShopperPlace => ({
  provinceCode: stored.text('provinceCode'),
  cityCode: stored.text('cityCode'),
});

/** Whether a product may be sold to a place. A restriction that names no regions allows none. */
export function isSoldIn(product: RegionRestricted, { provinceCode, cityCode }: ShopperPlace): boolean {
  if (String(product.is_address) === '0') return true;
  const inProvince = names(product.province_code, provinceCode);
  switch (Number(product.restriction_type)) {
    case 1:
      return inProvince;
    case 2:
    case 3: // The shopper's place has no district, so his city decides.
      return inProvince && (cityCode === '-1' || names(product.city_code, cityCode));
    default:
      return false;
  }
}

function names(codes: string | null | undefined, code: string | null): boolean {
  return !!codes && !!code && codes.split(',').includes(code);
}

/** The products of a list that may be sold to the shopper's place. */
export function filter_data<Product extends RegionRestricted>(list: readonly Product[]): Product[] {
  const place = shopperPlace();
  return list.filter((product) => isSoldIn(product, place));
}
