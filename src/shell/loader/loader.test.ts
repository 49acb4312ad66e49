import assert from 'node:assert/strict';
import { test } from 'node:test';
import { documentRows } from '../../pages';
import { type BaseRule, references, takesContent } from './loader';

const app = 'Mozilla/5.0 (Linux; Android 13) mallruntime/1.0';
const browser = 'Mozilla/5.0 (Linux; Android 13)';
const moved = 1604376000000;

test('code comes from the content origin only inside the app and where the page allows it', () => {
  const cases: [BaseRule, string, boolean][] = [
    ['package', 'cash.html?com=1', false],
    ['runtime', 'cart.html', true],
    ['runtime', 'mall-runtime-debugger/cart.html', false],
    ['runtime+com', 'order.html?key=1&com=10', true],
    ['runtime+com', 'order.html?key=1', false],
    ['generic', 'pubIndex.html?p=purse&com=0', true],
    ['generic', 'pubIndex.html?p=purse&com=', false],
    ['generic', 'pubIndex.html?p=purse', false],
  ];
  for (const [rule, address, taken] of cases) {
    assert.equal(takesContent(rule, address, app, moved), taken, `${rule} ${address}`);
    assert.equal(takesContent(rule, address, browser, moved), false, `${rule} ${address} in a browser`);
  }
  assert.equal(takesContent('home', 'index.html', app, moved - 1), false);
  assert.equal(takesContent('home', 'index.html', app, moved), true);
  assert.equal(takesContent('content', 'alliance/transfer.html', browser, moved), true);
});

test('pages refer to their files in order, each with its own parameter', () => {
  const now = new Date(2021, 2, 5).getTime();
  const filesOf = (key: string) => {
    const row = documentRows()[key];
    assert(row, key);
    return references(row, now).map(
      ({ file, parameter }) => `${file}?${parameter.replace(String(now), 'now')}`,
    );
  };
  const cases: Record<string, string[]> = {
    cart: [
      'css/shared.css?t=now',
      'css/page-cart.css?time=now',
      'js/shell.js?t=now',
      'js/page_cart.js?time=now',
    ],
    index: [
      'css/shared.css?t=now',
      'css/page_index.css?t=now',
      'js/shell.js?t=now',
      'js/page_index.js?t=now',
    ],
    integral: ['css/page_cash.css?time=now', 'js/shell.js?t=now', 'js/page_cash1.js?time=now'],
    agentOrder: ['css/page_order.css?time=now', 'js/shell.js?t=now', 'js/page_agentOrder.js?time=now'],
    activity: [
      'css/shared.css?m=2021.03',
      'css/page_activity.css?t=now',
      'js/shell.js?d=2021.03.05',
      'js/page_activity.js?t=now',
    ],
    'alliance/index': [
      'alliance/css/mindex.css?time=now',
      'js/shell.js?t=now',
      'alliance/js/mindex.js?time=now',
    ],
  };
  for (const [key, files] of Object.entries(cases)) assert.deepEqual(filesOf(key), files, key);
});
