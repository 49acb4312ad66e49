import { begin } from './loader.begin';

/** For pages that link their parts themselves: which of them have come, and which have failed. */
const come = new Map<EventTarget | null, boolean>();
const events = ['load', 'error', 'DOMContentLoaded'];
for (const type of events) document.addEventListener(type, follow, true);

function follow({ type, target }: Event): void {
  if (type !== 'DOMContentLoaded') come.set(target, type === 'load');
  const linked = [
    ...document.querySelectorAll<HTMLLinkElement | HTMLScriptElement>('link[integrity],script[defer]'),
  ];
  if (document.readyState === 'loading' || !linked.every((element) => come.has(element))) return;
  for (const type of events) document.removeEventListener(type, follow, true);
  const parts = linked.map((element) =>
    element instanceof HTMLLinkElement
      ? { address: element.href, isStyle: true }
      : { address: element.src, isStyle: false },
  );
  begin(
    parts,
    parts.filter((_, place) => !come.get(linked[place] ?? null)),
  );
}
