import './conversation.css';
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';

/** So near to the end, in px, somebody reads what comes next. */
const near = 40;

/**
 * Scrolls a conversation (`class="talk"`), which begins at its end. Who reads there goes on with it, and so does who has
 * said something himself. Who reads further up stays at his line, whatever is added above or below.
 */
export function Conversation({
  newest,
  isOwn = false,
  children,
}: {
  /** Tells the last message from others, and whether it is the member's own. */
  newest?: string | number;
  isOwn?: boolean;
  children: ComponentChildren;
}) {
  const box = useRef<HTMLDivElement>(null);
  const place = useRef<{ isAtEnd: boolean; line?: HTMLElement; top: number }>({ isAtEnd: true, top: 0 });
  const hasNews = useSignal(false);

  function note(): void {
    const { current: list } = box;
    if (!list) return;
    const isAtEnd = list.scrollHeight - list.scrollTop - list.clientHeight < near;
    const lines = [...list.querySelectorAll<HTMLElement>('.turn')];
    const line = lines.find(({ offsetTop, offsetHeight }) => offsetTop + offsetHeight > list.scrollTop);
    place.current = { isAtEnd, line, top: line?.offsetTop ?? 0 };
    if (isAtEnd) hasNews.value = false;
  }

  function settle(): void {
    const { current: list } = box;
    const { isAtEnd, line, top } = place.current;
    if (!list) return;
    if (isAtEnd) list.scrollTop = list.scrollHeight;
    else if (line?.isConnected) list.scrollTop += line.offsetTop - top;
    note();
  }

  function toEnd(): void {
    place.current.isAtEnd = true;
    settle();
  }

  useLayoutEffect(() => {
    if (isOwn || place.current.isAtEnd) toEnd();
    else hasNews.value = true;
  }, [newest]);

  // Pictures and markup take a moment to be there, and the phone's keyboard takes room away.
  useLayoutEffect(() => {
    const { current: list } = box;
    if (!list) return;
    const growth = new ResizeObserver(settle);
    for (const part of [list, ...list.children]) growth.observe(part);
    return () => growth.disconnect();
  }, []);

  return (
    <div class="conversation">
      <div ref={box} onScroll={note}>
        {children}
      </div>
      {hasNews.value && (
        <button type="button" class="news" onClick={toEnd}>
          有新消息
        </button>
      )}
    </div>
  );
}
