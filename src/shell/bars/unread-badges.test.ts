import assert from 'node:assert/strict';
import { test } from 'node:test';
import { unreadBadges } from './unread-badges';

test('badges show sums up to 99 and the categories in the order of the message page', () => {
  const badges = (...counts: (number | string)[]) => unreadBadges([Object.fromEntries(counts.entries())]);
  assert.deepEqual(badges(60, '50', 0), { all: '99+', tabs: ['50', '60', ''] });
  assert.deepEqual(badges(0, 0, 0, 4), { all: '4', tabs: ['', '', ''] });
  assert.deepEqual(unreadBadges([]), { all: '', tabs: ['', '', ''] });
});
