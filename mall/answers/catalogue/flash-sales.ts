import { saleState } from '../../../src/ui/goods/flash-sale';
import type { Answers } from '../../answer';
import { forSale, listed } from '../../data/products';
import { counted } from '../../lists';

export const answers: Answers = {
  /** The flash sales that are on or to come, the next to end before the others. */
  'common/find_time_product'({ mall, params }) {
    const now = Date.now();
    const goods = forSale(mall)
      .filter((product) => product.type === 2 && saleState(product, now) !== 'over')
      .toSorted((a, b) => a.qg_end_time - b.qg_end_time);
    return counted(goods.map(listed), params);
  },
};
