import type { Route } from '../../../src/platform/route';
import { type Answers, refuse } from '../../answer';
import { scatter } from '../../data/picks';
import { metresBetween, type Point } from '../../geography';

/** How many corners a way has between two places. */
const corners = 7;
/** Metres in a second, with the lights. */
const speed = 6.5;

export const answers: Answers = {
  /** The map service's, which knows the way of a car: it turns where streets would. */
  route({ params }): Route {
    const [from, to] = [readPoint(params.from), readPoint(params.to)];
    const points = [from];
    let { lng, lat } = from;
    for (let corner = 1; corner <= corners; corner += 1) {
      const part = (corner + scatter(`${params.to}${corner}`, 10) / 20 - 0.25) / (corners + 1);
      if (corner % 2) lng = from.lng + (to.lng - from.lng) * part;
      else lat = from.lat + (to.lat - from.lat) * part;
      points.push({ lng, lat });
    }
    points.push({ lng: to.lng, lat }, to);
    const steps = points.slice(1).map((point, place) => metresBetween(points[place] ?? from, point));
    const metres = steps.reduce((sum, step) => sum + step, 0);
    return { points, metres, seconds: Math.round(metres / speed) };
  },
};

function readPoint(text = ''): Point {
  const [lng = Number.NaN, lat = Number.NaN] = text.split(',').map(Number);
  return Number.isNaN(lng + lat) ? refuse('位置不正确') : { lng, lat };
}
