/*
 * Checks on a running mall that the entries of each purse add up to the balance the member holds.
 * It signs in for the day and asks for the options first, so that the sums are taken after those
 * requests.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { ledgerOf, type Purse } from './data/ledger';
import { startMall } from './server';
import { signedIn } from './visit';

const mall = await startMall();
after(mall.close);

test('every ledger adds up to its balance, also after something has moved', async () => {
  const own = mall.mall.members.get(1);
  const ask = await signedIn(mall);
  assert(own);
  await ask('phone/user/sign');
  await ask('phone/option/user_option_info');
  const purses: Purse[] = ['user_balance', 'user_integral', 'cumulat_income', 'option_stock', 'option_bonus'];
  for (const purse of purses) {
    // Adds whole cents, as sums of fractions like 0.1 + 0.2 would miss the balance by a hair.
    const sum: number = ledgerOf(own, purse).reduce(
      (cents, { number }) => cents + Math.round(number * 100),
      0,
    );
    assert.equal(sum / 100, own[purse], purse);
    assert(own[purse] > 0, purse);
  }
  const { data } = await ask<{ type: number; number: number; integral: number }[]>(
    'phone/rebate/find_rebate',
    {
      need: 2,
      x: 0,
      y: 10,
    },
  );
  assert.equal(data.length, 10);
  // The newest entry comes first and carries the balance it led to.
  assert.deepEqual([data[0]?.type, data[0]?.integral], [91, own.user_integral]);
});
