import { back, liesOnAnother } from '../navigation/back-button';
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

/** The way back in a title bar. Pages of the tab bar have one only where they lie on another page. */
export function BackButton({ always, leave = back }: { always?: boolean; leave?: () => void }) {
  if (!always && !liesOnAnother.value) return null;
  return <button type="button" class="back" aria-label="返回" onClick={() => leave()} />;
}
