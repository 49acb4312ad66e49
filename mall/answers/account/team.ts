/*
 * Reports on a member's team: who is in it and what it has bought. teamOf collects the members
 * below him, and the handlers look up a person only among these, find_fan also the member himself.
 * The purchase reports go through bought, which has sample orders placed before it reads the
 * orders. They then narrow these by member, time and product and add up the lines left.
 */
import { type Answers, refuse } from '../../answer';
import { fansOf } from '../../data/members';
import { linesLeft } from '../../data/order-lines';
import { allOrders, isOfEdition, lineOf, markPaid, placeOrder } from '../../data/orders';
import type { Product } from '../../data/products';
import { counted, page } from '../../lists';
import { type Mall, type Member, partOf } from '../../mall';

/** Nobody learns anything about members outside of his own team. */
export const answers: Answers = {
  'phone/user/find_fan'({ mall, params, member }) {
    const own = member();
    const of = [own, ...teamOf(mall, own)].find(({ user_account }) => user_account === params.user_account);
    if (!of) refuse('该会员不在您的团队中');
    // need is how many steps below the chosen member to look; missing or 0 counts as 1.
    const fans = fansOf(mall.members.values(), of, Number(params.need) || 1);
    const rows = fans.map(({ user_head, user_account, user_name, star, user_contribute }) => ({
      user_head,
      user_account,
      user_name,
      user_isavailable: star > 1 ? 1 : 0,
      star_name: mall.levels.find(({ id }) => id === star)?.starName ?? '',
      cumulat_spent: user_contribute,
    }));
    return counted(rows, params);
  },

  'phone/teamProductConfig/getOne'({ mall, member }) {
    member();
    const products = reported(mall);
    // Both lists are joined by ",", so a comma within a name becomes a full-width one. Otherwise
    // one name would look like two and no longer match its id by position.
    return {
      productNames: products.map(({ product_name }) => product_name.replaceAll(',', '，')).join(),
      productIds: products.map(({ id }) => id).join(),
    };
  },

  'phone/teamProductConfig/findTeamUser'({ mall, params, member }) {
    return teamOf(mall, member())
      .filter(({ star }) => star === Number(params.starId))
      .map(({ id, user_account, user_name }) => ({ id, userAccount: user_account, userName: user_name }));
  },

  'phone/teamProductConfig/findTeamProduct'({ mall, params, member }) {
    const of = teamOf(mall, member()).find(({ id }) => id === Number(params.login_user_id));
    if (!of) refuse('该会员不在您的团队中');
    // The end is the midnight that begins the last day.
    const [start, end] = [Number(params.start_time), Number(params.end_time) + 86_400_000];
    const count = bought(mall, params.pay_source_mall)
      .filter(({ user_id, order_time }) => user_id === of.id && order_time >= start && order_time < end)
      .flatMap(linesLeft)
      .filter(({ product_id }) => product_id === Number(params.product_id))
      .reduce((sum, { product_number }) => sum + product_number, 0);
    return [{ product_number: count }];
  },

  /** What the whole team has bought, by product. The end is no part of the time. */
  'phone/user/find_team_product'({ mall, params, member }) {
    const team = teamOf(mall, member()).map(({ id }) => id);
    const [start, end] = [Number(params.start_time), Number(params.end_time)];
    // The product objects themselves are the keys. They come from mall.products, so lines of the
    // same product in several orders meet in one entry.
    const counts = new Map<Product, number>();
    for (const order of bought(mall, params.pay_source_mall)) {
      if (!team.includes(order.user_id) || order.order_time < start || order.order_time >= end) continue;
      for (const { product_id, product_number } of linesLeft(order)) {
        const product = mall.products.get(product_id);
        // Lines whose product the mall no longer has are left out. With is_designat "1" only
        // designated products count.
        if (product && (params.is_designat !== '1' || product.is_designat === 1))
          counts.set(product, (counts.get(product) ?? 0) + product_number);
      }
    }
    // Summed over all products before the page is cut out, and repeated in each row: counts of 6
    // and 3 give 9 in both rows, whichever page is asked for.
    const productCount = [...counts.values()].reduce((sum, count) => sum + count, 0);
    const rows = [...counts]
      .toSorted(([, a], [, b]) => b - a)
      .map(([{ product_name, product_cover_image }, product_number]) => ({
        product_name,
        product_cover_image,
        product_number,
        productCount,
      }));
    return page(rows, params);
  },
};

/** All whom he has brought, and those whom they have, down to the last. */
function teamOf(mall: Mall, member: Member): Member[] {
  const found: Member[] = [];
  // Goes down one level at a time and stops at the first that brings nobody new. Leaving out those
  // already found ends the walk even if members had brought each other in a circle. No chain is
  // longer than the number of members, which bounds the loop.
  for (let level = 1; level <= mall.members.size; level += 1) {
    const fans = fansOf(mall.members.values(), member, level).filter((fan) => !found.includes(fan));
    if (!fans.length) break;
    found.push(...fans);
  }
  return found;
}

/** The goods whose sales the operator lets members follow. */
const reported = (mall: Mall): Product[] => [...mall.products.values()].slice(0, 4);

/** What the teams have bought: their members shop as soon as somebody asks for the report. */
const shopping = partOf((mall) => {
  for (const [place, member] of fansOf(mall.members.values(), mall.members.get(1) as Member).entries()) {
    for (const [at, product] of reported(mall).entries()) {
      // Spreads the amounts from 0 to 6 without chance, so the report is the same on each start.
      // The first fan gets 0, 3, 6 and 2 of the four products, the second 5, 1, 4 and 0. A 0
      // places no order.
      const count = (place * 5 + at * 3) % 7;
      if (!count) continue;
      const line = lineOf(product, product.productAttributeStock[0]?.product_attribute_names ?? '', count);
      const order = placeOrder(mall, member, {
        merchant_id: product.merchant_id,
        merchant_name: product.merchant_name,
        total_amount: line.product_actual_money,
        total_integral: 0,
        advance_pay: 1,
        product_list: [line],
      });
      markPaid(order, 1, member);
    }
  }
  return true;
});

function bought(mall: Mall, edition: string | undefined) {
  // Called for its effect alone, and before allOrders, so that the very first report already
  // contains the sample orders.
  shopping(mall);
  return allOrders(mall).filter(
    (order) => order.order_transaction_state === 2 && isOfEdition(order, edition),
  );
}
