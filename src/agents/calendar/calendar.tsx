import './calendar.css';
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import type { Day } from '../../ui/forms/days';
import { isSameDay, today } from '../today';
import { daysShown, getLunarDayName } from './month';

const days_CH = ['一', '二', '三', '四', '五', '六', '日'];
const months_CH = [...'一二三四五六七八九十', '十一', '十二'].map((number) => `${number}月`);

/**
 * A month of days, each with its name in the lunar calendar. Arrows and swipes turn the month, and so does a tap on a
 * day of another one; a tap on a day of this one tells the page. The chosen day's month comes up by itself.
 */
export function SimpleCalendar({ chosen, choose }: { chosen: Day; choose: (day: Day) => void }) {
  const shown = useSignal<[year: number, month: number]>([chosen[0], chosen[1]]);
  const [year, month] = shown.value;
  useEffect(() => {
    shown.value = [chosen[0], chosen[1]];
  }, [chosen]);
  const turn = (by: 1 | -1) => {
    const first = new Date(year, month - 1 + by);
    shown.value = [first.getFullYear(), first.getMonth() + 1];
  };
  const swipe = useSwipe(turn);

  return (
    <section class="calendar" {...swipe}>
      <header>
        <h2 aria-live="polite">
          {year}年 {months_CH[month - 1]}
        </h2>
        <button type="button" aria-label="上个月" onClick={() => turn(-1)} />
        <button type="button" aria-label="下个月" class="next" onClick={() => turn(1)} />
      </header>
      <ol class="weekdays" aria-hidden="true">
        {days_CH.map((name, place) => (
          <li
            key={name}
            class={(new Date(today.value.join('/')).getDay() + 6) % 7 === place ? 'present' : ''}
          >
            {name}
          </li>
        ))}
      </ol>
      <ol class="days">
        {daysShown(year, month).map((day) => {
          const isOther = day[1] !== month;
          const turnTo = () => turn(new Date(day.join('/')) < new Date(year, month - 1) ? -1 : 1);
          return (
            <li key={day.join('-')}>
              <button
                type="button"
                class={isOther ? 'other' : ''}
                aria-label={`${day[0]}年${day[1]}月${day[2]}日`}
                aria-pressed={!isOther && isSameDay(day, chosen)}
                aria-current={!isOther && isSameDay(day, today.value) ? 'date' : undefined}
                onClick={() => (isOther ? turnTo() : choose(day))}
              >
                {day[2]}
                <small>{getLunarDayName(day)}</small>
              </button>
            </li>
          );
        })}
      </ol>
    </section>
  );
}

/** How far a finger goes before it means to turn the page, in px. */
const threshold = 50;

/** Tells of a finger that goes to the left (1) or to the right (-1), and not up or down. */
function useSwipe(turn: (by: 1 | -1) => void) {
  const start = useRef<Touch | undefined>(undefined);
  return {
    onTouchStart({ touches }: TouchEvent) {
      start.current = touches.length === 1 ? touches[0] : undefined;
    },
    onTouchEnd({ changedTouches: [end] }: TouchEvent) {
      if (!start.current || !end) return;
      const across = end.clientX - start.current.clientX;
      const down = end.clientY - start.current.clientY;
      if (Math.abs(across) > threshold && Math.abs(across) > 2 * Math.abs(down)) turn(across < 0 ? 1 : -1);
    },
  };
}
