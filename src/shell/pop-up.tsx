import { type ComponentChildren, render } from 'preact';
import { drawLayer } from './layers';

export interface PopUp {
  /** Fills the pop-up and shows it. */
  show(content: ComponentChildren, top?: ComponentChildren): void;
  hide(): void;
}

/**
 * A pop-up over the page, known by its id `node`. With `bgclick` a tap beside it closes it as its close button does;
 * `bgfn` takes the place of the closing itself.
 */
export function pop_init(node: string, bgclick?: unknown, bgfn?: () => void): PopUp {
  const hide = () => {
    const layer = document.getElementById(node);
    layer?.classList.add('leaving');
    setTimeout(() => layer?.classList.contains('leaving') && render(null, layer), 300);
  };
  const close = bgfn ?? hide;
  return {
    hide,
    show(content, top) {
      document.getElementById(node)?.classList.remove('leaving');
      drawLayer(
        node,
        <div class="pop-up">
          <button
            type="button"
            class="backdrop"
            tabIndex={-1}
            aria-hidden
            onClick={() => bgclick && close()}
          />
          <section role="dialog" aria-modal="true">
            <button type="button" class="close" aria-label="关闭" onClick={() => close()} />
            {top && <div class="pop_top">{top}</div>}
            <div class="pop_con">{content}</div>
          </section>
        </div>,
      );
    },
  };
}
