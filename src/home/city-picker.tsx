/*
 * Draws the sheet in which a shopper picks a city, from the popular ones, from a table of
 * provinces and their cities, or by being located again. Opening it loads the table of regions
 * into a signal; until that is there a spinner or a retry button stands in its place. A tap on a
 * province only changes which cities are listed, while a tap on a city closes the sheet and passes
 * its name and codes on. The state lives outside the components, so the table loaded once is still
 * there at the next opening.
 */
import './city-picker.css';
import { signal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { Refusal, Retry, stored } from 'shell';
import type { ShopperPlace } from '../shell/values/region';
import { regionTable } from '../ui/forms/region-table';
import type { Regions } from '../ui/forms/regions';
import { Sheet } from '../ui/over/sheet';
import { citiesOf, codesOf, provincesOf, shortName, wholeName, wholeProvince } from './cities';
import { chooseCity, cityName, isLocating, relocate, wholeCountry } from './location';

const isOpen = signal(false);
const regions = signal<Regions | null>(null);
const hasFailed = signal(false);
/** The province whose cities are shown. */
const province = signal('');

/**
 * Names are kept whole, with 市, because codes are looked up by the whole name; the buttons show
 * them shortened.
 */
const hotCities = ['北京', '上海', '广州', '深圳', '杭州', '成都', '武汉', '西安'].map((name) => `${name}市`);

/** Lets the shopper choose where he shops. */
export async function checkLoc(): Promise<void> {
  isOpen.value = true;
  // Cleared before each attempt, so a retry shows the spinner again.
  hasFailed.value = false;
  try {
    regions.value = await regionTable();
    // The list opens at the shopper's stored province, or at the first of the table if none is
    // stored.
    province.value = stored.text('provinceCode') || (provincesOf(regions.value)[0]?.code ?? '');
  } catch (reason) {
    // Only a refusal leads to the retry button; any other error goes on to the caller.
    if (!(reason instanceof Refusal)) throw reason;
    hasFailed.value = true;
  }
}

function choose(name: string, codes?: ShopperPlace): void {
  isOpen.value = false;
  chooseCity(name, codes);
}

async function find(): Promise<void> {
  // If locating brings no result, the sheet stays open for a choice by hand.
  if (await relocate()) isOpen.value = false;
}

export function CityPicker() {
  return (
    <Sheet isOpen={isOpen} title="请选择城市" class="city-picker">
      <div class="cities-near">
        <button type="button" class="found" disabled={isLocating.value} onClick={find}>
          {isLocating.value ? '定位中...' : '重新定位'}
        </button>
        <City name={wholeCountry} />
        {regions.value && hotCities.map((name) => <City key={name} name={name} regions={regions.value} />)}
      </div>
      {regions.value ? (
        <Table regions={regions.value} />
      ) : (
        <p class="cities-wait">
          {hasFailed.value ? (
            <Retry again={checkLoc} />
          ) : (
            <i class="spinner" role="status" aria-label="正在加载" />
          )}
        </p>
      )}
    </Sheet>
  );
}

/**
 * A button for one popular city or the whole country. The codes are looked up at the tap; the
 * whole country is given no table and so passes none. 北京市 is a municipality and gets the code for
 * a whole province.
 */
function City({ name, regions }: { name: string; regions?: Regions | null }) {
  return (
    <button
      type="button"
      aria-pressed={name === cityName.value}
      onClick={() => choose(name, regions ? codesOf(regions, name) : undefined)}
    >
      {shortName(name)}
    </button>
  );
}

function Table({ regions }: { regions: Regions }) {
  const provinces = provincesOf(regions);
  // Undefined if the stored code isn't in the table; the entry for the whole province is then left
  // out.
  const chosen = provinces.find(({ code }) => code === province.value);
  const list = useRef<HTMLUListElement>(null);
  // Runs once, as the table appears, so that the list doesn't jump when another province is
  // tapped.
  useEffect(() => {
    const current = list.current?.querySelector<HTMLElement>('[aria-pressed=true]');
    // Puts the current province a third of the way down: with an offset of 900 and a height of
    // 600, the list scrolls to 900 - 200 = 700.
    if (list.current && current) list.current.scrollTop = current.offsetTop - list.current.clientHeight / 3;
  }, []);
  // Empty for a municipality, which leaves the entry for the whole as its one choice. Towns under
  // one heading share its code, so the entries are keyed by name.
  const cities = citiesOf(regions, province.value);
  return (
    <div class="cities">
      <ul ref={list} aria-label="省份">
        {provinces.map(({ code, name }) => (
          <li key={code}>
            <button
              type="button"
              aria-pressed={code === province.value}
              onClick={() => {
                province.value = code;
              }}
            >
              {shortName(name)}
            </button>
          </li>
        ))}
      </ul>
      {/* A new province begins at the top of its own list. */}
      <ul key={province.value} aria-label="城市">
        {chosen && (
          <Choice
            name={wholeName(chosen.name)}
            isCurrent={cityName.value === chosen.name}
            onClick={() => choose(chosen.name, { provinceCode: chosen.code, cityCode: wholeProvince })}
          />
        )}
        {cities.map(({ code, name }) => (
          <Choice
            key={name}
            name={shortName(name)}
            isCurrent={cityName.value === name}
            onClick={() => choose(name, { provinceCode: province.value, cityCode: code })}
          />
        ))}
      </ul>
    </div>
  );
}

function Choice({ name, isCurrent, onClick }: { name: string; isCurrent: boolean; onClick: () => void }) {
  return (
    <li>
      <button type="button" aria-pressed={isCurrent} onClick={onClick}>
        {name}
      </button>
    </li>
  );
}
