import { divIcon, map, marker, tileLayer } from 'leaflet';
import 'leaflet/dist/leaflet.css';
import type { MapPlace, PageMap } from '../platform/map';

/** Draws a map into the element, with a mark on the place. `tiles` is the tenant's `mapTiles`. */
export function showMap(element: HTMLElement, { lng, lat }: MapPlace, tiles: string): PageMap {
  const isTouched = matchMedia('(pointer: coarse)').matches;
  const shown = map(element, {
    center: [lat, lng],
    zoom: 16,
    attributionControl: false,
    // One finger scrolls the page that the map is on; two move the map.
    dragging: !isTouched,
    zoomControl: !isTouched,
  });
  tileLayer(tiles, { maxZoom: 18 }).addTo(shown);
  marker([lat, lng], {
    icon: divIcon({ className: 'map-mark', iconSize: [28, 36], iconAnchor: [14, 36] }),
    interactive: false,
    keyboard: false,
  }).addTo(shown);
  return shown;
}
