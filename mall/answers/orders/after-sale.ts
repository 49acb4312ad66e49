/*
 * Answers requests about after-sale cases: a member lists, opens and reads his cases and sends
 * goods back. Cases are looked up through the member, and their changes are left to the data
 * functions. A back-office request plays the merchant, whose steps each bring a test for the cases
 * they fit and an action to take.
 */
import type { AfterSaleEntry } from '../../../src/orders/records';
import { type Answers, refuse } from '../../answer';
import { caseNumbered, casesOf, merchantSteps, openCase, sendBack } from '../../data/after-sale';
import { isOfEdition } from '../../data/orders';
import { counted } from '../../lists';

export const answers: Answers = {
  'phone/order/find_return_order': ({ mall, params, member }) =>
    counted(
      casesOf(mall, member())
        .filter(({ order }) => isOfEdition(order, params.pay_source_mall))
        .map(
          ({ order, ...one }): AfterSaleEntry => ({
            service_number: one.service_number,
            merchant_id: order.merchant_id,
            merchant_name: order.merchant_name,
            product_image: one.product_cover_image,
            product_name: one.product_name,
            product_attribute: one.product_attribute,
            product_number: one.product_number,
            order_back_type: one.order_back_type,
            order_back_state: one.order_back_state,
          }),
        ),
      params,
    ),

  'phone/order/find_order_service'({ mall, params, member }) {
    // The case holds its whole order. Only the order's number goes out, and the inner fields line
    // and isBack stay behind.
    const { order, line: _, isBack: __, ...record } = caseNumbered(mall, member(), params.service_number);
    return { ...record, order_number: order.order_number };
  },

  'phone/order/add_order_service'({ mall, params, member }) {
    openCase(mall, member(), params);
  },

  'phone/order/update_order_service'({ mall, params, member }) {
    const found = caseNumbered(mall, member(), params.service_number);
    const { logistics_name: name, logistics_number: number, logistics_code: code } = params;
    // All three are needed before the case moves on; a parcel can't be followed without its
    // carrier and number.
    if (!name || !number || !code) return refuse('请填写完整的退货物流');
    sendBack(mall, found, { name, number, code });
  },

  /** What a merchant does about the member's newest case that waits for it. */
  'back-office/answer-case'({ mall, params, member }) {
    // Object.hasOwn keeps inherited names such as "toString" from passing for steps.
    const step = Object.hasOwn(merchantSteps, params.step ?? '')
      ? merchantSteps[params.step as keyof typeof merchantSteps]
      : refuse('没有这个步骤');
    // The step's own test picks the case, so take receives only one that is ready for it.
    const found = casesOf(mall, member()).find(step.fits) ?? refuse('没有等待此步骤的售后单');
    step.take(mall, found);
    return found.service_number;
  },
};
