/*
 * Checks what `shellRows` and `documentRows` derive from the page table, not the table itself. The
 * malls passed in differ only in `campaigns` and the form of `upgradePage`, the two things a row
 * can depend on.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { documentRows, shellRows } from './pages';

/**
 * `as const` keeps the type at the literal 'plain', where a plain object would widen it to string.
 */
const upgradePage = { form: 'plain' } as const;

test('the rows stand in order, where the next one who adds a page looks for them', () => {
  // The default sort goes by character code, capitals before `_` before small letters:
  // `orderDetail`, then `order_detail`.
  const keys = Object.keys(shellRows({ campaigns: true, upgradePage }));
  assert.deepEqual(keys, [...keys].sort());
});

test('guests see what a row opens to them, campaigns only where the mall runs them', () => {
  const cases: [key: string, withCampaigns: boolean, without: boolean][] = [
    ['goodDetails', true, true],
    ['alliance/store', true, true],
    ['alliance/offlinePay', false, false],
    ['rule', true, false],
    ['duanwu', true, false],
    ['order', false, false],
    ['purse', false, false],
  ];
  // Closed pages have `notLoginPage` undefined, which becomes false here to match the table. A key
  // without a row fails under its own name.
  const isOpen = (key: string, campaigns: boolean) => {
    const row = shellRows({ campaigns, upgradePage })[key];
    assert(row, key);
    return Boolean(row.notLoginPage);
  };
  for (const [key, ...open] of cases) assert.deepEqual([isOpen(key, true), isOpen(key, false)], open, key);
});

test('the status bar is coloured like what begins below it, which is a title bar in some malls', () => {
  const above = (form: 'plain' | 'names') => shellRows({ upgradePage: { form } }).act817?.statusBar;
  assert.deepEqual([above('plain'), above('names')], ['#af002b', undefined]);
});

test('a document has the logic and the style of its own name, and those of the alliance their folder', () => {
  // `alliance/store` loses its folder in `logic`, and `style` follows `logic`. `signIn` is a
  // `screen`, so it has no document.
  const { 'alliance/store': store, exchange, signIn } = documentRows();
  assert.deepEqual([exchange?.folder, exchange?.logic, exchange?.style], ['', 'exchange', 'exchange']);
  assert.deepEqual([store?.folder, store?.logic, store?.style], ['alliance/', 'store', 'store']);
  assert.equal(signIn, undefined);
});
