import { $_GET, decoded, pageKey, passing, toast } from 'shell';
import type { MapPlace } from '../platform/map';
import { locatePhone, whereabouts } from '../ui/maps/whereabouts';

/** The place that merchants are near to. The city in which the shopper shops stays as it is. */
interface Here extends MapPlace {
  city: string;
}

const isHome = pageKey === 'alliance/index';

/** Whoever links to the alliance may say where the shopper is: by all three, or not at all. It holds for this visit. */
function namedPlace(): Here | undefined {
  const { lng = '', lat = '', city = '' } = $_GET;
  const place = { lng: Number(lng || Number.NaN), lat: Number(lat || Number.NaN), city: decoded(city) };
  if (!place.city || Number.isNaN(place.lng + place.lat)) return undefined;
  passing.set('pointMini', { lng, lat });
  if (isHome) passing.set('allianceIndexUrl', `${pageKey}.html?lng=${lng}&lat=${lat}&city=${$_GET.city}`);
  return place;
}

/** Where the pages begin that a shopper comes to first: they name the city, and say for the others where he is. */
export const here = whereabouts<Here>(async () => {
  const named = namedPlace();
  if (named) return named;
  passing.remove('pointMini');
  if (isHome) passing.remove('allianceIndexUrl');
  return locatePhone();
});

/** Looks where the shopper is. Lists begin anew at another place; what is drawn for the first one asks by itself. */
export async function findAgain(restart: () => void): Promise<void> {
  const isAgain = Boolean(here.place.value);
  const isFound = await here.find();
  if (!isAgain) return;
  if (isFound) restart();
  else toast('没有找到您的位置', 1000);
}

/** The same as `here` for the pages behind them. */
export const hereAsBefore = whereabouts<MapPlace>(async () => {
  const { lng, lat } = passing.record('pointMini') ?? {};
  return lng && lat ? { lng: Number(lng), lat: Number(lat) } : locatePhone();
});
