import { computed, signal } from '@preact/signals';
import { $_GET, ask, asMember, type Pending, phoneUser, Refusal, send, toast } from 'shell';
import { type CheckoutLine, toCheckout } from '../../checkout/temporary-order';
import { inform } from '../../ui/dialog';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { ProductDetail } from '../records';
import {
  choiceOf,
  chosenTexts,
  findUnchosen,
  type Specification,
  type SpecificationValue,
  specificationsOf,
  stockOf,
  unitPrice,
} from '../specifications';
import { goodDetails, hindrance, merchant, see } from './product';

/** What the shopper does with what he has chosen. */
export type Purpose = 'addShoppingCart' | 'immediatelyBuy';

export const raiseAttributes = computed(() => specificationsOf(goodDetails.value?.product_attribute ?? []));
/** The ids of the chosen values. */
const chosen = signal<number[]>([]);
export const raiseObj = computed(() => choiceOf(raiseAttributes.value, chosen.value));
export const showAmount = signal(1);
export const unChooseArr = computed(() => findUnchosen(raiseAttributes.value, raiseObj.value));
export const goodUnitPrice = computed(() =>
  unitPrice(goodDetails.value?.product_shop_money ?? 0, raiseObj.value),
);

/** The panel with the specifications, and what it was opened for: without a purpose it offers both. */
export const isChoosing = signal(false);
export const purpose = signal<Purpose | null>(null);
/** One purchase at a time, a change of the amount included. */
const buying = oneAtATime((step: () => Promise<void>) => step());
export const isBuying = buying.isBusy;

/** All pictures of the product: its cover, then those of its values. */
export const goodImages = computed(() => [
  { id: 0, image: goodDetails.value?.product_cover_image ?? '' },
  ...raiseAttributes.value.flatMap(({ values }) => values.filter(({ image }) => image)),
]);
/** The place in `goodImages` of the picture that shows what is chosen. */
export const shownImage = computed(() => {
  const ids = [...raiseObj.value.values()].map(({ id }) => id);
  return Math.max(0, ...goodImages.value.map(({ id }, place) => (ids.includes(id) ? place : 0)));
});

export function toCheckAttr(): void {
  purpose.value = null;
  isChoosing.value = true;
}

/** Begins a purchase from the bottom bar, or from the panel itself (`state` 1), where everything must be chosen. */
export function find_hasChoose(type: Purpose, state?: 1): void {
  if (state && unChooseArr.value.length) return toast(`请选择 ${unChooseArr.value.join(' ')}`, 500);
  if (state || !raiseAttributes.value.length) {
    buy(type);
    return;
  }
  purpose.value = type;
  isChoosing.value = true;
}

/** What the shopper has chosen, and what for. */
const purchase = (type: Purpose): Pending => ({
  name: 'find_product_limit',
  argument: [type, showAmount.value, ...chosen.value].join(','),
});

/** Goes on where a guest was when he had to sign in. What he had not chosen yet he chooses now. */
export function resume({ name, argument = '' }: Pending): void {
  if (name !== 'find_product_limit' || see || hindrance.value) return;
  const [type, amount, ...ids] = argument.split(',');
  chosen.value = ids.map(Number);
  showAmount.value = Math.max(1, Math.floor(Number(amount)) || 1);
  if (type !== 'addShoppingCart' && type !== 'immediatelyBuy') toCheckAttr();
  else find_hasChoose(type, unChooseArr.value.length ? undefined : 1);
}

/** Chooses a value in place of the specification's other ones, or takes the choice back when it was this one. */
export function chooseRaiseAttr({ values }: Specification, { id }: SpecificationValue): void {
  const others = chosen.value.filter((one) => values.every((value) => value.id !== one));
  chosen.value = chosen.value.includes(id) ? others : [...others, id];
}

export function subAmount(): void {
  if (showAmount.value > 1 && !isBuying.value) showAmount.value -= 1;
}

export function addAmount(): Promise<void> {
  return buying(async () => {
    const amount = showAmount.value + 1;
    const product = goodDetails.value;
    if (product && (await find_product_limit(product, amount))) showAmount.value = amount;
  });
}

function buy(type: Purpose): Promise<void> {
  return buying(() =>
    asMember(purchase(type), async () => {
      const product = goodDetails.value;
      if (!product || !(await find_product_limit(product, showAmount.value))) return;
      const line = await isxg(product);
      if (!line) return;
      if (type === 'addShoppingCart') await add_shop_car(line);
      else immediatelyBuy(product, line);
    }),
  );
}

/** Whether this member may buy the product at all, and that many of it. He learns why not. */
async function find_product_limit(product: ProductDetail, shop_num: number): Promise<boolean> {
  const limit = Number(product.product_limit);
  const buyers = Number(product.buy_user);
  if (phoneUser.value) {
    const isNew = Number(phoneUser.value.user_star) === 1;
    if (buyers === 2 && !isNew) return refused('只有新用户才可以购买此商品！');
    if (buyers === 3 && isNew) return refused('只有老用户才可以购买此商品！');
  }
  if (limit && shop_num > limit) {
    showAmount.value = Math.min(showAmount.value, limit);
    return refused(`此产品最多限购${limit}件!`);
  }
  try {
    await ask('phone/product/find_product_limit', { product_id: product.id, shop_num });
    return true;
  } catch (reason) {
    const isOverLimit = reason instanceof Refusal && reason.status === '101';
    if (!isOverLimit || showAmount.value > 1) throw reason;
    toast(`此产品最多限购${limit}件,请到购物车或待付款中购买!`, 3000);
    return false;
  }
}

async function refused(why: string): Promise<false> {
  await inform(why);
  return false;
}

/** What was chosen as a line of an order, if there is enough of it. */
async function isxg(product: ProductDetail): Promise<CheckoutLine | undefined> {
  const stock = stockOf(product.productAttributeStock, raiseObj.value);
  if (!stock.count) {
    toast('您选择的商品属性已经没有库存了哦', 2000);
    return;
  }
  const line = lineOf(product, stock.names);
  const { product_id, product_number, product_name, product_attribute_names } = line;
  const { merchant_id, merchant_name } = product;
  const product_list = [{ product_id, product_number, product_name, product_attribute_names }];
  await send('phone/user/find_isxg', {
    inventoryArr: JSON.stringify([{ merchant_id, merchant_name, product_list }]),
  });
  return line;
}

function lineOf(product: ProductDetail, product_attribute_names: string): CheckoutLine {
  return {
    product_id: product.id,
    product_name: product.product_name,
    product_integral: product.product_integral,
    product_cover_image: product.product_cover_image,
    product_number: showAmount.value,
    ...chosenTexts(raiseAttributes.value, raiseObj.value),
    single_money: goodUnitPrice.value,
    product_shop_money: product.product_shop_money,
    product_supply_money: product.product_supply_money,
    product_money: product.product_money,
    discount_type: product.discount_type,
    is_autarky: product.is_autarky,
    product_limit: product.product_limit,
    product_attribute_names,
    freight_id: product.freight_id,
    is_designat: product.is_designat,
  };
}

/** The selling merchant. Where his own record is late or has failed, the product names him. */
function seller(): { merchant_id: number; merchant_name: string } {
  const product = goodDetails.value;
  return {
    merchant_id: merchant.value?.id ?? product?.merchant_id ?? 0,
    merchant_name: merchant.value?.merchant_name ?? product?.merchant_name ?? '',
  };
}

async function add_shop_car(line: CheckoutLine): Promise<void> {
  const { merchant_id, merchant_name } = seller();
  try {
    await send('phone/user/add_shop_car', {
      product_id: line.product_id,
      product_number: line.product_number,
      merchant_id,
      merchant_name,
      product_money: line.product_money,
      single_money: line.single_money,
      product_shop_money: line.product_shop_money,
      product_supply_money: line.product_supply_money,
      product_attribute_names: line.product_attribute_names,
      attribute_ids: line.attribute_ids,
      attribute: line.attribute,
      freight_id: line.freight_id,
      // A nearby shop has a cart of its own.
      mall_merchant_id: Number(line.is_autarky) === 1 ? merchant_id : undefined,
    });
    toast('加入购物车成功', 1000);
    showAmount.value = 1;
  } catch (reason) {
    if (!(reason instanceof Refusal) || reason.status) throw reason;
    // The goods may have arrived all the same.
    toast('网络异常，请到购物车查看是否已加入', 2000);
  } finally {
    isChoosing.value = false;
  }
}

function immediatelyBuy({ merchant_id, is_autarky }: ProductDetail, line: CheckoutLine): void {
  isChoosing.value = false;
  const shop = Number($_GET.mid) || (Number(is_autarky) === 1 ? merchant_id : undefined);
  toCheckout([{ ...seller(), merchant_id, product_list: [line] }], { mid: shop });
}
