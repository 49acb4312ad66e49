/*
 * Shows one of three lists that a user keeps: favourite goods, followed shops or visited goods.
 * The address picks an entry of `kinds` once, when the page loads, and that entry supplies the
 * requests, texts and behaviour for everything below. The rows live in `list`, which is read again
 * whenever the page is shown anew. A removal marks its row in `leaving`, sends the request, takes
 * the row out and then reloads the list.
 */
import '../ui/lists/swipe-rows.css';
import { signal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import {
  $_GET,
  goTo,
  type Icon,
  Nothing,
  pageTitle,
  ready,
  send,
  set_header,
  show,
  toast,
  whenShown,
} from 'shell';
import { GoodsName } from '../ui/goods/goods-card';
import { cardPrice } from '../ui/goods/goods-price';
import { Price } from '../ui/goods/price';
import { openProduct } from '../ui/goods/tapped';
import { ListBox } from '../ui/lists/list-box';
import { byOffset, pagedRows } from '../ui/lists/paged-list';
import { swipeRows } from '../ui/lists/swipe-rows';
import { outcome } from '../ui/outcome';
import { Thumbnail } from '../ui/pictures/thumbnail';
import type { Product } from './records';

/** A favourite is the product itself; the others are records of their own, with their own `id`. */
type Row = Product & {
  product_id: number;
  merchant_id: number;
  merchant_name: string;
  merchant_logo: string;
};

/**
 * All that sets one list apart from the others. The components share one layout and ask `kind` for
 * the rest, apart from the few places that compare it with an entry of `kinds`.
 */
interface Kind {
  title: string;
  path: string;
  count: number;
  /** What is asked for beside the place in the list. */
  fields?: { obj_type: 1 };
  open: (tap: { currentTarget: Element }, row: Row) => void;
  /**
   * Path and fields of the request that removes the row, in the order in which `send` takes them.
   */
  removal: (row: Row) => [path: string, fields: Record<string, number>];
  remove: string;
  removed: string;
  empty: string;
  picture: Icon;
}

/**
 * The position is the meaning: `typeid` 0, 1 and 2 in the address select by it, and `KeptRow` and
 * `PriceLine` compare with `kinds[0]` and `kinds[1]`. A new kind belongs at the end.
 */
const kinds: [favourites: Kind, ...others: Kind[]] = [
  {
    title: '收藏商品',
    path: 'phone/user/find_favorite',
    count: 10,
    fields: { obj_type: 1 },
    open: openProduct,
    removal: ({ id }) => ['phone/user/delete_favorite', { obj_type: 1, obj_id: id }],
    remove: '取消收藏',
    removed: '取消收藏成功',
    empty: '您暂时没有收藏商品哦~',
    picture: 'red-heart',
  },
  {
    title: '关注店铺',
    path: 'phone/user/find_follow',
    count: 10,
    open: (_, { merchant_id }) => goTo(`store?id=${merchant_id}`),
    // Here `id` is that of the record of following, so the shop's own id goes along beside it.
    removal: ({ id, merchant_id }) => ['phone/user/delete_follow', { id, merchant_id }],
    remove: '取消关注',
    removed: '取消关注成功',
    empty: '暂无关注店铺哦~',
    picture: 'convenience-store',
  },
  {
    title: '浏览历史',
    path: 'phone/user/find_user_trail',
    count: 15,
    // The product's id replaces the record's in a copy. The row in the list keeps its own `id`,
    // which the removal needs.
    open: (tap, row) => openProduct(tap, { ...row, id: row.product_id }),
    removal: ({ id }) => ['phone/user/delete_user_trail', { id }],
    remove: '删除',
    removed: '删除成功',
    empty: '暂时没有浏览记录哦~',
    picture: 'hourglass-done',
  },
];

const typeid = Number($_GET.typeid);
/**
 * Without a `typeid` the number is NaN, which finds no entry, just as 7 finds none; both fall back
 * to the favourites.
 */
const kind = kinds[typeid] ?? kinds[0];
const list = pagedRows(
  byOffset<Row>(kind.path, () => kind.fields ?? {}),
  { count: kind.count },
);
/** The rows whose removal is on its way. */
const leaving = signal<ReadonlySet<number>>(new Set());

ready(() => {
  pageTitle.value = kind.title;
  set_header('collect', kind.title);
  show(<Collection />);
  // He may have changed his mind on the page of a product or shop.
  whenShown(list.reload);
});

/**
 * Removes a row once, however often its button is tapped. When the request fails, the error goes
 * on to the caller, the row stays, and its button works again.
 */
async function cancelAttention(row: Row): Promise<void> {
  const { id } = row;
  if (leaving.value.has(id)) return;
  // A new set each time, since a signal tells its readers only of a new value, not of a change
  // inside the old one.
  leaving.value = new Set([...leaving.value, id]);
  try {
    const isGone = async () => !(await list.findNow()).some((other) => other.id === id);
    await outcome(send(...kind.removal(row)), { find: isGone });
    toast(kind.removed, 1000);
    // The row goes at once, without waiting for the reload to answer.
    list.rows.value = list.rows.value.filter((other) => other.id !== id);
    await list.reload();
  } finally {
    // Built from the set as it is now, because other removals may have begun meanwhile: with 5 and
    // 8 on their way, the end of 5 leaves 8 marked.
    leaving.value = new Set([...leaving.value].filter((other) => other !== id));
  }
}

function Collection() {
  const box = useRef<HTMLDivElement>(null);
  // Runs once after the first drawing, when the ref already holds the element.
  useEffect(() => swipeRows(box.current), []);
  return (
    <div class="still-screen collection" ref={box}>
      <ListBox
        of={list}
        class="kept-rows"
        empty={<Nothing picture={kind.picture}>{kind.empty}</Nothing>}
        end="已经显示全部信息了"
        row={(row) => <KeptRow key={row.id} row={row} />}
      />
    </div>
  );
}

function KeptRow({ row }: { row: Row }) {
  const isShop = kind === kinds[1];
  return (
    <li class="swipe">
      <div class="swipe-row kept-row">
        <button type="button" class="about" onClick={(tap) => kind.open(tap, row)}>
          <Thumbnail src={isShop ? row.merchant_logo : row.product_cover_image} size={77} />
          <span>
            {isShop ? (
              <b class="two-lines">{row.merchant_name}</b>
            ) : (
              <GoodsName product={row} isMarked={false} />
            )}
            {!isShop && <PriceLine row={row} />}
          </span>
        </button>
        {/* Whoever cannot see it reaches what it uncovers without it. */}
        <button type="button" class="swipe-opener" tabIndex={-1} aria-hidden>
          <i />
        </button>
      </div>
      <button
        type="button"
        class="slideleft"
        disabled={leaving.value.has(row.id)}
        onClick={() => cancelAttention(row)}
      >
        {kind.remove}
      </button>
    </li>
  );
}

/**
 * The red packets show among the favourites only. The comparison is made as a number, so that a 0
 * that comes as text counts as none too.
 */
function PriceLine({ row }: { row: Row }) {
  const { product_integral } = row;
  return (
    <span class="price-line">
      <Price amount={cardPrice(row)} />
      {kind === kinds[0] && Number(product_integral) !== 0 && <small> + {product_integral}红包</small>}
    </span>
  );
}
