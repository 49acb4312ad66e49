/*
 * Bundles `hold-page.ts`, loads it into a touch-screen page and drags a finger over each part of a
 * fixed front layer. After each drag it compares whether the part itself has scrolled and whether
 * the page behind still stands where it was put.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { build } from 'esbuild';
import { chromium, drag } from '../../../test/browser';

test('a finger moves what has more than it shows, and never the page behind', async (t) => {
  const {
    outputFiles: [script],
  } = await build({
    entryPoints: [`${import.meta.dirname}/hold-page.ts`],
    bundle: true,
    write: false,
    globalName: 'Hold',
  });
  const browser = await chromium();
  t.after(() => browser.close());
  const page = await browser.newPage({
    viewport: { width: 375, height: 600 },
    hasTouch: true,
    isMobile: true,
  });
  await page.setContent(`<meta name="viewport" content="width=device-width">
    <style>
      main { height: 3000px }
      #front { position: fixed; top: 0; right: 0; bottom: 0; left: 0 }
      #front > * { display: block; box-sizing: border-box; width: 375px; height: 150px }
      #pictures, #list { overflow: auto }
      #pictures > p { width: 1500px }
      #list > p { height: 1500px }
    </style>
    <main></main>
    <div id="front"><p id="text"></p><input id="field" value="${'long '.repeat(99)}">
      <div id="pictures"><p></p></div><div id="list"><p></p></div></div>`);
  await page.addScriptTag({ content: `${script?.text}; Hold.holdPage(document.querySelector('#front'))` });

  // The distances are the finger's: -70 down is a push upwards, which asks for what lies below.
  // The last case starts with the list at its top, so pulling down finds nothing more.
  const cases: [part: string, right: number, down: number, moves: boolean][] = [
    ['text', 0, -70, false],
    ['field', -200, 0, true],
    ['field', 0, -70, false],
    ['pictures', -200, 0, true],
    ['pictures', 0, -70, false],
    ['list', 0, -70, true],
    ['list', 0, 70, false],
  ];
  for (const [part, right, down, moves] of cases) {
    // Away from both ends, the page behind could give way in either direction, and a leak would
    // show.
    await page.evaluate(() => scrollTo(0, 500));
    const box = page.locator(`#${part}`);
    const middle = ((await box.boundingBox())?.y ?? 0) + 75;
    await drag(page, [300, middle], [300 + right, middle + down]);
    // Whatever has been pushed goes on for a while.
    const places = () => box.evaluate(({ scrollLeft, scrollTop }) => [scrollLeft + scrollTop, scrollY]);
    // The impossible first reading forces at least one wait; then two equal readings, 300 ms
    // apart, count as rest.
    for (let before = [-1, -1], now = await places(); before.join() !== now.join(); ) {
      before = now;
      await page.waitForTimeout(300);
      now = await places();
    }
    const [own = 0, behind] = await places();
    assert.deepEqual([own > 0, behind], [moves, 500], `${part} by ${right}, ${down}`);
    await box.evaluate((element) => element.scrollTo(0, 0));
  }
});
