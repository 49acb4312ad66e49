import { send } from 'shell';
import { sendOnce } from '../ui/outcome';
import type { CheckoutLine, MerchantGroup } from './temporary-order';

/** Who sells the goods of a line. */
export type Seller = Pick<MerchantGroup, 'merchant_id' | 'merchant_name'>;

/** Has the mall say whether the member may have so many of what a line names, and whether they are there. */
export function find_isxg(
  { merchant_id, merchant_name }: Seller,
  line: Pick<CheckoutLine, 'product_id' | 'product_name' | 'product_attribute_names'>,
  product_number: number,
): Promise<unknown> {
  const { product_id, product_name, product_attribute_names } = line;
  const product_list = [{ product_id, product_number, product_name, product_attribute_names }];
  const inventoryArr = JSON.stringify([{ merchant_id, merchant_name, product_list }]);
  return send('phone/user/find_isxg', { inventoryArr });
}

/** Adds pieces to the member's cart, once for each tap. A nearby shop has one of its own. */
export function add_shop_car(
  { merchant_id, merchant_name }: Seller,
  line: CheckoutLine,
  product_number: number,
): Promise<unknown> {
  return sendOnce('phone/user/add_shop_car', {
    product_id: line.product_id,
    product_number,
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
    ...(Number(line.is_autarky) === 1 && { is_autarky: 1, mall_merchant_id: merchant_id }),
  });
}
