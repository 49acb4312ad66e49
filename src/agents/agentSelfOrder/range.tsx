/*
 * Asks for a range of days in a sheet and hands it to the caller. The chosen days and the state
 * live outside `askForRange`, so they are still there when the sheet is opened again, whether for
 * searching or for exporting. On submitting, `rangeOf` turns the two days into a range or into a
 * text that says why it can't.
 */
import { signal } from '@preact/signals';
import { drawLayer, get_datetime, toast } from 'shell';
import { chooseDay } from '../../ui/forms/day-picker';
import { Choice, Row } from '../../ui/forms/form-rows';
import { Sheet } from '../../ui/over/sheet';
import { type Range, rangeOf } from '../self-orders';

const start = signal('');
const end = signal('');
/**
 * Handed to `use` even when the sheet doesn't ask for it. A caller that doesn't set `asksState`
 * should ignore the second argument, as a search does.
 */
const isEnd = signal(true);

/**
 * Works for either day, as it is given the signal to fill. The picker begins at the day set
 * before, or else at today. If it closes without a day, the earlier one stays.
 */
const choose = async (day: typeof start, title: string) => {
  const today = get_datetime().date1;
  const chosen = await chooseDay({ title, start: day.value || today, from: '2019-01-01', to: today });
  if (chosen) day.value = chosen;
};

/**
 * Asks for the first and the last day of a range, and hands it to `use` once it is one. With `asksState` it also asks
 * whether finished orders are wanted.
 */
export function askForRange(
  title: string,
  use: (range: Range, isEnd: boolean) => void,
  { asksState = false, button = '搜索' } = {},
): void {
  const isOpen = signal(true);
  const submit = () => {
    const range = rangeOf(start.value, end.value);
    // A text means that the days make no range: it is shown, and the sheet stays open with what
    // was chosen.
    if (typeof range === 'string') return toast(range, 1000);
    isOpen.value = false;
    use(range, isEnd.value);
  };
  // The key differs from one opening to the next, so Preact builds a fresh sheet with its own
  // `isOpen` instead of going on with one that was closed.
  drawLayer(
    'order-range',
    <Sheet key={Date.now()} isOpen={isOpen} title={title} class="order-range">
      <Fields asksState={asksState} />
      <footer>
        <button type="button" class="button wide" onClick={submit}>
          {button}
        </button>
      </footer>
    </Sheet>,
  );
}

/**
 * Reads the signals itself, so a newly chosen day shows up while the sheet is open.
 */
const Fields = ({ asksState }: { asksState: boolean }) => (
  <div class="form-rows">
    {asksState && (
      <Row label="是否完成">
        <div class="states">
          {[true, false].map((state) => (
            <button
              key={String(state)}
              type="button"
              aria-pressed={isEnd.value === state}
              onClick={() => {
                isEnd.value = state;
              }}
            >
              {state ? '是' : '否'}
            </button>
          ))}
        </div>
      </Row>
    )}
    <Choice
      label="开始时间"
      placeholder="请选择开始时间"
      text={start.value}
      choose={() => choose(start, '选择日期')}
    />
    <Choice
      label="结束时间"
      placeholder="请选择结束时间"
      text={end.value}
      choose={() => choose(end, '选择日期')}
    />
  </div>
);
