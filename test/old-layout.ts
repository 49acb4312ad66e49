import type { Frame } from 'playwright-core';

/**
 * What a phone of 2018 lays out in another way than the browser of the tests: each rule of its own, with the elements that
 * would need another. `styles.test.ts` reads the style sheets; which elements their rules meet shows only on a page.
 */
export function findLostLayout(frame: Frame): Promise<string[]> {
  return frame.evaluate(() => {
    const isStretched = (element: Element) => {
      const [position, left, right, width] = ['position', 'left', 'right', 'width'].map((name) =>
        String(element.computedStyleMap().get(name)),
      );
      return /absolute|fixed/.test(position ?? '') && left !== 'auto' && right !== 'auto' && width === 'auto';
    };
    const rules: Record<string, (element: Element, style: CSSStyleDeclaration) => boolean> = {
      'a fieldset is neither a flex box nor a grid': (element, { display }) =>
        element.matches('fieldset') && /flex|grid/.test(display),
      'a button is no grid': (element, { display }) => element.matches('button') && /grid/.test(display),
      'a button without a width is not stretched between left and right': (element) =>
        element.matches('button') && isStretched(element),
      'a flex box has no gaps': (_, { display, columnGap, rowGap }) =>
        /flex/.test(display) && (Number.parseFloat(columnGap) > 0 || Number.parseFloat(rowGap) > 0),
    };
    const all = [...document.querySelectorAll('body *')];
    return Object.entries(rules).flatMap(([rule, isBroken]) => {
      const broken = all.filter((element) => isBroken(element, getComputedStyle(element)));
      const names = broken.map(({ outerHTML }) => `\n    ${outerHTML.slice(0, 200)}`);
      return names.length ? `on phones of 2018 ${rule}${names.join('')}` : [];
    });
  });
}
