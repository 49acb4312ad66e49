import './viewer.css';
import { signal, useSignal } from '@preact/signals';
import { drawLayer } from 'shell';
import { Cover } from '../over/cover';
import { Carousel } from './carousel';

interface Pictures {
  /** Whole addresses, in the size in which they are wanted. */
  pictures: { src: string; alt?: string }[];
  /** The place of the one to begin with. */
  start?: number;
  /** After the last picture comes the first again. */
  endless?: boolean;
  /** What they are, for screen readers. */
  label?: string;
}

const seen = signal<Pictures | { video: string } | null>(null);

function open(what: typeof seen.value): void {
  seen.value = what;
  drawLayer('viewer', <Viewer />);
}

function close(): void {
  seen.value = null;
}

/** Shows pictures over the whole screen, to swipe through. A tap closes them. */
export const viewPictures = (what: Pictures): void => open(what);

/** Plays a video over the page. A tap beside it closes it. */
export const playVideo = (address: string): void => open({ video: address });

function Viewer() {
  const what = seen.value;
  if (!what) return null;
  // What is opened next begins anew.
  if ('video' in what) return <Player key={what.video} address={what.video} />;
  return <Gallery {...what} />;
}

function Gallery({ pictures, start = 0, endless = false, label = '查看图片' }: Pictures) {
  const place = useSignal(start);
  return (
    <Cover label={label} class="viewer" close={close}>
      <button type="button" class="backdrop" aria-label="关闭大图" onClick={close} />
      <Carousel
        every={0}
        endless={endless}
        start={start}
        label={label}
        onChange={(next) => {
          place.value = next;
        }}
      >
        {pictures.map(({ src, alt = '' }, at) => (
          <button key={at} type="button" onClick={close}>
            <img loading="lazy" width={375} height={375} alt={alt} src={src} />
          </button>
        ))}
      </Carousel>
      <p>{`${place.value + 1}/${pictures.length}`}</p>
    </Cover>
  );
}

/** WeChat's own player would leave the page. */
const inPage = { 'x5-playsinline': 'true', 'x5-video-player-type': 'h5', 'webkit-playsinline': 'true' };

function Player({ address }: { address: string }) {
  const isBroken = useSignal(false);
  return (
    <Cover label="播放视频" class="viewer video" close={close}>
      <button type="button" class="backdrop" aria-label="关闭视频" onClick={close} />
      {isBroken.value ? (
        <p role="alert">视频暂时无法播放，请稍后再试</p>
      ) : (
        <video
          {...inPage}
          src={address}
          controls
          autoPlay
          playsInline
          preload="auto"
          onError={() => {
            isBroken.value = true;
          }}
        />
      )}
    </Cover>
  );
}
