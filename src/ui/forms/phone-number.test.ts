/*
 * Checks that phone numbers in many spellings become the same eleven digits, and that other texts
 * come back merely trimmed.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { isMobileNumber, phoneNumber } from './phone-number';

test('a phone number is understood as address books and keyboards write it', () => {
  const understood = [
    '13857126021',
    ' 138 5712 6021 ',
    '138-5712-6021',
    '+86 138 5712 6021',
    '8613857126021',
    '0086 13857126021',
    '\u202a+86\u00a013857126021\u202c',
    '１３８５７１２６０２１',
  ];
  for (const typed of understood) assert.equal(phoneNumber(typed), '13857126021', typed);
});

test('what is no mobile number stays as it was typed', () => {
  // The last one holds a whole mobile number, but its letter keeps it as typed.
  for (const typed of ['', 'wx100021', '1385712602', '+1 385 712 6021', 'a13857126021']) {
    assert.equal(phoneNumber(` ${typed} `), typed);
  }
  // The first fails by its second digit, the other by its twelfth.
  assert.deepEqual(['12657126021', '138571260210'].filter(isMobileNumber), []);
});
