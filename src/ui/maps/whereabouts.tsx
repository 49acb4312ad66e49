import { type Signal, signal } from '@preact/signals';
import { joinMissing, mapService, Nothing, stored } from 'shell';
import type { MapPlace } from '../../platform/map';
import { locate, type Place, PositionFailure } from '../../platform/position';

/** Where the shopper is, for a page that shows what lies around him. */
interface Whereabouts<Found extends MapPlace = Place> {
  /** The latest place. It stays until there is a new one. */
  place: Signal<Found | null>;
  isFinding: Signal<boolean>;
  /** Why he was not found the last time. */
  failure: Signal<'' | 'refused' | 'unknown'>;
  /** Looks for him anew. Resolves with whether there is a new place. */
  find(): Promise<boolean>;
}

export function whereabouts<Found extends MapPlace>(locate: () => Promise<Found>): Whereabouts<Found> {
  const place = signal<Found | null>(null);
  const isFinding = signal(false);
  const failure = signal<'' | 'refused' | 'unknown'>('');
  let finding: Promise<boolean> | undefined;

  async function look(): Promise<boolean> {
    isFinding.value = true;
    failure.value = '';
    try {
      place.value = await locate();
      return true;
    } catch (reason) {
      if (!(reason instanceof PositionFailure)) throw reason;
      failure.value = reason.code === 1 ? 'refused' : 'unknown';
      return false;
    } finally {
      isFinding.value = false;
      finding = undefined;
    }
  }

  const find = () => {
    finding ??= look();
    return finding;
  };
  // Whoever doesn't want to be found is not asked again with every try.
  joinMissing(() => failure.value === 'unknown' && !place.value, find);
  return { place, isFinding, failure, find };
}

/** Finds the phone, and notes for other pages where it is. Rejects with a `PositionFailure`. */
export async function locatePhone(): Promise<Place> {
  const place = await locate(mapService);
  stored.set('point', { lng: place.lng, lat: place.lat });
  return place;
}

/** Stands in place of what lies around somebody who was not found, and looks for him again. */
export const NoPosition = ({ of }: { of: Pick<Whereabouts, 'failure'> & { find: () => unknown } }) => (
  <Nothing
    picture="round-pushpin"
    advice={of.failure.value === 'refused' ? '请在手机“设置”中允许定位后再试' : '请检查网络和定位是否打开'}
    lead={['重新定位', of.find]}
  >
    没有找到您的位置
  </Nothing>
);
