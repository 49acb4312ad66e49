/*
 * Checks `agentActionsOf` for both views of an order, and `isPayable`, against a table of payment
 * and order states.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type AgentAction, agentActionsOf, isPayable } from './agents';

test('what agents can do with their own orders and with those below them', () => {
  const [unpaid, paid] = [1, 2];
  const cases: [payment: number, state: number, own: AgentAction[], next: AgentAction[], payable: boolean][] =
    [
      [unpaid, 1, ['cancelOrder'], ['affirmOrder'], true],
      [unpaid, 3, ['cancelOrder'], ['affirmOrder'], true],
      [unpaid, 5, [], [], false],
      [paid, 1, [], [], false],
      [paid, 2, ['enSureGoods'], ['toLogistics'], false],
      [paid, 4, [], [], false],
    ];
  // Unpaid orders lose their actions above state 3, paid ones have some in state 2 alone. So the
  // row with unpaid and 5 expects two empty lists and false.
  for (const [order_transaction_state, order_state, own, next, payable] of cases) {
    const order = { order_transaction_state, order_state };
    const found = [agentActionsOf(order, false), agentActionsOf(order, true), isPayable(order)];
    // The codes serve as the message, so a failure tells which row it was.
    assert.deepEqual(found, [own, next, payable], JSON.stringify(order));
  }
});
