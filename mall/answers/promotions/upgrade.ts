/*
 * Serves the products that raise a member's level and a list of recent risers made up from the
 * shoppers. Both take `x` as the offset and `y` as the number of rows, 0 and 10 when absent.
 */
import type { Answers } from '../../answer';
import { packages } from '../../data/catalogue';
import { forSale, listed } from '../../data/products';
import { shoppers } from '../../data/shoppers';

/** Whoever buys one of them comes to a higher level. */
const upgrading = [...packages.map(([id]) => id), 10206];

/**
 * One entry is empty, so the third of every five rows comes without a province.
 */
const provinces = ['浙江省', '江苏省', '', '四川省', '广东省'];

export const answers: Answers = {
  'common/product_sort_big'({ mall, params }) {
    const found = forSale(mall).filter(({ id }) => upgrading.includes(id));
    const from = Number(params.x ?? 0);
    // The count is that of all matches, not of the part sent: 12 products with `x` 10 and `y` 10
    // give 2 rows and a count of 12.
    return { t: found.slice(from, from + Number(params.y ?? 10)).map(listed), count: found.length };
  },

  /** Who has come to a higher level last. */
  'phone/user/user_lb'({ mall, params, member }) {
    member();
    const from = Number(params.x ?? 0);
    return shoppers(mall.files)
      .slice(from, from + Number(params.y ?? 10))
      .map(({ name }, place) => ({
        user_name: name,
        province: provinces[place % provinces.length],
        user_available_time: Date.now() - place * 3600_000,
      }));
  },
};
