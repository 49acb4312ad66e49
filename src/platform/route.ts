import type { MapPlace } from './map';

/**
 * The way that a car takes, as the map service knows it.
 *
 * It answers at `<service>route.shtml?from=<lng>,<lat>&to=<lng>,<lat>` with the points of the way in its own
 * coordinates, its length in metres and the time that it takes in seconds. Someone who has another service speaks its
 * language here.
 */
export interface Route {
  points: MapPlace[];
  metres: number;
  seconds: number;
}

/** Rejects where there is no way, or no answer. */
export async function routeBetween(service: string, from: MapPlace, to: MapPlace): Promise<Route> {
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  const written = ({ lng, lat }: MapPlace) => `${lng},${lat}`;
  try {
    const address = `${service}route.shtml?from=${written(from)}&to=${written(to)}`;
    const answer = await fetch(address, { signal: waiting.signal, credentials: 'omit' });
    const { data } = (await answer.json()) as { data?: Route | null };
    if (data?.points?.length) return data;
  } finally {
    clearTimeout(timer);
  }
  throw new Error('no way');
}

const patience = 15_000;
