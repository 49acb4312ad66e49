import assert from 'node:assert/strict';
import { test } from 'node:test';
import { layoutOf } from './layout';

const shown = (bucket: string, edition = 1, inAlliance = false) => {
  const { regions, orders, figures, more, fans, orderList } = layoutOf({ bucket, edition, inAlliance });
  return { regions, orders: orders.map(([title]) => title), figures, more, fans, list: orderList(3) };
};

test('the centre of every tenant and edition', () => {
  const mall = shown('rivashop');
  const agents = shown('rivashop', 11);
  for (const region of ['wallet', 'ranking', 'tools', 'logout'] as const)
    assert.deepEqual([mall.regions.includes(region), agents.regions.includes(region)], [true, false], region);
  for (const region of ['agent', 'earnings', 'customersOrders', 'backToMall'] as const)
    assert.deepEqual([mall.regions.includes(region), agents.regions.includes(region)], [false, true], region);
  assert.deepEqual([agents.orders, agents.list], [['待付款', '待发货', '待收货'], 'agentOrder?key=3']);
  assert.equal(
    layoutOf({ bucket: 'quenta', edition: 11, inAlliance: false }).orderList(1, true),
    'agentOrder?key=1&next=1',
  );

  const tenants = ['rivashop', 'moltashop', 'quenta', 'pellin'].map((bucket) => {
    const { figures, more, fans } = shown(bucket);
    return [figures.join(' '), more.join(' '), fans];
  });
  assert.deepEqual(tenants, [
    ['expected held tokens', 'trail follows favourites fans', '粉丝'],
    ['follows favourites tokens', 'trail fans', '粉丝'],
    ['follows favourites tokens', 'trail follows favourites fans', '粉丝'],
    ['follows favourites tokens', 'trail follows favourites fans', '团队'],
  ]);
});

test('whoever comes from the alliance finds its orders', () => {
  const { orders, list } = shown('rivashop', 1, true);
  assert.deepEqual(orders, ['待付款', '待使用', '已退单', '已完成', '退换货']);
  assert.equal(list, 'order1?key=3&alliance=1');
  assert.equal(shown('rivashop').list, 'order?key=3');
});
