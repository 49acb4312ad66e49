import './here-button.css';
import type { Signal } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import { mapService, stored, toast } from 'shell';
import { locate, PositionFailure } from '../../platform/position';
import { oneAtATime } from '../one-at-a-time';
import { regionTable } from './region-table';
import { type Region, regionNamed } from './regions';

/** Notes the district in which the phone is, for all forms that ask for a region. */
async function findPlace(): Promise<string> {
  const { province, city, district } = await locate(mapService);
  const text = [province, city, district].join(' ');
  stored.set('province', text);
  return text;
}

function ignoreFailure(reason: unknown): void {
  if (!(reason instanceof PositionFailure)) throw reason;
}

/** Does so while the member looks at the form. Whoever needs the place is told by the button that there is none. */
export const lookForPlace = () => findPlace().catch(ignoreFailure);

/** Where the phone was when it last knew. */
function lastPlace(reason: unknown): string | null {
  ignoreFailure(reason);
  return stored.text('province');
}

/** Fills in the region where the phone is. What the table does not know is left to the member. */
export function HereButton({ region }: { region: Signal<Region> }) {
  const fillInPlace = useMemo(
    () =>
      oneAtATime(async () => {
        const place = await findPlace().catch(lastPlace);
        if (!place) return toast('没有找到您的位置，请选择地区', 1500);
        const [province = '', city = '', district = ''] = place.split(' ');
        region.value = regionNamed(await regionTable(), province, city, district);
      }),
    [region],
  );
  return (
    <button
      type="button"
      class="here"
      aria-label="使用当前位置的地区"
      disabled={fillInPlace.isBusy.value}
      onClick={() => fillInPlace()}
    >
      {fillInPlace.isBusy.value ? (
        <i class="spinner" />
      ) : (
        <svg viewBox="0 0 24 24" aria-hidden="true">
          <circle cx="12" cy="12" r="6.5" />
          <circle cx="12" cy="12" r="1.5" />
          <path d="M12 2v3.5M12 18.5V22M2 12h3.5M18.5 12H22" />
        </svg>
      )}
    </button>
  );
}
