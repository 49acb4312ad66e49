import { signal } from '@preact/signals';
import { $_GET, ask, asList, decoded } from 'shell';
import { remembered } from '../../ui/remembered';
import type { Problem } from '../problems';

/** Which screen the page shows: "1" to correct questions, "2" to add one, else to search for answers. */
export const classify = $_GET.classify ?? '';

/** What was searched last, and how: exactly (1), or for something like it (2). */
export const keyword = remembered('keyword', decoded($_GET.keyword));
export const type = remembered<1 | 2>('type', Number.parseInt($_GET.type ?? '', 10) === 2 ? 2 : 1);

/** What stands in the search field. */
export const typed = signal(keyword.value);

export async function findProblems(): Promise<Problem[]> {
  const found = await ask<{ list?: Problem[] } | null>('esProblem/search', {
    keyword: keyword.value,
    type: type.value,
  });
  return asList(found?.list);
}
