import './one-by-one.css';
import { useSignal } from '@preact/signals';
import type { ComponentChild } from 'preact';
import { useEffect } from 'preact/hooks';

/** Shows one line at a time, each in the place of the one before. `every` is in ms. */
export function OneByOne({ every, children }: { every: number; children: ComponentChild[] }) {
  const current = useSignal(0);
  const count = children.length;
  useEffect(() => {
    if (count < 2) return;
    const turn = () => {
      if (!document.hidden) current.value = (current.value + 1) % count;
    };
    const timer = setInterval(turn, every);
    return () => clearInterval(timer);
  }, [count]);
  const before = (current.value + count - 1) % count;
  return (
    <ul class="one-by-one">
      {children.map((line, place) => (
        <li key={place} class={place === current.value ? 'now' : place === before ? 'before' : ''}>
          {line}
        </li>
      ))}
    </ul>
  );
}
