import { back } from '../navigation/back-button';
import { replaceable } from '../replaceable';
import { drawLayer } from '../screen/layers';

/**
 * Adds the title bar. `isback` false hides the back button; `right_text` is a text or a control of the page's own;
 * `fn_back` takes the back button's place.
 */
export const set_header: typeof replaceable.set_header = (...what) => replaceable.set_header(...what);

replaceable.set_header = (_page, title, isback = true, right_text, fn_back = back) => {
  const bar = (
    <header class="title-bar">
      {isback && <button type="button" class="back" aria-label="返回" onClick={() => fn_back()} />}
      {title && <h1>{title}</h1>}
      {right_text && <div class="right">{right_text}</div>}
    </header>
  );
  drawLayer('header', bar, 'before');
};
