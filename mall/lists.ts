import { Reply } from './answer';

/** The part of a list that was asked for by offset `x` and count `y`. */
export function page<Row>(list: readonly Row[], { x = '0', y = '10' }: Record<string, string>): Row[] {
  return list.slice(Number(x), Number(x) + Number(y));
}

/** The same, with the number of all rows beside it. */
export function counted<Row>(list: readonly Row[], params: Record<string, string>): Reply {
  return new Reply(page(list, params), { total: list.length });
}
