import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { type agentAccounts, agentsOf } from '../mall/data/agents';
import { allOrders, lineOf, markPaid, type PlacedOrder, placeOrder, receive } from '../mall/data/orders';
import { openSharedShop, until } from './browser';

const shop = await openSharedShop({ edition: 11 });
const { mall } = shop.mall;

type Kind = keyof typeof agentAccounts;
const kinds: Kind[] = ['province', 'city', 'region', 'store'];

/** An order for 100 that a member collects at the first store; today it brings something to everybody above. */
function collected(): PlacedOrder {
  const store = agentsOf(mall).find(({ id, grade }) => grade === 'store' && id === 1)?.store;
  const goods = [...mall.products.values()].find(({ is_self, is_autarky }) => is_self && !is_autarky);
  assert(store && goods);
  const line = lineOf(goods, goods.productAttributeStock[0]?.product_attribute_names ?? '');
  const { merchant_id, merchant_name } = goods;
  const order = placeOrder(mall, shop.member(), {
    ...{ merchant_id, merchant_name, product_list: [line], total_amount: 100, total_integral: 0 },
    ...{ advance_pay: 1, is_yourself: 1, distributionMode: 2, agent_id: store.id },
  });
  markPaid(order, 1, shop.member());
  return order;
}

/** The six figures of a box, once they are there. */
const figures = (page: Page, box = '.totals') =>
  until('figures', async () => {
    const texts = await page.locator(`${box} .statist b`).allInnerTexts();
    return texts.length === 6 && !texts.includes('--') ? texts.map(Number) : null;
  });

test('everybody above a store earns by what it hands over, and sees so on all pages', async () => {
  const shares = { province: 1, city: 2, region: 3, store: 8 };
  const below = { province: 2, city: 3, region: 8, store: 0 };
  const before = new Map<string, number[]>();
  const look = async (kind: Kind, address: string) => {
    const page = await shop.visit('agents', address, kind);
    const now = await figures(page);
    await page.context().close();
    return now;
  };
  const pages = (kind: Kind): [address: string, share: number][] => [
    [`agentCount.html?agentType=${kind === 'store' ? 'agent' : kind}`, below[kind]],
    ['agentCountDetail.html', shares[kind]],
  ];
  for (const kind of kinds)
    for (const [address] of pages(kind)) before.set(kind + address, await look(kind, address));
  receive(mall, collected());
  for (const kind of kinds) {
    for (const [address, share] of pages(kind)) {
      const now = await look(kind, address);
      const grown = now.map((figure, place) =>
        (figure - (before.get(kind + address)?.[place] ?? 0)).toFixed(2),
      );
      const [orders, earned] = [share ? '1.00' : '0.00', share.toFixed(2)];
      assert.deepEqual(grown, [orders, earned, orders, earned, orders, earned], `${kind}: ${address}`);
    }
  }
  // Every order that has come to its end in the first store stands in its sum.
  const ended = allOrders(mall).filter(({ agent_id, order_end_time }) => agent_id === 1 && order_end_time);
  assert.equal((await look('store', 'agentCountDetail.html'))[4], ended.length);
});
