import { signal } from '@preact/signals';
import { $_GET, asMember, Refusal, send, toast } from 'shell';
import { type CheckoutLine, toCheckout } from '../../checkout/temporary-order';
import { oneAtATime } from '../../ui/one-at-a-time';
import type { ProductDetail } from '../records';
import { chosenTexts } from '../specifications';
import { mayBuy, purchase, setAmount, showAmount } from './amount';
import { chosen, goodUnitPrice, raiseAttributes, raiseObj, stock, unChooseArr } from './chosen-values';
import { goodDetails, hindrance, merchant, see } from './product';

/** What the shopper does with what he has chosen. */
export type Purpose = 'addShoppingCart' | 'immediatelyBuy';

/** The panel with the specifications, and what it was opened for: without a purpose it offers both. */
export const isChoosing = signal(false);
export const purpose = signal<Purpose | null>(null);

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

/** Goes on where a guest was when he had to sign in. What he had not chosen yet he chooses now. */
export function resumePurchase(argument = ''): void {
  if (see || hindrance.value) return;
  const [type, amount, ...ids] = argument.split(',');
  chosen.value = ids.map(Number);
  setAmount(Math.floor(Number(amount)) || 1);
  if (type !== 'addShoppingCart' && type !== 'immediatelyBuy') toCheckAttr();
  else find_hasChoose(type, unChooseArr.value.length ? undefined : 1);
}

const buy = oneAtATime((type: Purpose) =>
  asMember(purchase(type), async () => {
    const product = goodDetails.value;
    if (!product || !(await mayBuy(product))) return;
    const line = await isxg(product);
    if (!line) return;
    if (type === 'addShoppingCart') await add_shop_car(line);
    else immediatelyBuy(product, line);
  }),
);
export const isBuying = buy.isBusy;

/** What was chosen as a line of an order, if there is any of it. */
async function isxg(product: ProductDetail): Promise<CheckoutLine | undefined> {
  if (!stock.value.count) {
    toast('您选择的商品属性已经没有库存了哦', 2000);
    return;
  }
  const line = lineOf(product, stock.value.names);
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
      mall_merchant_id: line.is_autarky === 1 ? merchant_id : undefined,
    });
    toast('加入购物车成功', 1000);
    setAmount(1);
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
  const shop = Number($_GET.mid) || (is_autarky === 1 ? merchant_id : undefined);
  toCheckout([{ ...seller(), merchant_id, product_list: [line] }], { mid: shop });
}
