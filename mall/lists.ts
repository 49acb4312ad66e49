import { Reply } from './answer';

/** The part of a list that was asked for by offset `x` and count `y`. */
export function page<Row>(list: readonly Row[], { x = '0', y = '10' }: Record<string, string>): Row[] {
  return list.slice(Number(x), Number(x) + Number(y));
}

/** The part that was asked for by the number of its page, from 1 on. */
export function numberedPage<Row>(
  list: readonly Row[],
  { page: number = '1', perpage = '10' }: Record<string, string>,
): Row[] {
  return page(list, { x: String((Number(number) - 1) * Number(perpage)), y: perpage });
}

/** What `page` gives, with the number of all rows beside it. */
export function counted<Row>(list: readonly Row[], params: Record<string, string>): Reply {
  return new Reply(page(list, params), { total: list.length });
}
