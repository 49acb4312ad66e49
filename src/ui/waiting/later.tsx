import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';

/** Draws what lies below the screen's edge in a task of its own, once the shopper sees what lies above it. */
export const Later = ({ children }: { children: ComponentChildren }) => (
  <InTurn first={0}>{[children]}</InTurn>
);

/**
 * Draws the `first` parts of something long at once, and the others one after another, each in a task of its own, so
 * that the page answers to a finger meanwhile. `done` is called when all of them are there, and again when it changes.
 */
export function InTurn({
  first,
  done,
  children,
}: {
  first: number;
  done?: () => void;
  children: ComponentChildren[];
}) {
  const drawn = useSignal(first);
  const isWhole = drawn.value >= children.length;
  useEffect(() => {
    if (isWhole) return done?.();
    let timer: ReturnType<typeof setTimeout>;
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => {
        drawn.value += 1;
      });
    });
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [drawn.value, isWhole, done]);
  return <>{children.slice(0, drawn.value)}</>;
}
