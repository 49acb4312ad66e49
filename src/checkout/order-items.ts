import { accMul, dcmAdd, dcmSub, roundFixed } from '../shell/values/money';
import type { Bill } from './pricing';
import type { CheckoutLine, MerchantGroup } from './temporary-order';

/** What the mall is told about the goods of each merchant when they are ordered. */
export const orderItems = (
  groups: readonly MerchantGroup[],
  { orders }: { orders: readonly Pick<Bill['orders'][number], 'packets' | 'linePackets'>[] },
  addressId: number,
  messageFor: (merchant: number) => string,
) =>
  groups.map(({ merchant_id, merchant_name, product_list }, place) => {
    const order_merchant = product_list.map((line, number) =>
      itemOf(line, orders[place]?.linePackets[number] ?? 0),
    );
    return {
      total_amount: 0,
      total_integral: orders[place]?.packets ?? 0,
      user_address_id: addressId,
      merchant_id,
      merchant_name,
      order_merchant,
      profit: order_merchant.reduce(
        (sum, { product_actual_money, product_money }) =>
          dcmAdd(sum, dcmSub(product_actual_money, product_money)),
        0,
      ),
      user_back: messageFor(merchant_id),
    };
  });

function itemOf(line: CheckoutLine, product_integral: number) {
  const { product_id, product_number, product_name, attribute_ids } = line;
  const forAll = (money: number | string) => roundFixed(accMul(money || 0, product_number), 2);
  const product_shop_money = forAll(line.single_money);
  return {
    product_id,
    product_number,
    product_name,
    ...namesOf(line),
    product_attribute_id: attribute_ids,
    product_integral,
    product_money: forAll(line.product_money),
    product_supply_money: forAll(line.product_supply_money),
    product_shop_money,
    product_actual_money: dcmSub(product_shop_money, product_integral),
  };
}

/** The chosen specification, for people with blanks and for the mall with commas between its parts. */
function namesOf({ product_attribute_names: names, attribute }: CheckoutLine) {
  if (names) return { product_attribute: names.replace(/,/g, ' '), product_attribute_names: names };
  const parts = specificationOf(attribute) ?? (attribute ?? '').split(' ');
  return { product_attribute: parts.join(' '), product_attribute_names: parts.join(',') };
}

/** The name under which the mall keeps the stock of a line. */
export const stockName = ({ product_attribute_names }: Pick<CheckoutLine, 'product_attribute_names'>) =>
  product_attribute_names || '无属性库存';

/** The parts of a chosen specification, "name:value" each. Nothing for a text that is no list. */
export function specificationOf(attribute: string): string[] | undefined {
  try {
    const parts: unknown = JSON.parse(attribute);
    return Array.isArray(parts) ? parts.map(String) : undefined;
  } catch {
    return undefined;
  }
}
