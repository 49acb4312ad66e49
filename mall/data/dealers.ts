/*
 * Keeps one dealership application per member and leads it through its states in `examine`: 1
 * waiting, 2 approved, 3 refused. Applying sets 1, a review turns 1 into 2 or 3, and only a
 * refused application can be sent again. Once approved, it can be marked as read. The gift box
 * numbers are stored as 0 and counted afresh from the member's orders whenever the application is
 * fetched.
 */
import type { DealerApplication } from '../../src/agents/applyAuthorize/records';
import { areaNames, areasOf, giftBoxes } from '../../src/agents/applyAuthorize/rules';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';
import { userRecord } from '../session';
import { tellMember } from './members';
import { linesLeft } from './order-lines';
import { allOrders } from './orders';

/** What members have applied for a dealership with, by their number. */
const applications = partOf(() => new Map<number, DealerApplication>());

export function dealerApplicationOf(mall: Mall, member: Member): DealerApplication | null {
  const found = applications(mall).get(member.id);
  if (!found) return null;
  // The order of `giftBoxes` decides which number is which: the big box first, then the small one.
  // An order with both counts once in each.
  const [bigGiftNumber = 0, smallGiftNumber = 0] = giftBoxes.map((id) => countOrders(mall, member, [id]));
  return { ...found, bigGiftNumber, smallGiftNumber };
}

/** Takes a first application, or one that its member has changed after it was refused. */
export function applyAsDealer(mall: Mall, member: Member, params: Record<string, string>): void {
  const { star_level = 0, star_name = '' } = userRecord(mall, member);
  const found = applications(mall).get(member.id);
  if (found && found.examine !== 3) refuse(found.examine === 2 ? '您已是授权经销商' : '申请正在审核中');
  // A changed application must name the id of the refused one, which it then keeps.
  if (found && String(found.id) !== params.id) refuse('申请不存在');
  const areaType = areasOf(star_level).find((area) => String(area) === params.areaType);
  if (!areaType) return refuse('您的级别不能申请该区域');
  const text = (name: string) => params[name]?.trim() || refuse('请填写完整的申请信息');
  // The whole record is built before `set` runs, so a blank field refuses and leaves the earlier
  // application as it was. A new record also drops the old `reason`. Ids from the map's size stay
  // unique because entries are replaced, not removed.
  applications(mall).set(member.id, {
    id: found?.id ?? applications(mall).size + 1,
    examine: 1,
    isRead: 0,
    areaType,
    bigGiftNumber: 0,
    smallGiftNumber: 0,
    userName: text('userName'),
    idCardNo: text('idCardNo'),
    userPhone: text('userPhone'),
    starName: star_name,
    starId: member.star,
    userAccount: member.user_account,
    province: text('province'),
    city: text('city'),
    county: text('county'),
    provinceCode: text('provinceCode'),
    cityCode: text('cityCode'),
    countyCode: text('countyCode'),
  });
}

export function noteDealerRead(mall: Mall, member: Member, id: string | undefined): void {
  const found = applications(mall).get(member.id);
  if (!found || String(found.id) !== id || found.examine !== 2) return refuse('申请不存在');
  found.isRead = 1;
}

export function reviewDealer(mall: Mall, member: Member, isApproved: boolean): string {
  const found = applications(mall).get(member.id);
  if (found?.examine !== 1) return refuse('没有待审核的经销授权申请');
  found.examine = isApproved ? 2 : 3;
  // The empty reason on approval also makes the message below fall through to the area's name.
  found.reason = isApproved ? '' : '身份证号码与姓名不符，请核对后再提交';
  const area = areaNames[found.areaType];
  tellMember(
    member,
    `经销授权${isApproved ? '已通过' : '未通过'}`,
    found.reason || `您已成为${area}级授权经销商`,
  );
  return `${found.userName} ${isApproved ? '已通过' : '未通过'}`;
}

/** How many orders of his with any of these goods were paid since then and still stand. */
export const countOrders = (mall: Mall, member: Member, products: number[], since = 0): number =>
  allOrders(mall).filter(
    (order) =>
      order.user_id === member.id &&
      order.order_state !== 5 &&
      order.order_transaction_state === 2 &&
      order.order_completion_time >= since &&
      linesLeft(order).some(({ product_id }) => products.includes(product_id)),
  ).length;
