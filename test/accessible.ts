import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import type * as axe from 'axe-core';
import type { Frame } from 'playwright-core';

/** As text, since it runs in the page. */
const examiner = await readFile(fileURLToPath(import.meta.resolve('axe-core/axe.min.js')), 'utf8');

/** Those by which shops are commonly rated. Two are left out: the pages don't zoom, and browsers scroll by keys. */
const rules: axe.RunOptions = {
  runOnly: ['wcag2a', 'wcag2aa'],
  resultTypes: ['violations'],
  rules: {
    ...turned(false, 'meta-viewport scrollable-region-focusable'),
    ...turned(
      true,
      'accesskeys aria-allowed-role aria-dialog-name aria-text aria-treeitem-name empty-heading heading-order ' +
        'image-redundant-alt landmark-one-main skip-link tabindex table-duplicate-name target-size',
    ),
  },
};

function turned(enabled: boolean, names: string): axe.RunOptions['rules'] {
  return Object.fromEntries(names.split(' ').map((name) => [name, { enabled }]));
}

/** What keeps somebody from reading or using the page: each rule that it breaks, with the elements that break it. */
export async function findBarriers(frame: Frame): Promise<string[]> {
  await frame.evaluate(examiner);
  return frame.evaluate(async (rules) => {
    // What is still to appear would pass unseen.
    for (const animation of document.getAnimations()) {
      if (Number.isFinite(animation.effect?.getComputedTiming().endTime)) animation.finish();
    }
    // What scrolls below the title bar would pass for covered by it, and its colours for unknown.
    document.getElementById('header')?.style.setProperty('z-index', 'auto');
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(document, rules);
    return violations.map(({ id, nodes }) => {
      const elements = nodes.map(({ html, any, all, none }) => {
        const reasons = [...any, ...all, ...none].map(({ message }) => message);
        return `\n    ${html.slice(0, 200)}\n      ${reasons.join('; ')}`;
      });
      return id + elements.join('');
    });
  }, rules);
}
