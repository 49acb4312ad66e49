import { computed } from '@preact/signals';
import { ask, asList } from 'shell';
import { needed } from '../waiting/needed';
import { isOfKind, type PageModule, readBackground, readItems } from './content';
import { Modules } from './modules';

/**
 * What the operator has arranged for a page other than the home page: 1 the member centre and the draw page, 2 the
 * sign-in page, from 3 on the topics.
 */
export function pageModules(type: number | string = 1) {
  const list = needed(async () => {
    // The time keeps an earlier answer from being served again.
    const question = { type: type || 1, time: Date.now() };
    const sent = await ask<{ list?: PageModule[] } | null>('common/find_column_personal', question);
    return asList<PageModule>(sent?.list);
  });

  /** For the whole page, where an advert among the modules asks for one. */
  const background = computed(() => {
    const adverts = (list.answer.value ?? []).filter(isOfKind(20));
    const titles = adverts.flatMap(({ content }) => readItems(content)[0] ?? []).map(({ title }) => title);
    return titles.map(readBackground).filter(Boolean).pop();
  });

  const View = () => <Modules list={list.answer.value} of={list} place="page" />;

  return { ...list, background, View };
}
