import { randomString } from 'shell';
import { choiceOf, chosenTexts, findUnchosen, type Specification } from '../../catalogue/specifications';
import { keepUnsent } from '../../ui/forms/unsent';
import { remembered } from '../../ui/remembered';

/** Goods that a store has taken in. */
export interface StockRow {
  /** Tells the mall that it is still the same row, however often it is sent. */
  mark: string;
  /** What stands in the field of the product's name. */
  text: string;
  product: { id: number; name: string } | null;
  /** Of the sizes, colours and the like that the product has: the ids of the chosen ones, and what they are called. */
  ids: number[];
  attribute: string;
  number: string;
  /** `sent`: nobody knows yet whether the mall has noted it. */
  state: 'open' | 'sent' | 'added';
}

const newRow = (): StockRow => ({
  mark: randomString(),
  text: '',
  product: null,
  ids: [],
  attribute: '',
  number: '0',
  state: 'open',
});

/** What was added stays known over a reload, and what was typed while its member signs in again. */
export const rows = remembered<StockRow[]>('rows', [newRow()]);
keepUnsent({ rows });

export const addRow = () => {
  rows.value = [...rows.value, newRow()];
};

/** All of it is in stock. Who comes back to the page has something new. */
export const clearRows = () => {
  rows.value = [newRow()];
};

export function change({ mark }: StockRow, changed: Partial<StockRow>): void {
  rows.value = rows.value.map((row) => (row.mark === mark ? { ...row, ...changed } : row));
}

export const isLocked = ({ state }: StockRow) => state !== 'open';

/** Whoever types into the name of a chosen product wants another one. */
export function in_input(row: StockRow, text: string): void {
  change(row, row.product ? { product: null, text: '', ids: [], attribute: '' } : { text });
}

/** A whole number of pieces, as far as there is one. */
export function wholeNumber(text: string): string {
  const number = Number.parseInt(text, 10);
  return Number.isNaN(number) ? '' : String(number);
}

/** Chooses a value, such as a size, in place of the other ones of its kind. */
export function choose(
  row: StockRow,
  specifications: readonly Specification[],
  { values }: Specification,
  id: number,
): void {
  const others = row.ids.filter((one) => values.every((value) => value.id !== one));
  const ids = [...others, id];
  const choice = choiceOf(specifications, ids);
  const pairs: string[] = JSON.parse(chosenTexts(specifications, choice).attribute);
  change(row, { ids, attribute: findUnchosen(specifications, choice).length ? '' : pairs.join(',') });
}

export type Part = 'product' | 'attribute' | 'number';

/** What a row still lacks. One in which nothing was chosen is none. */
export function lacking(row: StockRow, hasSpecifications: boolean): Part[] {
  if (isBlank(row)) return [];
  const isThere: [Part, boolean][] = [
    ['product', Boolean(row.product)],
    ['attribute', !hasSpecifications || Boolean(row.attribute)],
    ['number', Number.parseInt(row.number, 10) >= 0],
  ];
  return isThere.flatMap(([part, is]) => (is ? [] : part));
}

export const isBlank = ({ product, text, number }: StockRow) => !product && !text && !Number(number);
