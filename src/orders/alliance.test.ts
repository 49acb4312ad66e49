/*
 * Checks the state label and the buttons of an alliance order together, as one line of text per
 * case. The order of the buttons counts too, since they are joined as `actionsOf` gives them.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { actionLabels, actionsOf, stateLabel } from './alliance';

test('the state and the buttons of an order at a merchant of the alliance', () => {
  const cases: [codes: object, expected: string][] = [
    [{ orderState: 1 }, '待付款: 取消订单 去付款'],
    [{ orderState: 2, returnable: 1, completionType: 1 }, '待使用: 申请退款'],
    [{ orderState: 2, completionType: 1 }, '待使用: '],
    [{ orderState: 2, completionType: 2 }, '待使用: 完成订单'],
    [{ orderState: 2, completionType: 3 }, '待使用: 核销二维码'],
    [{ orderState: '2', returnable: '1', completionType: '4' }, '待使用: 申请退款 核销二维码 完成订单'],
    [{ orderState: 2, completionType: null }, '待使用: 完成订单'],
    [{ orderState: 3, returnable: 1 }, '已退单: '],
    [{ orderState: 4 }, '已完成: '],
    [{ orderState: 5 }, '取消订单: '],
    [{ orderState: 6 }, '退款中: '],
  ];
  for (const [codes, expected] of cases) {
    // The case is spread last and so overrides the defaults. An explicit null stays null, which
    // `Number` turns into 0: neither 1 nor 3, so the member can complete the order.
    const order = { returnable: 0, completionType: 0, ...codes } as Parameters<typeof actionsOf>[0];
    const buttons = actionsOf(order).map((action) => actionLabels[action]);
    assert.equal(`${stateLabel(order)}: ${buttons.join(' ')}`, expected);
  }
});
