/** The map on a page. `src/libraries/map.ts` draws it, and is loaded by pages that show one. */
export interface PageMap {
  /** Draws a way on it, and moves until all of it is in sight. */
  showWay(points: MapPlace[]): void;
  /** Takes the map out of its element. */
  remove(): void;
}

/** In the map service's own coordinates. */
export interface MapPlace {
  lng: number;
  lat: number;
}
