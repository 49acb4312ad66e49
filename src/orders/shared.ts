import { agentDomain, askRecord, goTo, isApp, ownSite, replaceable, stored, toast } from 'shell';
import { copyText } from '../ui/texts/copy-text';
import type { AllianceOrder } from './alliance';
import type { Order, OrderLine, ParcelToFollow } from './records';

/** What the lists and the pages of orders do alike. */

/** Where whoever scans a member's code confirms what he has handed over. Not every mall has a site for agents. */
export const confirmingSite = agentDomain || ownSite;

export async function text_copy(order_number: string): Promise<void> {
  const isCopied = await copyText(order_number);
  toast(isCopied ? '订单号复制成功!' : '浏览器不支持自动复制', 1000);
}

export const findAllianceOrder = (orderNumber: string) =>
  askRecord<AllianceOrder>('phone/alliancesOrder/selectByOrderNumber', { orderNumber });

/** Opens the page that shows where a parcel is. */
export function toLogistics(parcel: ParcelToFollow): void {
  stored.set('logisticsCache', parcel);
  goTo('logisticsInfo');
}

/** The same for the parcel of an order. The first of its goods stands for all. */
export function followOrder(
  order: Pick<Order, 'logistics_number' | 'logistics_name' | 'logistics_code'>,
  [first]: OrderLine[],
): void {
  toLogistics({
    logisticsNum: order.logistics_number,
    logisticsName: order.logistics_name,
    logisticsCode: order.logistics_code,
    productImg: first?.product_cover_image ?? '',
  });
}

const stepBack = replaceable.back;

/**
 * Leaves a list of orders. In a browser the page before it may have been a payment, which is over, so the way back leads
 * to the member centre.
 */
export function toMemberCentre(alliance?: string): void {
  stored.remove('order_index');
  const isFromCentre = /\/personal\.html/.test(document.referrer);
  if (isApp() || isFromCentre) stepBack();
  else goTo(alliance === undefined ? 'personal' : 'personal?alliance=1', 'replace');
}
