import { useLayoutEffect } from 'preact/hooks';

/**
 * One tap asks for all that has not come. So of what one sees together, the page with the tab in front or what lies over
 * it, the screen in place of all the rest has the only button for it, or else the first part.
 */
export function useOneRetry(): void {
  useLayoutEffect(() => {
    if (!drawn) watcher.observe(document.body, changes);
    drawn += 1;
    leaveOne();
    return () => {
      drawn -= 1;
      if (!drawn) watcher.disconnect();
    };
  }, []);
}

let drawn = 0;
const watcher = new MutationObserver(leaveOne);
/** Parts come and go, and tabs turn. */
const changes = { subtree: true, childList: true, attributeFilter: ['aria-hidden'] };

function leaveOne(): void {
  const served = new Set(seen('.nothing.failed').map(layerOf));
  for (const button of seen('.retry.of-all')) {
    const layer = layerOf(button);
    (button.closest<HTMLElement>('.missing') ?? button).hidden = served.has(layer);
    served.add(layer);
  }
}

const seen = (selector: string) =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter(
    (element) => !element.closest('[aria-hidden="true"]'),
  );
const layerOf = (element: Element) => element.closest('.sheet, .pop-up, .page-cover');
