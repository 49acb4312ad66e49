import type { Outline } from 'shell';

/**
 * Stands for what is on its way, in the form in which it will come: the one that `src/pages.ts` gives to the page, or
 * another.
 */
export const Outlines = ({ outline }: { outline?: Outline }) => (
  <div class="outlines" data-outline={outline} role="status" aria-label="正在加载" />
);
