import type { PhoneUser } from '../../shell/server/records';
import type { stored } from '../../shell/storage';

/**
 * What the product page asks the mall first, as the arguments of `ask`. A plain file of its own, since the page's head
 * asks the same before the shell is there. The mall decides by the shopper whether it sells him the product.
 */
export const productQuestion = (
  id: string,
  pay_source_mall: number,
  shopper?: { member: PhoneUser | null; place?: ReturnType<typeof chosenPlace> },
) =>
  [
    'common/find_product_detail',
    {
      id,
      pay_source_mall,
      user_id: shopper?.member?.user_id,
      user_account: shopper?.member?.user_account,
      ...shopper?.place,
    },
  ] as const;

/** Where he shops, when he has chosen a place or was found in one. */
export function chosenPlace(records: Pick<typeof stored, 'text'>) {
  const provinceCode = records.text('provinceCode');
  const cityCode = records.text('cityCode');
  return provinceCode && cityCode ? { provinceCode, cityCode } : undefined;
}
