/*
 * Offers the mall's goods to a member who stocks his own cloud store, and buys one chosen product
 * at a time. The choice lives in `chosen`, which the steppers of the rows change; `stock_now`
 * turns it into a wish, and `prepare` gathers the order for it. A paid order clears the choice and
 * leads to the store, an unpaid one leads to the list of orders. `renewSupply` clears up
 * afterwards if that order has been settled elsewhere.
 */
import { goTo, phoneUser, toast, unlessSilent } from 'shell';
import { addressBook } from '../../account/address-book';
import { find_product_detail } from '../../catalogue/choice/product';
import { byPage, pagedRows } from '../../ui/lists/paged-list';
import { oneAtATime } from '../../ui/one-at-a-time';
import { inform } from '../../ui/over/dialog';
import { hasPayPassword } from '../../ui/payment/password-sheet';
import { chosen, type Goods, GoodsStepper, numberOf, readProduct, wishFor } from './goods-rows';
import { type CloudProduct, kinds } from './records';
import { keyword, SearchField } from './search-field';
import { receiverOf } from './shipment';
import { first } from './steps';
import { GoodsList } from './stock';
import { buy, isOver, toOrders, toOwnStore } from './transaction';

const load = byPage<CloudProduct>('phone/product/yuncang_product', () => ({
  isDesignat: 1,
  productMultiple: 2,
  salesRank: false,
  priceRank: false,
  newRank: false,
  isYuncangProduct: 1,
  productName: keyword.value || undefined,
}));
const supply = pagedRows(async (from, count) => ((await load(from, count)) ?? []).map(readProduct));

/** What holds now, also when the order that was begun here has been paid in the list of orders. */
export async function renewSupply(): Promise<void> {
  supply.reload();
  // Kept to compare by identity below. Each step of a stepper puts a new object into `chosen`, so
  // even the same product and number chosen again count as a new choice and are left alone.
  const ordered = chosen.value;
  const isGone = await isOver(ordered ? wishFor(ordered) : '').catch(unlessSilent);
  // He may have chosen something else while his payment was on its way.
  if (isGone && chosen.value === ordered) chosen.value = null;
}

/** "立即进货": buys what was chosen of a product into the member's own store. */
const stock_now = oneAtATime(async (goods: Goods) => {
  const { product } = goods;
  // This is 0 for a row whose product is not the chosen one, and also when the stock has fallen
  // below the number chosen, unless that order has already begun.
  const number = numberOf(goods);
  if (!number) return toast('请先设置进货数量', 1000);
  if (!(await hasPayPassword())) return;
  // Built from the number read above, before the wait for the password check, so the wish and the
  // order that `prepare` describes speak of the same number.
  const wish = wishFor({ id: product.id, number });
  const isPaid = await buy(wish, () => prepare(product, number));
  if (isPaid === undefined) return;
  // The choice is kept while the order is unpaid; `renewSupply` drops it once the wish is over.
  if (!isPaid) return toOrders(1);
  chosen.value = null;
  toOwnStore(wish);
});

/**
 * Fetches product and addresses afresh. Where one of them is lacking it tells the member why and
 * gives undefined in place of an order.
 */
async function prepare({ id }: CloudProduct, number: number) {
  const product = await find_product_detail(String(id));
  if (!product) return void toast('你无法购买此商品', 1000);
  const addresses = await addressBook().find();
  // The default address comes first, or else the first of the list: with marks 2, 1, 2 it is the
  // second address, with 2, 2 the first.
  const address = addresses.find(({ isdefault }) => isdefault === 1) ?? addresses[0];
  if (!address) {
    const lead = { name: '添加地址', follow: () => goTo('shoppingAddress') };
    return void inform('您还没有收货地址，请先添加后再进货', lead);
  }
  return {
    product,
    number,
    receiver: receiverOf(address),
    type: kinds.purchase,
    yuncangUserAccount: phoneUser.value?.user_account ?? '',
    yuncangUserId: 0,
  };
}

/**
 * While a purchase runs, the steppers of all rows are locked, but the button shows as busy just in
 * the row that has a number.
 */
export const Purchase = () => (
  <div class="still-screen">
    <SearchField placeholder="请输入商品名称" search={supply.restart} />
    <GoodsList of={supply} held="库存" lead={null}>
      {(goods) => (
        <div class="order-goods">
          <fieldset disabled={stock_now.isBusy.value}>
            <GoodsStepper of={goods} least={first.purchase} />
          </fieldset>
          <button
            type="button"
            class={`button soft ${numberOf(goods) ? '' : 'grey'}`}
            aria-busy={stock_now.isBusy.value && numberOf(goods) > 0}
            onClick={() => stock_now(goods)}
          >
            立即进货
          </button>
        </div>
      )}
    </GoodsList>
  </div>
);
