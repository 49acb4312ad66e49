import './conversation.css';
import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';

/** So near to the end, in px, somebody reads what comes next. */
const near = 40;

/** Where somebody reads. */
interface Place {
  isAtEnd: boolean;
  scrolled: number;
  /** The first line that he sees, unless he reads at the end, and where it stands. */
  line?: HTMLElement;
  top: number;
}

/** Long conversations are read near their end, so the line is looked for from there. */
function lineAt(list: HTMLElement, scrolled: number): HTMLElement | undefined {
  const lines = list.querySelectorAll<HTMLElement>('.turn');
  let place = lines.length - 1;
  const isSeen = (line?: HTMLElement) => line && line.offsetTop + line.offsetHeight > scrolled;
  while (isSeen(lines[place - 1])) place -= 1;
  return lines[place];
}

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
  const place = useRef<Place>({ isAtEnd: true, scrolled: 0, top: 0 });
  const hasNews = useSignal(false);

  function note(): void {
    const { current: list } = box;
    if (!list) return;
    const { scrollTop: scrolled, scrollHeight, clientHeight } = list;
    const { current: before } = place;
    // Rows that have just been added take the end away. Only who scrolls upwards leaves it.
    const isStill = before.isAtEnd && scrolled >= before.scrolled;
    const isAtEnd = isStill || scrollHeight - scrolled - clientHeight < near;
    const line = isAtEnd ? undefined : lineAt(list, scrolled);
    place.current = { isAtEnd, scrolled, line, top: line?.offsetTop ?? 0 };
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
    if (isOwn || place.current.isAtEnd) return toEnd();
    hasNews.value = true;
    // A busy room has let go of its first lines.
    settle();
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
