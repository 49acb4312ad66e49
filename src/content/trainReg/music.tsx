import { useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { assetFolder, ignoreRefusal, isIos, weChat } from 'shell';
import { isStopped } from '../../ui/films/play-aloud';

/** The tune of the tournament, with a button that stops it and lets it go on. */
export function Music() {
  const sound = useRef<HTMLAudioElement>(null);
  const isPlaying = useSignal(false);
  // A phone that lets no page make music by itself waits for a tap.
  const audioPlay = () => sound.current?.play().catch(() => undefined);
  const audioPause = () => sound.current?.pause();

  // On an iPhone, WeChat lets a page play once it has signed it.
  useEffect(() => {
    const begin = () => {
      if (sound.current && !isStopped(sound.current)) audioPlay();
    };
    if (isIos()) weChat().then(begin, ignoreRefusal);
  }, []);

  return (
    <>
      <button
        type="button"
        class="music"
        aria-label="背景音乐"
        aria-pressed={isPlaying}
        onClick={() => (isPlaying.value ? audioPause() : audioPlay())}
      >
        ♪
      </button>
      {/* biome-ignore lint/a11y/useMediaCaption: A tune without words. */}
      <audio
        ref={sound}
        src={`${assetFolder}tournament.mp3`}
        autoplay
        loop
        onPlay={() => {
          isPlaying.value = true;
        }}
        onPause={() => {
          isPlaying.value = false;
        }}
      />
    </>
  );
}
