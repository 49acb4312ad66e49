import type { ComponentChildren } from 'preact';
import { back, hasJustLedBack, liesOnAnother } from '../navigation/back-button';
import { replaceable } from '../replaceable';
import { drawLayer } from '../screen/layers';

/**
 * Adds the title bar. `isback` false hides the back button, unless the page lies on another one in the app; `right_text`
 * is a text or a control of the page's own; `fn_back` takes the back button's place.
 */
export const set_header: typeof replaceable.set_header = (...what) => replaceable.set_header(...what);

replaceable.set_header = (_page, title, isback = true, right_text, fn_back = back) => {
  const bar = (
    <header class="title-bar">
      <BackButton always={Boolean(isback)} leave={fn_back} />
      {title && <h1>{title}</h1>}
      {right_text && <div class="right">{right_text}</div>}
    </header>
  );
  drawLayer('header', bar, 'before');
};

/** A page's own way back. Pages of the tab bar have one only where they lie on another page. */
export function BackButton({
  always,
  leave = back,
  class: kind = 'back',
  children,
}: {
  always?: boolean;
  leave?: () => void;
  class?: string;
  children?: ComponentChildren;
}) {
  if (!always && !liesOnAnother.value) return null;
  return (
    <button type="button" class={kind} aria-label="返回" onClick={(tap) => hasJustLedBack(tap) || leave()}>
      {children}
    </button>
  );
}
