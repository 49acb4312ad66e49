/*
 * Types strings of keys through `afterKey`, one key at a time from an empty amount, and compares
 * what is left.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { afterKey } from './typed-amount';

test('only sums of money can be typed', () => {
  const cases: [keys: string, amount: string][] = [
    ['.5', '0.5'],
    ['05', '0'],
    ['12.345', '12.34'],
    ['12.34<<<', '12'],
    ['12.34<<<56', '1256'],
    ['0.00', '0.0'],
    ['0.05', '0.05'],
    ['10.00', '10.00'],
    ['1..2.', '1.2'],
    ['<', ''],
    ['123456789.123', '123456789.12'],
    ['1234567890123', '123456789012'],
  ];
  for (const [keys, amount] of cases) {
    // `<` stands for delete: in `12.34<<<56` three deletes leave `12`, and the digits make it
    // `1256`.
    const typed = [...keys].reduce((text, key) => afterKey(text, key === '<' ? 'delete' : key), '');
    assert.equal(typed, amount, keys);
  }
});
