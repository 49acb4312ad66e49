/*
 * An observer on an empty box starts the drawing, which loads the library and hands it that box;
 * unmounting or new coordinates undo both observer and map.
 */
import './page-map.css';
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { library, mapTiles } from 'shell';
import type { MapPlace, PageMap as ShownMap } from '../platform/map';

/** A map with a mark on one place. Its script is loaded when the map comes near the screen. */
export function PageMap({ lng, lat, label }: MapPlace & { label: string }) {
  const box = useRef<HTMLDivElement>(null);
  const hasFailed = useSignal(false);

  useEffect(() => {
    const element = box.current;
    if (!element) return;
    let shown: ShownMap | undefined;
    const draw = async () => {
      try {
        const { showMap } = await library<typeof import('../libraries/map')>('map');
        // The library may arrive after the box has left the page, and the cleanup has then already
        // run.
        if (element.isConnected) shown = showMap(element, { lng, lat }, mapTiles);
      } catch {
        // Reached when the library doesn't load and also when `showMap` throws.
        hasFailed.value = true;
      }
    };
    const watch = new IntersectionObserver(
      ([seen]) => {
        if (!seen?.isIntersecting) return;
        // Otherwise scrolling away and back would draw a second map into the box.
        watch.disconnect();
        draw();
      },
      { rootMargin: '400px' },
    );
    watch.observe(element);
    return () => {
      watch.disconnect();
      shown?.remove();
    };
  }, [lng, lat]);

  return (
    <div class="page-map" role="img" aria-label={label}>
      <div ref={box} />
      {hasFailed.value && <p>地图加载失败</p>}
    </div>
  );
}
