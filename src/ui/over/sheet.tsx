import './sheet.css';
import { type Signal, useSignal, useSignalEffect } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { cover, holdPage } from 'shell';

/**
 * A panel that slides up from the bottom over the dimmed page, as long as `isOpen` says so. A tap beside it closes it.
 * It stands at the top level of a screen, outside of anything that scrolls or moves.
 */
export function Sheet({
  isOpen,
  title,
  class: kind = '',
  isFirm = false,
  children,
}: {
  isOpen: Signal<boolean>;
  title: string;
  class?: string;
  /** A tap beside it does nothing. */
  isFirm?: boolean;
  children: ComponentChildren;
}) {
  const isDrawn = useSignal(isOpen.value);
  const level = useSignal(0);
  const close = () => {
    isOpen.value = false;
  };
  useSignalEffect(() => {
    if (isOpen.value) {
      const { level: top, release } = cover(close);
      level.value = top;
      isDrawn.value = true;
      return release;
    }
    const gone = setTimeout(() => {
      isDrawn.value = false;
    }, 250);
    return () => clearTimeout(gone);
  });
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    if (isOpen.value) panel.current?.focus({ preventScroll: true });
  }, [isOpen.value, isDrawn.value]);

  if (!isDrawn.value) return null;
  return (
    <div
      class={`sheet ${kind} ${isOpen.value ? '' : 'leaving'}`}
      style={{ zIndex: level.value }}
      ref={holdPage}
    >
      <button type="button" class="backdrop" tabIndex={-1} aria-hidden onClick={() => isFirm || close()} />
      <section class="panel" role="dialog" aria-modal="true" aria-label={title} tabIndex={-1} ref={panel}>
        <header>
          <h2>{title}</h2>
          <button type="button" aria-label="关闭" onClick={close}>
            ×
          </button>
        </header>
        <div class="content">{children}</div>
      </section>
    </div>
  );
}
