/*
 * Checks picture addresses cut to the screen, the mending of doubled slashes and the margins of
 * modules, all by exact results.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { createMargin, get_imageView, measureScreen, return_newsrc } from './pictures';

const cover = 'https://goods.example.com/cover.jpg';

test('thumbnails fit the screen', () => {
  const cases: [screen: number, given: Parameters<typeof get_imageView>, wanted: string][] = [
    [375, [cover, 1, 165, 165], `${cover}?imageView2/1/w/330/h/330`],
    [414, [cover, 1, 165, 100], `${cover}?imageView2/1/w/366/h/222`],
    [375, [cover, 0, 165, 165], cover],
    [375, ['', 1, 165, 165], ''],
  ];
  for (const [innerWidth, given, wanted] of cases) {
    // Node has no `window`, so one is set before `measureScreen` copies its width into the module,
    // where `get_imageView` finds it. At 414, a width of 165 becomes 182.16, rounded up to 183 and
    // doubled to 366.
    Object.assign(globalThis, { window: { innerWidth } });
    measureScreen();
    assert.equal(get_imageView(...given), wanted);
  }
});

test('a doubled slash after the host is mended, once', () => {
  assert.equal(return_newsrc('https://a.com//b.com//c.png'), 'https://a.com/b.com//c.png');
  assert.equal(return_newsrc(''), '');
  assert.equal(return_newsrc(undefined), undefined);
});

test('margins of a module', () => {
  // A part that is absent or not a number becomes 0rem, which keeps other text out of the style.
  const cases: [value: string, marginTop: string, marginBottom: string][] = [
    ['10,20', '0.05rem', '0.1rem'],
    ['-10，20', '-0.05rem', '0.1rem'],
    ['10', '0.05rem', '0rem'],
    ['10,1rem;color:red', '0.05rem', '0rem'],
  ];
  for (const [value, marginTop, marginBottom] of cases) {
    assert.deepEqual(createMargin(value), { marginTop, marginBottom }, value);
  }
});
