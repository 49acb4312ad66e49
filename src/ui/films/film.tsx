import './film.css';
import { signal, useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { ask, isApp, isIos, isLeaving, isWxBrowser, signPage, whenShown } from 'shell';
import { playAloud } from './play-aloud';

/** WeChat's own player would leave the page. */
const inPage = {
  'webkit-playsinline': 'true',
  ...(isWxBrowser() && {
    'x5-video-player-type': isIos() ? 'h5' : 'h5-page',
    'x5-video-orientation': 'portrait',
  }),
};

/** In the app a page lives on under others. */
const returns = signal(0);
whenShown(() => {
  returns.value += 1;
});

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
    isPortraitFilm(src).then((is) => {
      if (isCurrent) isPortrait.value = is;
    });
    // Only there a film may begin by itself in WeChat.
    if (window.wechat) {
      const start = () => {
        if (isCurrent && box.current) playAloud(box.current);
      };
      signPage(window.wechat).then(start, () => undefined);
    }
    return () => {
      isCurrent = false;
    };
  }, [src]);

  const wasPlaying = useRef(false);
  useEffect(
    () =>
      isLeaving.subscribe((leaving) => {
        const video = box.current;
        if (!leaving || !isApp() || !video) return;
        wasPlaying.current = !video.paused;
        video.pause();
      }),
    [],
  );
  useEffect(() => {
    if (wasPlaying.current && box.current) playAloud(box.current);
    wasPlaying.current = false;
  }, [returns.value]);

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
      poster={`${src}?vframe/jpg/offset/0.1`}
      controls
      playsInline
      preload="auto"
      loop={loop}
      onLoadedData={({ currentTarget: video }) => playAloud(video)}
      onEnded={ended}
      onError={() => {
        isBroken.value = true;
      }}
    />
  );
}

/** What the object store knows of a film comes as a text of its own form. */
async function isPortraitFilm(src: string): Promise<boolean> {
  try {
    const { streams } = JSON.parse(await ask<string>('qiniu/avinfo', { url: `${src}?avinfo` }));
    return streams[0].width < streams[0].height;
  } catch {
    return false;
  }
}
