import './cover.css';
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { cover, holdPage } from 'shell';

/**
 * Fills the screen in front of the page: a viewer, a poster, a conversation. The phone's back button closes it before
 * it leaves the page. Drawn with `isOpen` false it is out of sight, and what it holds lives on.
 */
export function Cover({
  label,
  close,
  isOpen = true,
  class: kind,
  children,
}: {
  /** What it is, for screen readers. */
  label: string;
  close: () => void;
  isOpen?: boolean;
  class: string;
  children: ComponentChildren;
}) {
  const box = useRef<HTMLElement>(null);
  const level = useSignal(0);
  useLayoutEffect(() => holdPage(box.current), []);
  useLayoutEffect(() => {
    if (!isOpen) return;
    const opener = document.activeElement as HTMLElement | null;
    const { level: top, release } = cover(close);
    level.value = top;
    box.current?.focus({ preventScroll: true });
    return () => {
      release();
      opener?.focus({ preventScroll: true });
    };
  }, [isOpen]);
  return (
    <section
      class={`page-cover ${kind} ${isOpen ? '' : 'closed'}`}
      style={{ zIndex: level.value }}
      role="dialog"
      aria-modal="true"
      aria-label={label}
      tabIndex={-1}
      ref={box}
    >
      {children}
    </section>
  );
}
