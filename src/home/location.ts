import { signal } from '@preact/signals';
import {
  beside,
  isApp,
  isAppAround,
  isWxBrowser,
  mapService,
  noAnswer,
  stored,
  toast,
  unlessSilent,
  whenShown,
} from 'shell';
import { askApp, locate, type Place, PositionFailure } from '../platform/position';
import { type Position, type Runtime, withRuntime } from '../platform/runtime';
import { type ShopperPlace, shopperPlace } from '../shell/values/region';
import { regionTable } from '../ui/forms/region-table';
import { moves } from '../ui/moves';
import { inform } from '../ui/over/dialog';
import { codesOf } from './cities';

export const wholeCountry = '全国';

// So an earlier version has kept a city without a name.
if (stored.text('cityName') === 'null') stored.remove('cityName');

/** The city that the shopper shops in, as the page's head names it. Empty until it is known. */
export const cityName = signal(stored.text('cityName') ?? '');
export const isLocating = signal(false);
/** Where the phone was found. Shops and offers nearby are looked for from here. */
export const point = signal(stored.record('point'));

const silently = (reason: unknown) => reason instanceof PositionFailure || unlessSilent(reason);

/** Finds out where the shopper is. The shop is there meanwhile, and stays as it is when he does not tell. */
export function startLocation(): void {
  const follow = () => followNotes().catch(silently);
  whenShown(follow);
  if (isApp()) withRuntime(followPhone);
  else if (cityName.value) follow();
  else findCity();
}

/** The app lives on while the phone goes to another city. */
function followPhone(runtime: Runtime): void {
  const find = () => geoLocation(askApp(runtime), !cityName.value).catch(silently);
  whenShown(find);
  find();
}

/** Where there was no connection, the tap that brings the page looks for him, too. Whoever refuses is not asked again. */
const findCity = beside(() =>
  geoLocation(locate(mapService)).catch((reason) => {
    if (!(reason instanceof PositionFailure)) throw reason;
    if (reason.code !== 1 && !cityName.value) throw noAnswer();
  }),
);

/** Keeps where the phone is. `isWaitedFor`: the page's head says that it is being found. */
async function geoLocation(place: Promise<Position & Partial<Place>>, isWaitedFor = true): Promise<void> {
  if (isWaitedFor) isLocating.value = true;
  try {
    await myFun(await place);
  } finally {
    if (isWaitedFor) isLocating.value = false;
  }
}

/** The shopper shops where the phone is, unless he has chosen a city himself. */
async function myFun({ city, province, lng, lat }: Position & Partial<Place>): Promise<void> {
  stored.set('point', { lng, lat });
  followPoint({ lng, lat });
  // What lies nearby can be found all the same.
  if (!city) throw new PositionFailure(2);
  const codes = await codesFor(city, province || city);
  if (!stored.text('cityChosen')) shopIn(city, codes);
}

/** How far the phone goes, in degrees, before other shops are near: some hundred metres. */
const reach = 0.005;

/** The lists of what is near stay as they are while the phone stays there. */
function followPoint({ lng, lat }: Pick<Position, 'lng' | 'lat'>): void {
  const last = point.value;
  if (!last || Math.hypot(lng - last.lng, lat - last.lat) > reach) point.value = { lng, lat };
}

/** For the shopper who asks to be found, and so waits for it. Resolves with whether he was. */
export async function relocate(): Promise<boolean> {
  stored.remove('cityChosen');
  try {
    await geoLocation(locate(mapService));
    return true;
  } catch (reason) {
    if (!(reason instanceof PositionFailure)) throw reason;
    // He may have chosen a city while he waited.
    if (!stored.text('cityChosen')) tellFailure(reason);
    return false;
  }
}

function tellFailure({ code }: PositionFailure): void {
  if (code !== 1) toast('没有找到您的位置，请选择城市', 1500);
  else if (isAppAround()) inform('请在手机的“设置”中允许本应用使用位置信息，再重新定位');
  else if (isWxBrowser()) inform('请在手机的“设置”中允许微信使用位置信息，再重新打开本页');
  else inform('请在浏览器的网站设置中允许本站使用位置信息，再重新定位');
}

/**
 * Another page may have found the phone elsewhere, or noted another city. An earlier version of the app has left some
 * without their codes.
 */
async function followNotes(): Promise<void> {
  const found = stored.record('point');
  if (found) followPoint(found);
  const name = stored.text('cityName');
  if (!name) return;
  const codes = await codesFor(name);
  // He may have chosen another one meanwhile.
  if (stored.text('cityName') === name) shopIn(name, codes);
}

/** The codes of the city in which he shops are known. Those of another one are looked up. */
async function codesFor(city: string, province?: string): Promise<ShopperPlace | undefined> {
  const isKnown = city === stored.text('cityName') && (city === wholeCountry || stored.text('provinceCode'));
  return isKnown ? shopperPlace() : codesOf(await regionTable(), city, province);
}

/** Shops where the shopper wants to, whatever the phone says later. */
export function chooseCity(name: string, codes?: ShopperPlace): void {
  stored.set('cityChosen', '1');
  isLocating.value = false;
  shopIn(name, codes);
}

/**
 * Shops in a city, in a whole province, or, without codes, wherever the mall sends goods to everybody. The codes of an
 * earlier place never stay beside the name of a new one.
 */
function shopIn(name: string, codes?: ShopperPlace): void {
  for (const key of ['provinceCode', 'cityCode'] as const) {
    const code = codes?.[key];
    if (code) stored.set(key, code);
    else stored.remove(key);
  }
  stored.set('cityName', name);
  cityName.value = name;
  const place = placeText();
  if (place === shownFor) return;
  shownFor = place;
  moves.value += 1;
}

/** What the goods on this page were chosen for. */
let shownFor = placeText();

function placeText(): string {
  return JSON.stringify([cityName.value, shopperPlace()]);
}
