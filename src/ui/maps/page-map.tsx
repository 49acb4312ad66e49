import './page-map.css';
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { library, mapTiles, Retry } from 'shell';
import type { MapPlace, PageMap as ShownMap } from '../../platform/map';
import { whenNear } from '../near';

/**
 * A map with a mark on one place. Its script is loaded when the map comes near the screen. One that fills the page
 * (`isPage`) moves under one finger.
 */
export function PageMap({
  lng,
  lat,
  label,
  isPage,
  way,
}: MapPlace & {
  label: string;
  isPage?: boolean;
  /** A way to the place, once it is known. */
  way?: MapPlace[] | null;
}) {
  const box = useRef<HTMLDivElement>(null);
  const hasFailed = useSignal(false);
  const tries = useSignal(1);
  const map = useSignal<ShownMap | null>(null);

  useEffect(() => {
    const element = box.current;
    if (!element) return;
    let shown: ShownMap | undefined;
    hasFailed.value = false;
    const draw = async () => {
      try {
        const { showMap } = await library<typeof import('../../libraries/map')>('map');
        if (!element.isConnected) return;
        shown = showMap(element, { lng, lat }, mapTiles, isPage);
        map.value = shown;
      } catch {
        hasFailed.value = true;
      }
    };
    const stop = whenNear(element, 400, () => {
      stop();
      draw();
    });
    return () => {
      stop();
      shown?.remove();
    };
  }, [lng, lat, tries.value]);

  useEffect(() => {
    if (way) map.value?.showWay(way);
  }, [map.value, way]);

  // With buttons of its own it is more than a picture.
  const named = { role: isPage ? 'region' : 'img', 'aria-label': label } as const;
  return (
    <div class={`page-map ${isPage ? 'whole' : ''}`}>
      <div ref={box} {...named} />
      {hasFailed.value && (
        <Retry
          again={() => {
            tries.value += 1;
          }}
        />
      )}
    </div>
  );
}
