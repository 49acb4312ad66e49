import { signal } from '@preact/signals';
import { asMember, toast } from 'shell';
import { inform } from '../../ui/over/dialog';
import { setAmount, whyNot } from '../choice/amount';
import { chosen } from '../choice/chosen-values';
import { find_product_detail, goodDetails, now } from '../choice/product';
import { isChoosing, purpose, resumePurchase } from '../choice/purchase';
import type { ProductDetail } from '../records';
import { saleHindrance } from '../sale';
import { add, get_pro_num, linesOf, setNumber } from '../shop-cart/cart';
import { checkoutLine, firstChoice, specificationsOf } from '../specifications';

/** How often the plus of a card was tapped while the page asks what there is to choose, by product. */
const taps = new Map<number, number>();
export const asking = signal<readonly number[]>([]);

/** One more of the product on a card. Where there are specifications, the shopper chooses first. */
export const _plus = (id: number) =>
  asMember({ name: '_plus', argument: String(id) }, async () => {
    const [line, another] = linesOf(id);
    if (line && !another && line.row.attribute === '[]') return setNumber(line.row, line.wanted + 1);
    const earlier = taps.get(id) ?? 0;
    taps.set(id, earlier + 1);
    if (earlier) return;
    asking.value = [...asking.value, id];
    let pieces = 1;
    const product = await get_goodsdetail(id).finally(() => {
      pieces = taps.get(id) ?? 1;
      taps.delete(id);
      asking.value = asking.value.filter((other) => other !== id);
    });
    if (product) await set_goodsAttr(product, pieces);
  });

/** The product as the mall has it now. Resolves with nothing when it can't be bought; the shopper learns why. */
async function get_goodsdetail(id: number): Promise<ProductDetail | null> {
  const product = await find_product_detail(String(id));
  const hindrance = product ? saleHindrance(product, Date.now()) : '商品不存在或已下架';
  if (!hindrance) return product;
  toast(hindrance, 1000);
  return null;
}

async function set_goodsAttr(product: ProductDetail, pieces: number): Promise<void> {
  const hindrance = whyNot(product, get_pro_num(product.id) + pieces);
  if (hindrance) return inform(hindrance);
  if (!specificationsOf(product.product_attribute).length)
    return add(checkoutLine(product, new Map(), pieces), product);
  present(product);
  purpose.value = 'addShoppingCart';
  isChoosing.value = true;
}

/** Makes the product the one that the panel is about, with a choice that can be had. */
function present(product: ProductDetail): void {
  const { product_attribute, productAttributeStock } = product;
  goodDetails.value = product;
  now.value = Date.now();
  chosen.value = firstChoice(specificationsOf(product_attribute), productAttributeStock);
  setAmount(1);
}

/** One less of the product on a card, where that can only mean one thing. */
export async function _sub(id: number): Promise<void> {
  const [line, another] = linesOf(id);
  if (another) return toast('多种规格只能去购物车删除哦', 1000);
  if (line) await asMember({ name: 'showCart' }, () => setNumber(line.row, line.wanted - 1));
}

/** Goes on with the choice that a guest had made on the panel. */
export async function resumeChoice(argument = ''): Promise<void> {
  const product = await get_goodsdetail(Number.parseInt(argument, 10));
  if (!product) return;
  present(product);
  resumePurchase(argument);
}
