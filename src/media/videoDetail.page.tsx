import { computed, effect } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { BackButton, Failed, pageTitle, phoneUser, ready, setWeChatShare, show, takePending } from 'shell';
import { LineIcon } from '../ui/pictures/line-icon';
import { Comments, closePop, openPop, resumeComment } from './videoDetail/comments';
import { Controls } from './videoDetail/controls';
import { Film } from './videoDetail/film';
import { favourites, likes } from './videoDetail/marks';
import { place, reach, renew, start, videoAt, videoInFront } from './videoDetail/ring';

const member = computed(() => phoneUser.value?.user_id);

ready(async () => {
  show(<Videos />);
  const first = start();
  place.subscribe(closePop);
  effect(() => {
    const video = videoInFront();
    if (!video) return;
    pageTitle.value = video.title;
    setWeChatShare();
  });
  const known = member.value;
  // What somebody likes changes with who he is.
  member.subscribe((now) => now !== known && renew());

  const pending = takePending();
  if (!pending) return;
  const video = await first;
  await likes.resume(pending);
  await favourites.resume(pending);
  await resumeComment(pending, video);
});

/** So many screens lie on each side of the first one. Nobody comes to the end of them. */
const many = 1000;
const size = 2 * reach + 1;

/** The phone's own scrolling moves the films. Those that it leaves behind take the places that it comes to. */
function Videos() {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const strip = box.current;
    if (!strip) return;
    const stay = () => {
      strip.scrollLeft = (many + place.peek()) * strip.clientWidth;
    };
    stay();
    const widths = new ResizeObserver(stay);
    widths.observe(strip);
    return () => widths.disconnect();
  }, []);
  // Safari notes on which film the strip rests by its number among them, and keeps to that number when one of them takes
  // a new place: it would go on to the next film, for which another one moves, and so on without end. It counts anew
  // when the strip has not snapped for a moment.
  useLayoutEffect(() => {
    const strip = box.current;
    if (!strip) return;
    strip.style.scrollSnapType = 'none';
    strip.getBoundingClientRect();
    strip.style.scrollSnapType = '';
  }, [place.value]);

  const first = place.value - reach;
  return (
    <div class="videos">
      <div
        class="strip"
        ref={box}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) => {
          if (clientWidth) place.value = Math.round(scrollLeft / clientWidth) - many;
        }}
      >
        <i style={{ width: `${(2 * many + 1) * 100}%` }} />
        {/* A film that changed its place among the others would begin anew. */}
        {Array.from({ length: size }, (_, row) => (
          <Screen key={row} at={first + ((((row - first) % size) + size) % size)} />
        ))}
      </div>
      <BackButton always class="leave">
        <LineIcon path="m15 5-7 7 7 7" />
      </BackButton>
      <Comments />
    </div>
  );
}

function Screen({ at }: { at: number }) {
  const found = videoAt(at);
  const video = found?.answer.value;
  const isInFront = at === place.value;
  const drag = useDragUp(() => video && openPop(video));
  return (
    <section style={{ left: `${(many + at) * 100}%` }} aria-hidden={!isInFront} inert={!isInFront} {...drag}>
      {video && <Film of={video} isInFront={isInFront} />}
      {video && <Controls of={video} />}
      {!video && found?.isMissing.value && (
        <Failed name="视频" refusal={found.refusal.value} again={found.ask} />
      )}
      {!video && !found?.isMissing.value && <i class="spinner" role="status" aria-label="正在加载" />}
    </section>
  );
}

/** Who drags a film up wants to read what others say. Dragged sideways, the next one comes. */
function useDragUp(act: () => void) {
  const from = useRef<{ x: number; y: number } | null>(null);
  return {
    onTouchStart({ touches }: TouchEvent) {
      const [finger] = touches;
      from.current = finger ? { x: finger.clientX, y: finger.clientY } : null;
    },
    onTouchMove({ touches: [finger] }: TouchEvent) {
      if (!from.current || !finger) return;
      const up = from.current.y - finger.clientY;
      if (up < 30 || up < Math.abs(finger.clientX - from.current.x)) return;
      from.current = null;
      act();
    },
  };
}
