import { circleMarker, control, divIcon, map, marker, polyline, tileLayer } from 'leaflet';
import 'leaflet/dist/leaflet.css';
import type { MapPlace, PageMap } from '../platform/map';

/**
 * Draws a map into the element, with a mark on the place. `tiles` is the tenant's `mapTiles`. A map that is a page by
 * itself moves under one finger, and has its scale and its buttons.
 */
export function showMap(
  element: HTMLElement,
  { lng, lat }: MapPlace,
  tiles: string,
  isPage = false,
): PageMap {
  const isTouched = matchMedia('(pointer: coarse)').matches;
  const shown = map(element, {
    center: [lat, lng],
    zoom: 16,
    attributionControl: false,
    // Else one finger scrolls the page that the map is on; two move the map.
    dragging: isPage || !isTouched,
    zoomControl: isPage || !isTouched,
  });
  if (isPage) control.scale({ imperial: false }).addTo(shown);
  tileLayer(tiles, { maxZoom: 18 }).addTo(shown);
  marker([lat, lng], {
    icon: divIcon({ className: 'map-mark', iconSize: [28, 36], iconAnchor: [14, 36] }),
    interactive: false,
    keyboard: false,
  }).addTo(shown);
  const way = polyline([], { className: 'map-way', interactive: false }).addTo(shown);
  const start = circleMarker([lat, lng], { className: 'map-start', radius: 7, interactive: false });
  return {
    showWay(points) {
      const [first] = points;
      if (!first) return;
      way.setLatLngs(points.map(({ lng, lat }) => [lat, lng]));
      start.setLatLng([first.lat, first.lng]).addTo(shown);
      shown.fitBounds(way.getBounds(), { padding: [48, 48] });
    },
    remove: () => shown.remove(),
  };
}
