import type { Answers } from '../../answer';
import { scatter } from '../../data/picks';
import { columnOf, forSale, listed, ownGoods, type Product } from '../../data/products';
import { counted } from '../../lists';
import type { Mall } from '../../mall';

/** What the nearby shops sell of the mall's goods: their own columns, each with those of the mall that fill it. */
const columns: [name: string, icon: string, of: number[]][] = [
  ['今日鲜果', 'strawberry', [columnOf(101, 1)]],
  ['时令蔬菜', 'broccoli', [columnOf(101, 2)]],
  ['肉禽水产', 'shrimp', [columnOf(101, 3)]],
  ['粮油调味', 'cooked-rice', [columnOf(102, 1), columnOf(102, 4)]],
  ['零食茶饮', 'teapot', [columnOf(102, 2), columnOf(102, 3)]],
  ['百货 • 区', 'convenience-store', []],
  ['洗护清洁', 'bubbles', [columnOf(103, 3), columnOf(107, 3)]],
  ['母婴好物', 'baby-bottle', [columnOf(105, 2)]],
];

/** The edition of the mall that the nearby shops belong to. */
export const nearbyEdition = 21;
const department = 211;

/** The columns of that edition. */
export function nearbyColumns(mall: Mall) {
  const column = (id: number, column_fid: number, column_name: string, icon: string) => ({
    id,
    column_fid,
    column_name,
    column_url: '',
    image: `${mall.files}/icons/${icon}.svg`,
    is_column: 1,
    is_sy_column: 0,
  });
  return [
    column(department, 0, '近邻优选', 'convenience-store'),
    ...columns.map(([name, icon], place) => column(columnOf(department, place + 1), department, name, icon)),
  ];
}

export const answers: Answers = {
  'near/shops/find_merchant_categor'({ mall, params }) {
    const merchantId = Number(params.merchantId);
    const names = ownGoods(mall)
      .filter((product) => product.merchant_id === merchantId)
      .map(({ two_categor }) => two_categor);
    return [...new Set(names)].map((twoCategor) => ({ merchantId, twoCategor }));
  },

  /** What an owner has in his shops: goods of the mall that he has taken on, and the shops' own. */
  'near/shops/find_agent_product_list'({ mall, params }) {
    const owner = Number(params.login_user_id);
    const isHis = ({ merchant_id }: Product) => mall.merchants.get(merchant_id)?.store?.userId === owner;
    if (![...mall.merchants.values()].some(({ store }) => store?.userId === owner))
      return counted([], params);
    const taken = forSale(mall).filter(
      ({ product_name, is_address }) => !is_address && scatter(`${owner}${product_name}`, 4),
    );
    const found = [...taken, ...ownGoods(mall).filter(isHis)].flatMap((product, place) => {
      const column_ids = columnsOf(product);
      return column_ids
        ? [{ ...listed(product), column_ids, product_id: product.id, id: owner * 10_000 + place }]
        : [];
    });
    return counted(found, params);
  },
};

function columnsOf({ column_ids, is_autarky }: Product): string {
  const own = column_ids.split(',').map(Number);
  return columns
    .map(([, , of], place) => ({ of, id: columnOf(department, place + 1) }))
    .filter(({ of }) => (is_autarky ? !of.length : of.some((column) => own.includes(column))))
    .map(({ id }) => id)
    .join();
}
