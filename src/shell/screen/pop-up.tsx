import { type ComponentChildren, render } from 'preact';
import { holdPage } from './hold-page';
import { type Cover, cover } from './in-front';
import { drawLayer } from './layers';

export interface PopUp {
  /** Fills the pop-up and shows it. */
  show(content: ComponentChildren, top?: ComponentChildren): void;
  hide(): void;
}

/** The pop-ups on the screen. Two of one id take each other's place. */
const shown = new Map<string, Cover>();

/**
 * A pop-up over the page, known by its id `node`. With `bgclick` a tap beside it closes it as its close button does;
 * `bgfn` takes the place of the closing itself. `name` tells those who cannot see it what it is about.
 */
export function pop_init(node: string, bgclick?: unknown, bgfn?: () => void, name = '提示'): PopUp {
  const hide = () => {
    shown.get(node)?.release();
    shown.delete(node);
    const layer = document.getElementById(node);
    layer?.classList.add('leaving');
    setTimeout(() => layer?.classList.contains('leaving') && render(null, layer), 300);
  };
  const close = () => (bgfn ?? hide)();
  return {
    hide,
    show(content, top) {
      shown.get(node)?.release();
      const { level, release } = cover(close);
      shown.set(node, { level, release });
      document.getElementById(node)?.classList.remove('leaving');
      drawLayer(
        node,
        <div class="pop-up" style={{ zIndex: level }} ref={holdPage}>
          <button
            type="button"
            class="backdrop"
            tabIndex={-1}
            aria-hidden
            onClick={() => bgclick && close()}
          />
          <section role="dialog" aria-modal="true" aria-label={name}>
            <button type="button" class="close" aria-label="关闭" onClick={close} />
            {top && <div class="pop_top">{top}</div>}
            <div class="pop_con">{content}</div>
          </section>
        </div>,
      );
    },
  };
}
