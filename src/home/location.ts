import { signal } from '@preact/signals';
import {
  beside,
  isApp,
  isWxBrowser,
  mapService,
  noAnswer,
  stored,
  toast,
  unlessSilent,
  whenShown,
} from 'shell';
import { askApp, locate, type Place, PositionFailure } from '../platform/position';
import { type Position, withRuntime } from '../platform/runtime';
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
/** Where the phone was when it was last found. Shops and offers nearby are looked for from here. */
export const point = signal(stored.record('point'));

/** Finds out where the shopper is. The shop is there meanwhile, and stays as it is when he does not tell. */
export function startLocation(): void {
  const silently = (reason: unknown) => reason instanceof PositionFailure || unlessSilent(reason);
  const follow = () => followNotes().catch(silently);
  whenShown(follow);
  if (isApp()) withRuntime((runtime) => geoLocation(askApp(runtime), !cityName.value).catch(silently));
  else if (cityName.value) follow();
  else findCity();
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
  isLocating.value = isWaitedFor;
  try {
    await myFun(await place);
  } finally {
    isLocating.value = false;
  }
}

/** The shopper shops where the phone is, unless he has chosen a city himself. */
async function myFun({ city, province, lng, lat }: Position & Partial<Place>): Promise<void> {
  point.value = { lng, lat };
  stored.set('point', point.value);
  // What lies nearby can be found all the same.
  if (!city) throw new PositionFailure(2);
  const codes = codesOf(await regionTable(), city, province || city);
  if (!stored.text('cityChosen')) shopIn(city, codes);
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
  else if (isApp()) inform('请在手机的“设置”中允许本应用使用位置信息，再重新定位');
  else if (isWxBrowser()) inform('请在手机的“设置”中允许微信使用位置信息，再重新打开本页');
  else inform('请在浏览器的网站设置中允许本站使用位置信息，再重新定位');
}

/** Beside every page that it opens, the app notes in which city the phone is, but not the city's codes. */
async function followNotes(): Promise<void> {
  const name = stored.text('cityName');
  if (!name) return;
  const isComplete = name === wholeCountry || stored.text('provinceCode');
  const codes = isComplete ? shopperPlace() : codesOf(await regionTable(), name);
  // He may have chosen another one meanwhile.
  if (stored.text('cityName') === name) shopIn(name, codes);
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
