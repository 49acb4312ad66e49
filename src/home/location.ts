import { signal } from '@preact/signals';
import { library, mapService, stored, toast } from 'shell';
import { locate, type Place, PositionFailure } from '../platform/position';
import type { ShopperPlace } from '../shell/values/region';
import { codesOf, type Regions } from './cities';

export const wholeCountry = '全国';

/** The city that the shopper shops in, as the page's head names it. Empty until it is known. */
export const cityName = signal(stored.text('cityName') ?? '');
export const isLocating = signal(false);
/** Where the phone was when it was last found. Shops and offers nearby are looked for from here. */
export const point = signal(stored.record('point'));
/** Counts the moves to another place: other goods are sold there, and other shops are near. */
export const moves = signal(0);

export const regionTable = async (): Promise<Regions> =>
  (await library<typeof import('../libraries/regions')>('regions')).regions;

/** Finds the phone and shops where it is. Resolves with whether it was found. */
export async function geoLocation(): Promise<boolean> {
  if (isLocating.value) return false;
  isLocating.value = true;
  try {
    await myFun(await locate(mapService));
    return true;
  } catch (reason) {
    if (!(reason instanceof PositionFailure)) throw reason;
    return false;
  } finally {
    isLocating.value = false;
  }
}

/** For the shopper who asked to be found, and so waits for it. */
export async function relocate(): Promise<boolean> {
  const isFound = await geoLocation();
  if (!isFound) toast('没有找到您的位置，请选择城市', 1500);
  return isFound;
}

/** Keeps what the map service found. */
async function myFun({ city, province, lng, lat }: Place): Promise<void> {
  point.value = { lng, lat };
  stored.set('point', point.value);
  chooseCity(city, codesOf(await regionTable(), city, province));
}

/** The app notes the city's name when it starts, but not its codes. */
export async function completeCity(): Promise<void> {
  if (!cityName.value || cityName.value === wholeCountry || stored.text('provinceCode')) return;
  const codes = codesOf(await regionTable(), cityName.value);
  if (codes) chooseCity(cityName.value, codes);
}

/**
 * Shops in a city, in a whole province, or, without codes, wherever the mall sends goods to everybody. The codes of an
 * earlier place never stay beside the name of a new one.
 */
export function chooseCity(name: string, codes?: ShopperPlace): void {
  for (const key of ['provinceCode', 'cityCode'] as const) {
    const code = codes?.[key];
    if (code) stored.set(key, code);
    else stored.remove(key);
  }
  stored.set('cityName', name);
  cityName.value = name;
  moves.value += 1;
}
