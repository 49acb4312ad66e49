/*
 * Draws a sheet with a button for each level that can be chosen and, below, the entries of the
 * current one. A choice goes into the caller's `region` signal and moves the sheet on to the next
 * level, or closes it after the last. The table of regions is asked for when a sheet opens; until
 * it is there, a spinner or a notice takes the place of the entries.
 */
import './region-picker.css';
import { type Signal, useSignal, useSignalEffect } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { Sheet } from '../over/sheet';
import { Missing, needed } from '../waiting/needed';
import { regionTable } from './region-table';
import { type Entry, entriesOf, type Level, levels, type Region, type Regions, withChosen } from './regions';

/**
 * It stands outside the component, so all pickers share one table.
 */
const table = needed(regionTable);

/**
 * Lets somebody choose province, city and district, one after the other, in a sheet. `region` follows every choice, so
 * that it is incomplete until a district is chosen, which closes the sheet. It opens again where it was left.
 */
export function RegionPicker({ isOpen, region }: { isOpen: Signal<boolean>; region: Signal<Region> }) {
  // The level last opened. It gives way to an earlier one without a code: with `district` here and
  // an emptied region, the provinces are shown.
  const left = useSignal<Level>('province');
  // The page may have taken back what was chosen above.
  const level = levels.find((one) => one === left.value || !region.value[`${one}_code`]) ?? left.value;
  // How far each level's list was scrolled. A ref will do, since this is read only when a list is
  // first drawn.
  const positions = useRef<Partial<Record<Level, number>>>({});
  useSignalEffect(() => {
    if (isOpen.value) table.ask();
  });

  const choose = (entry: Entry, position: number) => {
    const next = levels[levels.indexOf(level) + 1];
    positions.current[level] = position;
    region.value = withChosen(region.value, level, entry);
    if (!next) {
      isOpen.value = false;
      return;
    }
    // These lists will hold other entries, so their old positions mean nothing. After a province,
    // city and district both begin at 0.
    for (const below of levels.slice(levels.indexOf(next))) positions.current[below] = 0;
    left.value = next;
  };

  return (
    <Sheet isOpen={isOpen} title="选择地区" class="region-picker">
      <div class="levels">
        {levels.map((one, place) => {
          // The first level has none above it and is always offered; the others wait for the code
          // of the one above.
          const above = levels[place - 1];
          return (
            (!above || region.value[`${above}_code`]) && (
              <button
                key={one}
                type="button"
                aria-current={one === level || undefined}
                onClick={() => {
                  left.value = one;
                }}
              >
                {region.value[one] || '请选择'}
              </button>
            )
          );
        })}
        <button
          type="button"
          class="cancel"
          onClick={() => {
            isOpen.value = false;
          }}
        >
          取消
        </button>
      </div>
      {table.answer.value ? (
        <Entries
          key={level}
          table={table.answer.value}
          level={level}
          region={region.value}
          position={positions.current[level]}
          choose={choose}
        />
      ) : (
        <div class="entries">
          {table.isMissing.value ? (
            <Missing of={table} />
          ) : (
            <i class="spinner" role="status" aria-label="正在加载" />
          )}
        </div>
      )}
    </Sheet>
  );
}

function Entries({
  table,
  level,
  region,
  position,
  choose,
}: {
  table: Regions;
  level: Level;
  region: Region;
  /** Where the list stood when one of its entries was chosen. */
  position?: number;
  choose: (entry: Entry, position: number) => void;
}) {
  const list = useRef<HTMLUListElement>(null);
  // Runs once for each list, before it is painted. The `key` at the call makes a new list for
  // every level, so the empty dependencies are enough.
  useLayoutEffect(() => {
    const box = list.current;
    if (!box) return;
    const current = box.querySelector<HTMLElement>('[aria-pressed=true]');
    // A noted 0 counts as a position. Without one, the chosen entry comes a third of the way down:
    // at 600 in a box 300 high, the list scrolls to 500.
    box.scrollTop = position ?? (current ? current.offsetTop - box.clientHeight / 3 : 0);
  }, []);
  return (
    <ul class="entries" ref={list}>
      {entriesOf(table, level, region).map((entry) => (
        <li key={entry.code}>
          <button
            type="button"
            class="go"
            aria-pressed={entry.code === region[`${level}_code`]}
            onClick={() => choose(entry, list.current?.scrollTop ?? 0)}
          >
            {entry.name}
          </button>
        </li>
      ))}
    </ul>
  );
}
