import { effect } from '@preact/signals';
import { playHls } from '../src/libraries/hls';
import type { Pusher, PusherLook } from '../src/platform/runtime';
import { playAloud } from '../src/ui/films/play-aloud';
import { beforeCamera } from './camera';
import { Failure, isOnline } from './device';
import { record } from './recorder';
import { height, loadScene, width } from './scene';
import type { AppView } from './views';

/** The mall's streaming server, as browsers reach it, takes and gives what apps send to its RTMP address. */
const streamOf = (address: string) =>
  address.replace(/^rtmp:\/\/([^:/]+)(?::\d+)?/, `http://$1${location.port && `:${location.port}`}`);

/** Plays a broadcast over a page. */
export function play(view: AppView, address: string): void {
  const video = document.createElement('video');
  video.playsInline = true;
  video.oncanplay = () => {
    if (video.paused) playAloud(video);
  };
  // The first tap turns the sound on, but this document doesn't hear of taps on its pages.
  const hearing = setInterval(() => {
    if (navigator.userActivation.hasBeenActive) video.muted = false;
  }, 500);
  view.fill(video);
  // Without a network there is no picture.
  const stop = effect(() => (isOnline.value ? playHls(video, `${streamOf(address)}.m3u8`) : undefined));
  whenGone(video, () => {
    clearInterval(hearing);
    stop();
  });
}

/** Pictures leave the phone's screen with their page. */
function whenGone(picture: HTMLElement, act: () => void): void {
  const watch = new MutationObserver(() => {
    if (picture.isConnected) return;
    watch.disconnect();
    act();
  });
  watch.observe(picture.parentElement ?? document.body, { childList: true });
}

interface Camera {
  address: string;
  look: PusherLook;
  side: 'front' | 'back';
  canvas: HTMLCanvasElement;
  /** What the computer hears. */
  sound?: MediaStream;
  /** Ends the sending. */
  stop?: () => void;
}

const cameras = new WeakMap<AppView, Camera>();

/** What is laid over a page speaks to the page's own camera. */
export function pusherFor(view: AppView): Pusher {
  const owner = view.below ?? view;
  const camera = () => cameras.get(owner);
  return {
    open(address, look) {
      const canvas = Object.assign(document.createElement('canvas'), { width, height });
      const own: Camera = { address, look: { ...look }, side: 'front', canvas };
      cameras.set(owner, own);
      owner.fill(canvas);
      const end = film(own);
      whenGone(canvas, () => {
        own.stop?.();
        end();
        if (cameras.get(owner) === own) cameras.delete(owner);
      });
    },
    async start() {
      const own = camera();
      if (!own) throw new Failure(-1, '摄像头未打开');
      if (beforeCamera.value === undefined) throw new Failure(-2, '请允许使用摄像头后再开始直播');
      own.stop ??= send(own);
    },
    stop() {
      const own = camera();
      own?.stop?.();
      if (own) own.stop = undefined;
    },
    switchCamera() {
      const own = camera();
      if (own) own.side = own.side === 'front' ? 'back' : 'front';
    },
    change(look) {
      Object.assign(camera()?.look ?? {}, look);
    },
  };
}

/** Sends every second in its turn. What can't be sent is lost, as from a phone. */
function send({ canvas, address, sound }: Camera): () => void {
  let last: Promise<unknown> = Promise.resolve();
  const sendPiece = async (body: Blob) => {
    if (isOnline.value) await fetch(streamOf(address), { method: 'POST', body });
  };
  const take = (piece: Blob) => {
    last = last.then(() => sendPiece(piece)).catch(() => undefined);
  };
  return record(canvas, take, sound);
}

/** Draws what the computer's camera sees, or a kitchen where there is none, as the filters make it look. */
function film(camera: Camera): () => void {
  const context = camera.canvas.getContext('2d');
  const video = document.createElement('video');
  let draw: Awaited<ReturnType<typeof loadScene>> | undefined;
  let stream: MediaStream | undefined;
  let isOver = false;
  loadScene(`http://files.localhost:${location.port}`).then((scene) => {
    draw = scene;
  });
  navigator.mediaDevices?.getUserMedia({ video: { aspectRatio: 9 / 16 }, audio: true }).then(
    (found) => {
      stream = found;
      if (isOver) return end();
      camera.sound = found;
      video.srcObject = found;
      video.muted = true;
      video.play();
    },
    () => undefined,
  );
  const start = performance.now();
  const timer = setInterval(() => {
    if (!context) return;
    const { beauty, whiteness } = camera.look;
    context.filter = `brightness(${1 + whiteness * 0.06})${beauty ? ' blur(0.6px) saturate(1.1)' : ''}`;
    if (video.videoWidth) drawVideo(context, video, camera.side);
    else draw?.(context, (performance.now() - start) / 1000, camera.side);
  }, 66);

  function end(): void {
    isOver = true;
    clearInterval(timer);
    for (const track of stream?.getTracks() ?? []) track.stop();
  }
  return end;
}

/** The middle of the picture, upright. The front camera is a mirror. */
function drawVideo(context: CanvasRenderingContext2D, video: HTMLVideoElement, side: Camera['side']): void {
  const scale = Math.max(width / video.videoWidth, height / video.videoHeight);
  const [w, h] = [video.videoWidth * scale, video.videoHeight * scale];
  context.save();
  if (side === 'front') context.setTransform(-1, 0, 0, 1, width, 0);
  context.drawImage(video, (width - w) / 2, (height - h) / 2, w, h);
  context.restore();
}
