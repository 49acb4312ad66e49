import './choose-one.css';
import { signal } from '@preact/signals';
import { drawLayer } from 'shell';
import { Sheet } from '../over/sheet';

/** Lets somebody choose one of a few things in a sheet. Resolves with its place, or with nothing when he closes it. */
export function chooseOne(title: string, names: string[], chosen?: number): Promise<number | undefined> {
  return new Promise((resolve) => {
    const isOpen = signal(true);
    const answer = (place?: number) => {
      resolve(place);
      isOpen.value = false;
    };
    // Closed in whichever way, the sheet has been answered.
    isOpen.subscribe((open) => open || resolve(undefined));
    drawLayer(
      'choose-one',
      <Sheet key={Date.now()} isOpen={isOpen} title={title}>
        <ul class="choose-one">
          {names.map((name, place) => (
            <li key={place}>
              <button type="button" aria-pressed={place === chosen} onClick={() => answer(place)}>
                {name}
              </button>
            </li>
          ))}
        </ul>
      </Sheet>,
    );
  });
}
