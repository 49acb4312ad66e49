import { signal } from '@preact/signals';
import { askModules } from './ask-modules';
import { type PageModule, readBackground, readItems } from './content';
import { Modules } from './modules';

/**
 * What the operator has arranged for a page other than the home page: 1 the member centre and the draw page, 2 the
 * sign-in page, from 3 on the topics. `load` resolves with the modules once they are drawn, and never rejects.
 */
export function pageModules(type: number | string = 1) {
  const drawn = signal<PageModule[]>([]);
  /** For the whole page, where an advert among the modules asks for one. */
  const background = signal<string | undefined>(undefined);

  async function load(): Promise<PageModule[]> {
    const path = 'common/find_column_personal';
    const list = (await askModules<{ list?: PageModule[] }>(path, { type: type || 1 }))?.list ?? [];
    const adverts = list.filter(({ mould_id }) => mould_id === 20);
    const titles = adverts.flatMap(({ content }) => readItems(content)[0] ?? []).map(({ title }) => title);
    background.value = titles.map(readBackground).filter(Boolean).pop();
    drawn.value = list;
    return list;
  }

  const View = () => (
    <div class="modules">
      <Modules list={drawn.value} place="page" />
    </div>
  );

  return { load, background, View };
}
