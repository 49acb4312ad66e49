import type { Position, Runtime } from './runtime';

/**
 * The phone's position, and the map service that names places.
 *
 * The service answers at `<service>place.shtml?lng=…&lat=…` with the place in which a position of the phone lies, and
 * with the position in the service's own coordinates, which the mall's distances are measured in. Someone who has
 * another service speaks its language here.
 */
export interface Place {
  lng: number;
  lat: number;
  province: string;
  city: string;
  district: string;
}

/** The phone, its owner or the map service did not tell where the phone is. */
export class PositionFailure extends Error {
  constructor(
    /** 1 the owner refuses, 2 unknown, 3 no answer in time: the numbers of `GeolocationPositionError`. */
    readonly code: number,
  ) {
    super(`position failed: ${code}`);
  }
}

const patience = 15_000;

/** Where the app says that the phone is. It names the city by itself. Rejects with a `PositionFailure`. */
export async function askApp(runtime: Runtime): Promise<Position> {
  return readPlace(await inTime(runtime.position().catch(() => Promise.reject(new PositionFailure(2)))));
}

/** Finds the phone and names the place. Rejects with a `PositionFailure`. */
export async function locate(service: string): Promise<Place> {
  const { latitude, longitude } = await inTime(fix());
  const waiting = new AbortController();
  const timer = setTimeout(() => waiting.abort(), patience);
  try {
    const address = `${service}place.shtml?lng=${longitude}&lat=${latitude}`;
    const answer = await fetch(address, { signal: waiting.signal, credentials: 'omit' });
    const { status, data } = (await answer.json()) as { status: string; data: Place };
    if (status === '0') return readPlace(data);
  } catch {
    // No connection, no answer in time, or one that is none: to the shopper it is the same.
  } finally {
    clearTimeout(timer);
  }
  throw new PositionFailure(2);
}

/** Names that are missing are empty. A city that is a province by itself may come without one of its own. */
function readPlace({ lng, lat, province, city, district }: Position & Partial<Place>): Place {
  const [x, y] = [Number(lng ?? Number.NaN), Number(lat ?? Number.NaN)];
  if (!Number.isFinite(x) || !Number.isFinite(y)) throw new PositionFailure(2);
  const name = (sent: unknown) => (typeof sent === 'string' ? sent : '');
  return {
    lng: x,
    lat: y,
    province: name(province),
    city: name(city) || name(province),
    district: name(district),
  };
}

/** A browser's own time does not run while it asks the phone's owner, who may pass over the question. */
function inTime<T>(answer: Promise<T>): Promise<T> {
  const silence = new Promise<never>((_, reject) => {
    setTimeout(() => reject(new PositionFailure(3)), patience);
  });
  return Promise.race([answer, silence]);
}

function fix(): Promise<GeolocationCoordinates> {
  const settings = { enableHighAccuracy: true, timeout: patience, maximumAge: 60_000 };
  return new Promise((resolve, reject) => {
    // Browsers have none for pages that came over an open connection.
    if (!navigator.geolocation) return reject(new PositionFailure(2));
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve(coords),
      ({ code }) => reject(new PositionFailure(code)),
      settings,
    );
  });
}
