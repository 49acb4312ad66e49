import { type Answers, refuse } from '../../answer';
import { createModules } from '../../data/modules';
import { forSale, listed } from '../../data/products';
import { partOf } from '../../mall';

/** What the page builder holds, by column and by page. */
export const arrangements = partOf((mall) => createModules(mall.files, mall.products.values()));

export const answers: Answers = {
  'common/find_column_css'({ mall, params }) {
    const column = Number(params.id);
    if (!mall.columns.some(({ id }) => id === column)) refuse('栏目不存在');
    return arrangements(mall).columns.get(column) ?? [];
  },

  'common/find_column_personal': ({ mall, params }) => ({
    list: arrangements(mall).pages.get(Number(params.type ?? 1)) ?? [],
  }),

  /** Those of the products asked for that are for sale, in the order of the catalogue. */
  'common/find_product_list'({ mall, params }) {
    const ids = (params.id ?? '').split(',').map(Number);
    return forSale(mall)
      .filter(({ id }) => ids.includes(id))
      .map(listed);
  },
};
