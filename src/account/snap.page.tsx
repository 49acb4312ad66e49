import { signal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { back, isApp, isIos, isWxBrowser, library, Nothing, ready, set_header, show, whenShown } from 'shell';
import { type Camera, openCamera } from '../platform/camera';
import { withRuntime } from '../platform/runtime';
import { oneAtATime } from '../ui/one-at-a-time';
import { remembered } from '../ui/remembered';
import { followCode, isWebAddress, scanCode } from '../ui/scan';

/** The pictures that are looked at: their side in pixels, and how often one is taken, in ms. */
const size = 300;
const pause = 1500;

/** Open as long as the page is in front, and looks for a code. */
const camera = signal<Camera | null>(null);
/** The phone gives the page no camera, and what scans in its place has closed. */
const isBlind = signal(false);

/** Whoever comes back from where a code has led goes on to the page before the scanner. */
const hasLedOn = remembered('hasLedOn', false);

ready(() => {
  if (hasLedOn.value) return back();
  set_header('snap', '自取件扫码');
  show(<Scanner />);
  start();
});

whenShown(() => (hasLedOn.value ? back() : start()));
document.addEventListener('visibilitychange', () => (document.hidden ? stop() : start()));

/** On an iPhone WeChat gives no page the camera, but has a scanner of its own. */
const scansByWeChat = isWxBrowser() && isIos();

const start = oneAtATime(async () => {
  if (camera.value || isBlind.value || hasLedOn.value) return;
  try {
    if (scansByWeChat) throw new Error('no camera');
    camera.value = await openCamera(size);
  } catch {
    await scanOtherwise().finally(() => {
      isBlind.value = true;
    });
  }
});

function stop(): void {
  camera.value?.close();
  camera.value = null;
}

/** With the scanner of WeChat or of the app. Where there is none, the shopper reads so. */
async function scanOtherwise(): Promise<void> {
  const text = await scanCode();
  if (text) await found(text);
}

const scanAgain = oneAtATime(async () => {
  isBlind.value = false;
  await start();
});

async function found(text: string): Promise<void> {
  if (isWebAddress(text)) {
    hasLedOn.value = true;
    stop();
  }
  await followCode(text, 'replace');
}

/** The app keeps web views that others lie on, and a camera must not go on running there. */
const isInFront = (): Promise<boolean> =>
  isApp()
    ? new Promise((answer) =>
        withRuntime(async ({ views }) => {
          const all = await views.all();
          answer(all[all.length - 1]?.key === views.own.key);
        }),
      )
    : Promise.resolve(!document.hidden);

const Scanner = () => (
  <div class="still-screen code-scanner">
    {isBlind.value ? (
      <Nothing
        picture="camera"
        advice={scansByWeChat ? undefined : '请允许使用相机，或在微信中扫码'}
        lead={['重新扫码', scanAgain]}
        other={['返回', back]}
      >
        {scansByWeChat ? '没有扫到自取二维码' : '没有打开相机'}
      </Nothing>
    ) : (
      <>
        <div class="viewfinder">{camera.value && <Eye of={camera.value} />}</div>
        <p>将自取二维码放入框内，即可自动扫描</p>
      </>
    )}
  </div>
);

/** Shows what the camera sees, and looks for a code in it. */
function Eye({ of: { stream } }: { of: Camera }) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    element.srcObject = stream;
    element.play().catch(() => undefined);
    let isOver = false;
    const look = async () => {
      const { readCode } = await library<typeof import('../libraries/qrReader')>('qrReader');
      while (!isOver) {
        if (!(await isInFront())) return stop();
        const picture = pictureOf(element);
        const text = picture && readCode(picture);
        if (text && !isOver) await found(text);
        await new Promise((next) => setTimeout(next, pause));
      }
    };
    look();
    return () => {
      isOver = true;
    };
  }, [stream]);
  return <video ref={video} playsInline muted aria-label="相机画面" />;
}

/** The middle of what the camera sees, as a square. */
function pictureOf(video: HTMLVideoElement): ImageData | undefined {
  const { videoWidth: width, videoHeight: height } = video;
  const side = Math.min(width, height);
  const canvas = document.createElement('canvas');
  canvas.width = size;
  canvas.height = size;
  const context = canvas.getContext('2d');
  if (!side || !context) return undefined;
  context.drawImage(video, (width - side) / 2, (height - side) / 2, side, side, 0, 0, size, size);
  return context.getImageData(0, 0, size, size);
}
