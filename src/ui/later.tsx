import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';

/** Draws what lies below the screen's edge in a task of its own, once the shopper sees what lies above it. */
export function Later({ children }: { children: ComponentChildren }) {
  const isDue = useSignal(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() =>
      setTimeout(() => {
        isDue.value = true;
      }),
    );
    return () => cancelAnimationFrame(frame);
  }, []);
  return isDue.value ? children : null;
}
