/*
 * Checks the geometry of cropping with plain numbers: what `covering` limits, and what `zoomed`
 * and `turned` leave in place.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { centred, covering, type Placing, turned, zoomed } from './crop';

test('whatever the fingers do, the picture covers the frame', () => {
  const wide = { width: 400, height: 200 };
  // At zoom 1 the picture is drawn 2 by 1, so x may reach (2 - 1) / 2 = 0.5 and y stays 0. At zoom
  // 6 it is 12 wide, which allows 5.5.
  const cases: [name: string, placing: Placing, x: number, y: number, zoom: number][] = [
    ['dragged too far', { ...centred, x: 3, y: -1 }, 0.5, 0, 1],
    ['turned, it is high instead of wide', { ...centred, x: 3, y: -1, turns: 1 }, 0, -0.5, 1],
    ['too small', { ...centred, zoom: 0.2 }, 0, 0, 1],
    ['too large', { ...centred, zoom: 50, x: 9 }, 5.5, 0, 6],
  ];
  for (const [name, placing, x, y, zoom] of cases) {
    const kept = covering(placing, wide);
    // Adding 0 turns -0 into 0, which strict equality tells apart.
    assert.deepEqual([kept.x + 0, kept.y + 0, kept.zoom], [x, y, zoom], name);
  }
});

test('what lies under the fingers stays there while it grows, and turns around the centre', () => {
  const at = { x: 0.25, y: -0.25 };
  const grown = zoomed(centred, 2, at);
  assert.deepEqual([grown.x, grown.y, grown.zoom], [-0.25, 0.25, 2]);
  const back = [1, 2, 3, 4].reduce(turned, grown);
  assert.deepEqual(back, grown);
  assert.deepEqual([turned(grown).x, turned(grown).y], [-0.25, -0.25]);
});
