import Hls from 'hls.js/light';

/**
 * Plays a broadcast in browsers that can't do so by themselves. It goes on looking for one that has not begun, or that
 * breaks. The answer ends it.
 */
export function playHls(video: HTMLVideoElement, address: string): () => void {
  let player: Hls | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function play(): void {
    player?.destroy();
    const own = new Hls({
      liveSyncDurationCount: 2,
      liveMaxLatencyDurationCount: 6,
      maxLiveSyncPlaybackRate: 1.1,
    });
    player = own;
    own.on(Hls.Events.ERROR, (_, { fatal }) => {
      if (!fatal || player !== own) return;
      own.destroy();
      clearTimeout(timer);
      timer = setTimeout(play, 1500);
    });
    own.loadSource(address);
    own.attachMedia(video);
  }

  play();
  return () => {
    clearTimeout(timer);
    player?.destroy();
    player = undefined;
  };
}
