/*
 * Draws the three region lists from one table, which maps a code to the entries below it. The
 * table is shared by all drawings and asked for in an effect; choices go straight into the form's
 * signals, and each one decides what the next list offers.
 */
import { type Signal, useSignalEffect } from '@preact/signals';
import { regionTable } from '../../ui/forms/region-table';
import { Missing, needed } from '../../ui/waiting/needed';
import { regionFields } from './form';

const table = needed(regionTable);
/** Holds the provinces. */
const country = '86';
const prompts = ['请选择省份', '请选择城市', '请选择地区'];

/** Province, city and district, one list below the other. What was chosen below one goes with it. */
export function RegionLists({ values }: { values: Record<string, Signal<string> | undefined> }) {
  // `void` keeps the result of `ask` from being taken for the effect's cleanup.
  useSignalEffect(() => void table.ask());
  const codes = regionFields.map((name) => values[name]?.value ?? '');
  // Choosing province '330000' at place 0 empties city and district; a choice at place 1 leaves
  // the province alone.
  const choose = (place: number, code: string) => {
    for (const [at, name] of regionFields.entries()) {
      const field = values[name];
      if (field && at >= place) field.value = at === place ? code : '';
    }
  };
  if (table.isMissing.value) return <Missing of={table} />;
  return (
    <ul class="region-lists">
      {prompts.map((prompt, place) => {
        const above = place ? codes[place - 1] : country;
        // With nothing chosen above, or no table yet, a list holds just its prompt.
        const entries = Object.entries((above && table.answer.value?.[above]) || {});
        return (
          <li key={prompt} class="go">
            <select
              aria-label={prompt}
              class={codes[place] ? undefined : 'unset'}
              value={codes[place]}
              onChange={({ currentTarget }) => choose(place, currentTarget.value)}
            >
              <option value="">{prompt}</option>
              {entries.map(([code, name]) => (
                <option key={code} value={code}>
                  {name}
                </option>
              ))}
            </select>
          </li>
        );
      })}
    </ul>
  );
}
