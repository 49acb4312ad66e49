import { stored } from '../../shell/storage';
import type { TappedProduct } from '../../ui/goods/tapped';

declare global {
  interface Window {
    /** What the document shows of the product before the mall has answered, if a card was tapped. */
    tapped?: Element;
  }
}

/** How old the tap may be. Whoever comes later doesn't come from it. In ms. */
const patience = 10_000;

/** What the list has kept of this product for its page, which reads it once. */
export function takeTapped(id: string): TappedProduct | undefined {
  const tapped = stored.record('tappedProduct');
  stored.remove('tappedProduct');
  const isFresh = performance.navigation.type === PerformanceNavigation.TYPE_NAVIGATE;
  if (!tapped || !isFresh || String(tapped.id) !== id) return;
  const age = Date.now() - tapped.since;
  if (age >= 0 && age < patience) return tapped;
}

/** Lays the picture and the name on the document's outlines, once these are there. */
export function beginWith({ picture, name, isSelfRun }: TappedProduct, theme = ''): void {
  const tapped = document.createElement('div');
  tapped.className = `tapped ${theme}`;
  // As a value, which the first slide has behind it, too.
  if (/^https?:\/\/[^"\\\s]+$/.test(picture))
    document.documentElement.style.setProperty('--tapped', `url("${picture}")`);
  if (name && typeof name === 'string') {
    const heading = tapped.appendChild(document.createElement('h1'));
    if (isSelfRun) heading.appendChild(document.createElement('i')).textContent = '自营';
    heading.append(name);
  }
  window.tapped = tapped;
  document.addEventListener('DOMContentLoaded', () => {
    const page = document.querySelector('#page.outlines');
    if (!page) return;
    const outlines = document.createElement('div');
    outlines.append(...page.childNodes);
    page.append(tapped, outlines);
    page.classList.remove('outlines');
    outlines.className = 'outlines';
  });
}
