import type { ReadonlySignal } from '@preact/signals';
import type { Fields } from 'shell';
import type { MapPlace } from '../platform/map';
import { byPage, type PagedRows, pagedRows } from '../ui/lists/paged-list';
import type { ListedMerchant } from './records';

/** The merchants of a category, each with its distance from one place, which holds for the whole list. */
export function merchantsNear(
  { place }: { place: ReadonlySignal<MapPlace | null> },
  category: () => { mainCategor?: number | string; oneCategor?: number | string },
  keep?: (rows: ListedMerchant[]) => ListedMerchant[],
): PagedRows<ListedMerchant> {
  const fields = (): Fields => {
    const { mainCategor = '', oneCategor = '' } = category();
    const { lng: anglex, lat: angley } = place.value ?? {};
    return { anglex, angley, mainCategor, oneCategor, twoCategor: '' };
  };
  return pagedRows(byPage<ListedMerchant>('alliancesBusiness/select', fields), { keep });
}
