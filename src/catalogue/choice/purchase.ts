import { signal } from '@preact/signals';
import { $_GET, asMember, Refusal, toast } from 'shell';
import { add_shop_car as addToCart, find_isxg, type Seller } from '../../checkout/cart-requests';
import { type CheckoutLine, toCheckout } from '../../checkout/temporary-order';
import { oneAtATime } from '../../ui/one-at-a-time';
import { merchant } from '../merchant';
import type { ProductDetail } from '../records';
import { changeCart, get_pro_num } from '../shop-cart/cart';
import { checkoutLine } from '../specifications';
import { mayBuy, purchase, setAmount, showAmount } from './amount';
import { chosen, raiseAttributes, raiseObj, stock, unChooseArr } from './chosen-values';
import { goodDetails, hindrance } from './product';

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
  if (hindrance.value) return;
  const [, type, amount, ...ids] = argument.split(',');
  chosen.value = ids.map(Number);
  setAmount(Math.floor(Number(amount)) || 1);
  if (type !== 'addShoppingCart' && type !== 'immediatelyBuy') toCheckAttr();
  else find_hasChoose(type, unChooseArr.value.length ? undefined : 1);
}

const buy = oneAtATime((type: Purpose) =>
  asMember(purchase(type), async () => {
    const product = goodDetails.value;
    if (!product || !(await mayBuy(product))) return;
    const line = await isxg(product, type);
    if (!line) return;
    if (type === 'addShoppingCart') await add_shop_car(line);
    else immediatelyBuy(product, line);
  }),
);
export const isBuying = buy.isBusy;

/** What was chosen as a line of an order, if there is any of it. */
async function isxg(product: ProductDetail, type: Purpose): Promise<CheckoutLine | undefined> {
  if (!stock.value.count) {
    toast('您选择的商品属性已经没有库存了哦', 2000);
    return;
  }
  const line = checkoutLine(product, raiseObj.value, showAmount.value);
  // They come on top of what lies in the shop's cart already.
  const inCart =
    type === 'addShoppingCart' && line.is_autarky === 1 ? get_pro_num(line.product_id, line.attribute) : 0;
  await find_isxg(product, line, line.product_number + inCart);
  return line;
}

/** The selling merchant. Where his own record is late or has failed, the product names him. */
function seller(): Seller {
  const product = goodDetails.value;
  return {
    merchant_id: merchant.value?.id ?? product?.merchant_id ?? 0,
    merchant_name: merchant.value?.merchant_name ?? product?.merchant_name ?? '',
  };
}

async function add_shop_car(line: CheckoutLine): Promise<void> {
  const add = () => addToCart(seller(), line, line.product_number);
  try {
    await (line.is_autarky === 1 ? changeCart(add) : add());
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
