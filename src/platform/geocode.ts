import type { MapPlace } from './map';

/**
 * Where an address lies, as the map service knows it.
 *
 * It answers at `<service>geocode.shtml?address=…&city=…` with the point in its own coordinates, or with nothing for an
 * address that it doesn't find in that city. Someone who has another service speaks its language here.
 */
export async function pointOf(
  service: string,
  { address, city }: { address: string; city: string },
): Promise<MapPlace | null> {
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  try {
    const question = `address=${encodeURIComponent(address)}&city=${encodeURIComponent(city)}`;
    const how = { signal: waiting.signal, credentials: 'omit' as const };
    const answer = await fetch(`${service}geocode.shtml?${question}`, how);
    const { data } = (await answer.json()) as { data?: MapPlace | null };
    return data && Number.isFinite(data.lng) && Number.isFinite(data.lat) ? data : null;
  } finally {
    clearTimeout(timer);
  }
}

const patience = 15_000;

/** As the crow flies. */
export function metresBetween(a: MapPlace, b: MapPlace): number {
  const radians = (degrees: number) => (degrees * Math.PI) / 180;
  const half = (from: number, to: number) => Math.sin(radians(to - from) / 2) ** 2;
  const lat = Math.cos(radians(a.lat)) * Math.cos(radians(b.lat));
  return 2 * 6_371_000 * Math.asin(Math.sqrt(half(a.lat, b.lat) + lat * half(a.lng, b.lng)));
}
