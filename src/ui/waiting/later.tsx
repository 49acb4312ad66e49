import { type Signal, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';

/** Draws what lies below the screen's edge in a task of its own, once the shopper sees what lies above it. */
export const Later = ({ children }: { children: ComponentChildren }) => (
  <InTurn first={0}>{[children]}</InTurn>
);

/**
 * How many of `count` parts are drawn: the `first` ones at once, the others one after another, each in a task of its own,
 * so that the page answers to a finger meanwhile. Who needs more of them sooner raises it.
 */
export function useTurns(first: number, count: number): Signal<number> {
  const drawn = useSignal(first);
  const isWhole = drawn.value >= count;
  useEffect(() => {
    if (isWhole) return;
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
  }, [drawn.value, isWhole]);
  return drawn;
}

/** Draws the parts of something long in turns. `done` is called when all are there, and again when it changes. */
export function InTurn({
  first,
  done,
  children,
}: {
  first: number;
  done?: () => void;
  children: ComponentChildren[];
}) {
  const drawn = useTurns(first, children.length).value;
  const isWhole = drawn >= children.length;
  useEffect(() => {
    if (isWhole) done?.();
  }, [isWhole, done]);
  return <>{children.slice(0, drawn)}</>;
}
