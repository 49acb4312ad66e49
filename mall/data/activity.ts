/*
 * Makes up the activity blocks of a product page from the list of shoppers, with scatter choosing
 * by the product's string where the list starts, which blocks show and in what order.
 */
import type { Activity } from '../../src/catalogue/records';
import { scatter } from './picks';
import { shoppers } from './shoppers';

const hour = 3600_000;

/** Every product has some of the three blocks, or none, in an order of its own. */
export function activityOf(files: string, product: string, bought: number, now: number): Activity {
  const people = shoppers(files);
  const first = scatter(product, people.length);
  // Turns the list round without losing anybody: of five people with first at 2, the order becomes
  // 2, 3, 4, 0, 1.
  const others = [...people.slice(first), ...people.slice(0, first)];
  // The three positions below stay distinct: an order of 1 gives 2, 3 and 1.
  const order = scatter(product, 3);
  const shows = (block: string) => (scatter(product + block, 4) ? 0 : 1);
  return {
    is_participate: shows('participate'),
    participate_position: 1 + order,
    participateCount: Math.ceil(bought / 8) + others.length,
    participateList: others.map(({ name, head }) => ({ userHead: head, userName: name })),
    is_purchase_record: shows('purchase'),
    purchase_record_position: 1 + ((order + 1) % 3),
    purchaseRecordCount: bought,
    purchaseRecordList: others.map(({ name }, place) => ({
      userName: name,
      createTime: now - place * 7 * hour,
    })),
    is_invitation_leaderboard: shows('invitation'),
    invitation_leaderboard_position: 1 + ((order + 2) % 3),
    invitationLeaderboardList: others.slice(0, 6).map(({ name, head }, place) => ({
      user_head: head,
      user_name: name,
      product_number: 48 - place * 6,
    })),
  };
}
