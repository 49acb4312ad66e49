import './film.css';
import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { weChat } from 'shell';
import { findFrame, isUpright } from './frame';
import { playInFront, putInFront } from './in-front';
import { coverOf, inPage } from './in-page';
import { isStopped } from './play-aloud';

/**
 * A film of the object store, which plays as soon as it can. One that is upright fills its place; the others, and those
 * of which nothing is known, keep their proportions. It pauses while another page lies over this one.
 */
export function Film({
  src,
  ended,
  loop = false,
}: {
  src: string;
  /** Called at its end. */
  ended?: () => void;
  loop?: boolean;
}) {
  const box = useRef<HTMLVideoElement>(null);
  const isPortrait = useSignal(false);
  const isBroken = useSignal(false);

  useEffect(() => {
    let isCurrent = true;
    isPortrait.value = false;
    findFrame(src).then((frame) => {
      if (isCurrent) isPortrait.value = isUpright(frame);
    });
    // Only then a film may begin by itself in WeChat.
    const start = () => {
      if (isCurrent && box.current && !isStopped(box.current)) playInFront(box.current);
    };
    weChat().then(start, () => undefined);
    return () => {
      isCurrent = false;
    };
  }, [src]);

  useEffect(() => (box.current ? putInFront(box.current) : undefined), [src, isBroken.value]);

  if (isBroken.value)
    return (
      <p class="film-broken" role="alert">
        <button
          type="button"
          class="button soft"
          onClick={() => {
            isBroken.value = false;
          }}
        >
          视频加载失败，点击重试
        </button>
      </p>
    );
  return (
    <video
      key={src}
      ref={box}
      {...inPage}
      class={`film ${isPortrait.value ? 'portrait' : ''}`}
      src={src}
      poster={coverOf(src)}
      controls
      preload="auto"
      loop={loop}
      onLoadedData={({ currentTarget: video }) => playInFront(video)}
      onEnded={ended}
      onError={() => {
        isBroken.value = true;
      }}
    />
  );
}
