/*
 * Checks the swiping of rows in two ways. The pure functions that place a row are called directly
 * in Node, while the listeners of `swipeRows` run in a Chromium page, from a bundle built once as
 * this module loads. `openList` makes a fresh page for each browser test, `swipe` sends it real
 * touches, and `openRows` and `followed` read back which rows stand open and whether a link was
 * taken.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';
import { build } from 'esbuild';
import type { Page } from 'playwright-core';
import { chromium } from '../../../test/browser';
import { rowAtRest, rowUnderFinger } from './swipe-rows';

/**
 * The first output has to be the script, so its entry point stands first; what follows is taken as
 * styles. With `write: false` the results stay in memory, and `globalName` puts the exports on
 * `Rows` for the page to call.
 */
const {
  outputFiles: [script, ...styles],
} = await build({
  entryPoints: ['swipe-rows.ts', '../../shell/screen/theme.css', 'swipe-rows.css'].map(
    (file) => `${import.meta.dirname}/${file}`,
  ),
  bundle: true,
  write: false,
  outdir: '.',
  loader: { '.svg': 'dataurl' },
  globalName: 'Rows',
});
const browser = await chromium();
after(() => browser.close());

test('where a row goes for a gesture', () => {
  // With a width of 70, an open row starts at -70, so a finger 30 to the right holds it at -40.
  // Let go, it rests at 0, as any touch shuts an open one. `undefined` means that the finger
  // doesn't place the row.
  const cases: [
    name: string,
    wasOpen: boolean,
    x: number,
    y: number,
    held: number | undefined,
    rest: number,
  ][] = [
    ['a short swipe leaves it shut', false, -15, 0, -15, 0],
    ['a swipe opens it', false, -20, 5, -20, -70],
    ['no further than its actions are wide', false, -200, 30, -70, -70],
    ['nothing lies to its left', false, 40, 0, 0, 0],
    ['scrolling does not move it', false, -30, 31, undefined, 0],
    ['a tap shuts an open one', true, 0, 0, undefined, 0],
    ['an open one follows the finger back', true, 30, 0, -40, 0],
    ['but not beyond shut', true, 90, 0, 0, 0],
    ['a second swipe shuts it', true, -30, 0, 0, 0],
  ];
  for (const [name, wasOpen, x, y, held, rest] of cases) {
    const gesture = { x, y, width: 70, wasOpen };
    assert.equal(rowUnderFinger(gesture), held, name);
    assert.equal(rowAtRest(gesture), rest, name);
  }
});

for (const events of ['pointer', 'touch']) {
  test(`a list under a finger, by ${events} events`, async () => {
    const page = await openList(events);

    await swipe(page, 'b', -60, 8);
    assert.deepEqual(await openRows(page), ['b']);
    await page.locator('#c').tap();
    assert.deepEqual(await openRows(page), []);

    await swipe(page, 'e', -40, -200);
    assert.deepEqual(await openRows(page), []);
    assert.ok(await page.evaluate(() => scrollY > 100), 'the page scrolls');

    await swipe(page, 'e', -60, 0);
    assert.deepEqual(await openRows(page), ['e']);
    await page.locator('#e + button').tap();
    await page.locator('#e').waitFor({ state: 'detached' });
    assert.equal(followed(page), '', 'the tap beside the open row only shut it');
    // The list still remembers the removed row as open. `hold` drops it because it is no longer
    // connected; otherwise this tap would only count as shutting it, and the link would not be
    // followed.
    await page.locator('#f').tap();
    await page.waitForURL('**#to-f');
  });
}

test('a mouse swipes without clicking', async () => {
  const page = await openList('pointer');
  await page.locator('#b').hover();
  await page.mouse.down();
  await page.mouse.move(60, 150, { steps: 5 });
  await page.mouse.up();
  assert.deepEqual([await openRows(page), followed(page)], [['b'], '']);
});

/** Nine rows, each a link, on a phone that tells of fingers by these events. */
async function openList(events: string): Promise<Page> {
  const page = await browser.newPage({
    viewport: { width: 375, height: 600 },
    hasTouch: true,
    isMobile: true,
  });
  const row = (
    name: string,
  ) => `<li class="swipe"><a class="swipe-row" id="${name}" href="#to-${name}">${name}</a>
    <button class="slideleft" onclick="this.parentNode.remove()">删除</button></li>`;
  await page.setContent(`<meta name="viewport" content="width=device-width">
    <style>${styles.map(({ text }) => text).join('')} html { font-size: 100px } .swipe-row { display: block; height: 1rem }</style>
    <ul>${[...'abcdefghi'].map(row).join('')}</ul>`);
  // This has to come before `swipeRows` runs, which looks for `PointerEvent` just once to choose
  // its events.
  if (events === 'touch') await page.evaluate(() => Reflect.deleteProperty(window, 'PointerEvent'));
  await page.addScriptTag({ content: `${script?.text}; Rows.swipeRows(document.querySelector('ul'))` });
  return page;
}

/**
 * Negative distances go left and up. The box is measured anew for each swipe, since an earlier one
 * may have scrolled the page.
 */
async function swipe(page: Page, row: string, right: number, down: number): Promise<void> {
  const finger = await page.context().newCDPSession(page);
  const box = await page.locator(`#${row}`).boundingBox();
  assert(box);
  const touch = (type: 'touchStart' | 'touchMove', part: number) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [{ x: box.x + 200 + right * part, y: box.y + 50 + down * part }],
    });
  await touch('touchStart', 0);
  for (let step = 1; step <= 10; step++) await touch('touchMove', step / 10);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  // The page goes on scrolling for a while, and Chromium drops a tap that follows sooner than a finger could.
  for (let before = -1, now = 0; before !== now; ) {
    // Ends when two readings 300 ms apart agree; starting from -1 makes it wait at least once.
    before = now;
    await page.waitForTimeout(300);
    now = await page.evaluate(() => scrollY);
  }
}

/**
 * Matches fully opened rows only, by the inline style that `slide` sets.
 */
const openRows = (page: Page) => page.locator('[style*="translateX(-72px)"]').allTextContents();
const followed = (page: Page) => page.url().replace(/^[^#]*/, '');
