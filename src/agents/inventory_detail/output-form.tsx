/*
 * Lets a store note what went out of a product: a day, and rows that each pair a specification
 * with a number. Both live in signals outside the components, so closing the sheet doesn't lose
 * them. Edits put a new array in place of the old one, since a signal tells of a new value but not
 * of a change inside it. Submitting checks the rows against the stock in the product detail, sends
 * them as one request and renews the page behind the sheet.
 */
import { signal } from '@preact/signals';
import { drawLayer, get_datetime, toast } from 'shell';
import { chooseOne } from '../../ui/forms/choose-one';
import { chooseDay } from '../../ui/forms/day-picker';
import { Choice, Row } from '../../ui/forms/form-rows';
import { keepUnsent } from '../../ui/forms/unsent';
import { oneAtATime } from '../../ui/one-at-a-time';
import { type Look, sendOnce } from '../../ui/outcome';
import { Sheet } from '../../ui/over/sheet';
import { shownText } from '../../ui/texts/kept-text';
import { getTimestamp } from '../time-ranges';
import { type OutputRow, readOutput } from './output';
import { get_product_detail, id, renew } from './stock';

const isOpen = signal(false);
const day = signal('');
const rows = signal<OutputRow[]>([]);
keepUnsent({ day, rows });

/** Opens the form in which a store notes what went out. What was entered stays until it has been noted. */
export function set_popup(): void {
  // Makes sure that the form opens with at least one row, and leaves rows from an earlier visit
  // alone.
  if (!rows.value.length) addSpec();
  drawLayer('output-form', <OutputForm />);
  isOpen.value = true;
}

const close = () => {
  isOpen.value = false;
};

/** What one can choose between: sizes, colours and the like. */
const specifications = () =>
  (get_product_detail.answer.value?.productStocks ?? []).flatMap(
    ({ productAttributeNames }) => productAttributeNames || [],
  );

/** Begins with what stands in no other row. */
function blankRow(others: readonly OutputRow[] = []): OutputRow {
  const all = specifications();
  // With red, blue and grey to choose from and red in a row already, this finds blue. Once all are
  // taken, the new row repeats the first one, and a product without specifications gets an empty
  // name.
  const next = all.find((one) => others.every(({ names }) => names !== one));
  return { names: next ?? all[0] ?? '', number: '' };
}

function addSpec(): void {
  rows.value = [...rows.value, blankRow(rows.value)];
}

function change(place: number, changed: Partial<OutputRow>): void {
  rows.value = rows.value.map((row, at) => (at === place ? { ...row, ...changed } : row));
}

const lookAtRecords: Look = {
  text: '没有收到结果，出货量可能已经记录。请先核对出货记录，再决定是否重新提交。',
  lead: { name: '查看记录', follow: close },
};

const submit = oneAtATime(async () => {
  const detail = get_product_detail.answer.value;
  if (!detail) return;
  if (!day.value) return toast('请选择日期', 1000);
  const { startDay } = getTimestamp(day.value.replace(/-/g, '/'));
  // Gives either the entries or the text of what is wrong. Rows of the same specification count
  // together, so 2 and 2 out of a stock of 3 are refused although each would fit alone.
  const entries = readOutput(rows.value, { id, day_time: startDay, detail });
  if (typeof entries === 'string') return toast(entries, 1000);
  const agentStoreOutputs = JSON.stringify(entries);
  const doubt = { wish: true, look: lookAtRecords } as const;
  // Renews after a failure too, as the output may have been recorded without an answer. The
  // failure is then thrown on, which skips the lines below: the sheet stays open and keeps its
  // rows.
  await sendOnce('phone/agent/order/retail_store_output', { agentStoreOutputs }, doubt).finally(() => {
    renew();
  });
  close();
  // Only the rows start anew; the day stays as it is for the next entry.
  rows.value = [blankRow()];
  toast('新增出货记录成功', 1000);
});

async function chooseDate(): Promise<void> {
  const to = get_datetime().date1;
  // Opens at the day chosen before, or else at the last one allowed. Without a choice the old day
  // stays.
  const chosen = await chooseDay({ title: '选择日期', start: day.value || to, from: '2019-01-01', to });
  if (chosen) day.value = chosen;
}

async function chooseSpecification(place: number): Promise<void> {
  const all = specifications();
  // The list shows readable texts, but places are counted in the raw names, which is what a row
  // keeps.
  const present = all.indexOf(rows.value[place]?.names ?? '');
  const chosen = await chooseOne('选择规格', all.map(shownText), present);
  // Compares with undefined because place 0, the first specification, is a valid choice.
  if (chosen !== undefined) change(place, { names: all[chosen] });
}

const OutputForm = () => (
  <Sheet isOpen={isOpen} title="新增出货信息" class="output-form" isFirm>
    <div class="form-rows">
      <Choice label="出货日期" placeholder="选择日期" text={day.value} choose={chooseDate} />
    </div>
    {rows.value.map((row, place) => (
      <Goods key={place} of={row} place={place} />
    ))}
    {specifications().length > 0 && (
      <button type="button" class="button soft" onClick={addSpec}>
        添加规格
      </button>
    )}
    <footer class="answers">
      <button type="button" class="button soft grey" onClick={close}>
        取消
      </button>
      <button type="button" class="button" aria-busy={submit.isBusy.value} onClick={submit}>
        确定
      </button>
    </footer>
  </Sheet>
);

/**
 * The number stays text as it was typed and is read only on submitting, where "3件" counts as 3 and
 * "x3" as nothing.
 */
const Goods = ({ of: { names, number }, place }: { of: OutputRow; place: number }) => (
  <div class="form-rows">
    {specifications().length > 0 && (
      <Choice label="规格" text={shownText(names)} choose={() => chooseSpecification(place)} />
    )}
    <Row label="出货量">
      <input
        inputMode="numeric"
        aria-label="出货量"
        placeholder="出货量"
        value={number}
        onInput={({ currentTarget }) => change(place, { number: currentTarget.value })}
      />
    </Row>
  </div>
);
