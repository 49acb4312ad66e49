import './day-picker.css';
import { type Signal, signal, useSignal } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { drawLayer } from 'shell';
import { Sheet } from '../over/sheet';
import { type Day, daysIn, readDay, within, writeDay } from './days';

/**
 * Lets somebody choose a day in a sheet, by its year, month and day. Days are written as 2015-02-05. Resolves with
 * nothing when he closes it.
 */
export function chooseDay({
  title,
  start,
  from = '1900-01-01',
  to,
  isMonth = false,
}: {
  title: string;
  /** The day to begin with. */
  start: string;
  from?: string;
  to: string;
  /** Only the year and the month are asked for. */
  isMonth?: boolean;
}): Promise<string | undefined> {
  return new Promise((resolve) => {
    const isOpen = signal(true);
    const range = { from: readDay(from), to: readDay(to) };
    const chosen = signal(within(readDay(start), range));
    // Closed in whichever way, the sheet has been answered.
    isOpen.subscribe((open) => open || resolve(undefined));
    const take = () => {
      resolve(writeDay(chosen.value));
      isOpen.value = false;
    };
    drawLayer(
      'day-picker',
      <Sheet key={Date.now()} isOpen={isOpen} title={title} class="day-picker">
        <Wheels chosen={chosen} {...range} isMonth={isMonth} />
        <footer>
          <button type="button" class="button wide" onClick={take}>
            确定
          </button>
        </footer>
      </Sheet>,
    );
  });
}

function Wheels({
  chosen,
  from,
  to,
  isMonth,
}: {
  chosen: Signal<Day>;
  from: Day;
  to: Day;
  isMonth: boolean;
}) {
  const [year, month, day] = chosen.value;
  const turn = (changed: Day) => {
    chosen.value = within(changed, { from, to });
  };
  const isFirstYear = year === from[0];
  const isLastYear = year === to[0];
  const firstMonth = isFirstYear ? from[1] : 1;
  const lastMonth = isLastYear ? to[1] : 12;
  const firstDay = isFirstYear && month === from[1] ? from[2] : 1;
  const lastDay = isLastYear && month === to[1] ? to[2] : daysIn(year, month);
  return (
    <div class="wheels">
      <Wheel unit="年" first={from[0]} last={to[0]} value={year} turn={(year) => turn([year, month, day])} />
      <Wheel
        unit="月"
        first={firstMonth}
        last={lastMonth}
        value={month}
        turn={(month) => turn([year, month, day])}
      />
      {!isMonth && (
        <Wheel
          unit="日"
          first={firstDay}
          last={lastDay}
          value={day}
          turn={(day) => turn([year, month, day])}
        />
      )}
    </div>
  );
}

/** Numbers under a window that shows the chosen one in its middle. The phone's own scrolling turns it. */
function Wheel({
  unit,
  first,
  last,
  value,
  turn,
}: {
  unit: string;
  first: number;
  last: number;
  value: number;
  turn: (value: number) => void;
}) {
  const list = useRef<HTMLUListElement>(null);
  const resting = useRef(0);
  /** While a finger or its push moves the wheel, it follows nothing else. */
  const isTurning = useSignal(false);
  const place = value - first;

  useLayoutEffect(() => {
    const box = list.current;
    if (box && !isTurning.value) box.scrollTop = place * heightIn(box);
  }, [place, isTurning.value]);

  const follow = () => {
    const box = list.current;
    if (!box) return;
    clearTimeout(resting.current);
    const next = first + Math.round(box.scrollTop / heightIn(box));
    if (next !== value) {
      isTurning.value = true;
      turn(Math.min(next, last));
    }
    resting.current = window.setTimeout(() => {
      isTurning.value = false;
    }, 150);
  };

  return (
    <ul ref={list} onScroll={follow} aria-label={unit}>
      {Array.from({ length: last - first + 1 }, (_, at) => (
        <li key={first + at}>
          <button type="button" aria-pressed={at === place} onClick={() => turn(first + at)}>
            {first + at}
            {unit}
          </button>
        </li>
      ))}
    </ul>
  );
}

const heightIn = (box: HTMLElement) => box.firstElementChild?.getBoundingClientRect().height || 1;
