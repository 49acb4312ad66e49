import { $_GET, decoded, pageKey, stored, toast } from 'shell';
import type { MapPlace } from '../platform/map';
import { locatePhone, whereabouts } from '../ui/maps/whereabouts';

/** The place that merchants are near to. The city in which the shopper shops stays as it is. */
interface Here extends MapPlace {
  city: string;
}

/** Whoever links to the alliance may say where the shopper is: by all three, or not at all. */
function namedPlace(): Here | undefined {
  const { lng = '', lat = '', city = '' } = $_GET;
  const place = { lng: Number(lng || Number.NaN), lat: Number(lat || Number.NaN), city: decoded(city) };
  if (!place.city || Number.isNaN(place.lng + place.lat)) return undefined;
  stored.set('pointMini', { lng, lat });
  if (pageKey === 'alliance/index')
    stored.set('allianceIndexUrl', `${pageKey}.html?lng=${lng}&lat=${lat}&city=${$_GET.city}`);
  return place;
}

/** Where the pages begin that a shopper comes to first: they name the city, and say for the others where he is. */
export const here = whereabouts<Here>(async () => {
  const named = namedPlace();
  if (named) return named;
  stored.remove('pointMini');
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
  const { lng, lat } = stored.record('pointMini') ?? {};
  return lng && lat ? { lng: Number(lng), lat: Number(lat) } : locatePhone();
});
