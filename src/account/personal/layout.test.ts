/*
 * Compares the layouts of edition 1 and edition 11, the agents' own, and then what coming from the
 * alliance changes in the orders.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { layoutOf } from './layout';

const shown = (edition: number, inAlliance = false) => {
  // `orderList` can be taken out of the layout because it doesn't use `this`.
  const { regions, orders, orderList } = layoutOf({ edition, inAlliance });
  return { regions, orders: orders.map(([title]) => title), list: orderList(3) };
};

test('the centre of every edition', () => {
  const mall = shown(1);
  const agents = shown(11);
  // Each pair reads mall first, agents second.
  for (const region of ['wallet', 'ranking', 'tools', 'logout'] as const)
    assert.deepEqual([mall.regions.includes(region), agents.regions.includes(region)], [true, false], region);
  for (const region of ['agent', 'earnings', 'customersOrders', 'backToMall'] as const)
    assert.deepEqual([mall.regions.includes(region), agents.regions.includes(region)], [false, true], region);
  // Agents get only the first three of the mall's five lists.
  assert.deepEqual([agents.orders, agents.list], [['待付款', '待发货', '待收货'], 'agentOrder?key=3']);
  assert.equal(layoutOf({ edition: 11, inAlliance: false }).orderList(1, true), 'agentOrder?key=1&next=1');
});

test('whoever comes from the alliance finds its orders', () => {
  const { orders, list } = shown(1, true);
  assert.deepEqual(orders, ['待付款', '待使用', '已退单', '已完成', '退换货']);
  // The alliance has a page of its own, `order1`.
  assert.equal(list, 'order1?key=3&alliance=1');
  assert.equal(shown(1).list, 'order?key=3');
});
