import type { ComponentChildren } from 'preact';
import { back, liesOnAnother } from '../navigation/back-button';
import { replaceable } from '../replaceable';
import { drawLayer } from '../screen/layers';

/**
 * Adds the title bar. `isback` false hides the back button, unless the page lies on another one in the app; `right_text`
 * is a text or a control of the page's own; `fn_back` takes the back button's place.
 */
export const set_header: typeof replaceable.set_header = (...what) => replaceable.set_header(...what);

replaceable.set_header = (_page, title, isback = true, right_text, fn_back = back) => {
  const bar = <TitleBar title={title} hasBack={Boolean(isback)} right={right_text} leave={fn_back} />;
  drawLayer('header', bar, 'before');
};

interface TitleBarProps {
  title: ComponentChildren;
  hasBack: boolean;
  right: ComponentChildren;
  leave: () => void;
}

const TitleBar = ({ title, hasBack, right, leave }: TitleBarProps) => (
  <header class="title-bar">
    {(hasBack || liesOnAnother.value) && (
      <button type="button" class="back" aria-label="返回" onClick={() => leave()} />
    )}
    {title && <h1>{title}</h1>}
    {right && <div class="right">{right}</div>}
  </header>
);
