/*
 * Draws the head from the columns that the page hands over and from the signals of the location,
 * which draw it again when they change. The strip gets `tabIndex` as a signal, not as a number, so
 * that it shares one current tab with the pager below.
 */
import './head.css';
import type { Signal } from '@preact/signals';
import { isForAgents } from 'shell';
import { openSearch } from '../catalogue/open-search';
import { TabStrip } from '../ui/lists/tab-strip';
import { shortName } from './cities';
import { checkLoc } from './city-picker';
import { cityName, isLocating, relocate } from './location';
import type { HomeColumn } from './records';

/** The page's head: the shopper's city, the way to the search, and the tabs. */
export function Head({
  columns,
  tabIndex,
  showsOnlyTab,
}: {
  columns: HomeColumn[];
  tabIndex: Signal<number>;
  /**
   * Matters only for exactly one column: the strip is then left out unless this is set.
   */
  showsOnlyTab?: boolean;
}) {
  // Locating comes before a known city, and an empty short name gives the invitation to choose
  // one.
  const city = isLocating.value ? '定位中...' : shortName(cityName.value) || '选择城市';
  return (
    <header class="home-head">
      <div class="home-search">
        <button type="button" class="city" aria-label={`城市：${city}`} onClick={checkLoc}>
          <span>{city}</span>
        </button>
        {!isForAgents && (
          <button type="button" class="field" onClick={openSearch}>
            请输入关键字
          </button>
        )}
        <button
          type="button"
          class="locate"
          aria-label="重新定位"
          disabled={isLocating.value}
          onClick={() => relocate()}
        />
      </div>
      {/* Until they are known there is room for them. */}
      {(columns.length !== 1 || showsOnlyTab) && (
        <TabStrip class="home-tabs" names={columns.map((column) => column.column_name)} current={tabIndex} />
      )}
    </header>
  );
}
