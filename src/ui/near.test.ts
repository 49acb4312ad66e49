/*
 * Runs whenNear against a fake IntersectionObserver, whose callback the test keeps and calls by
 * hand.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { whenNear } from './near';

test('a busy page, which hears late and of several looks at once, still learns that the shopper has come near', () => {
  let report = (_looks: { isIntersecting: boolean }[]) => {};
  const watch = { observe() {}, disconnect() {} };
  Object.assign(globalThis, {
    // An arrow function would throw here, as whenNear calls this with new.
    IntersectionObserver: function watching(call: typeof report) {
      report = call;
      return watch;
    },
  });
  let calls = 0;
  whenNear({ closest: () => null } as unknown as Element, 100, () => {
    calls += 1;
  });
  report([{ isIntersecting: false }]);
  assert.equal(calls, 0);
  // Checking just the first look would miss the hit.
  report([{ isIntersecting: false }, { isIntersecting: true }]);
  assert.equal(calls, 1);
});
