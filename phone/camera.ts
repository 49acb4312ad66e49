import { signal } from '@preact/signals';
import { drawnCode } from '../src/ui/pictures/drawn-code';
import type { PageWindow } from './device';

/** What the code before the phone's camera says: empty for none. Without it the phone refuses the camera to pages. */
export const beforeCamera = signal<string | undefined>('');

/** The pictures that pages get at this moment. */
const running = new Set<MediaStreamTrack>();
export const isCameraOn = () => [...running].some(({ readyState }) => readyState === 'live');

const side = 300;

/** The page gets a film of a wall, with the code on it. */
export function cameraFor(window: PageWindow) {
  return {
    async getUserMedia(): Promise<MediaStream> {
      if (beforeCamera.value === undefined)
        throw new window.DOMException('Permission denied', 'NotAllowedError');
      const canvas = window.document.createElement('canvas');
      canvas.width = side;
      canvas.height = side;
      draw(canvas);
      const stream = canvas.captureStream(10);
      for (const track of stream.getTracks()) running.add(track);
      // A canvas that stands still sends nothing.
      window.setInterval(() => draw(canvas), 200);
      window.addEventListener('pagehide', () => {
        for (const track of stream.getTracks()) track.stop();
      });
      return stream;
    },
  };
}

function draw(canvas: HTMLCanvasElement): void {
  const context = canvas.getContext('2d');
  if (!context) return;
  context.fillStyle = '#e8e4de';
  context.fillRect(0, 0, side, side);
  if (!beforeCamera.value) return;
  const { path, size } = drawnCode(beforeCamera.value);
  const scale = (side * 0.8) / size;
  context.save();
  context.translate(side * 0.1, side * 0.1);
  context.scale(scale, scale);
  context.fillStyle = '#1f1d1b';
  context.fill(new Path2D(path));
  context.restore();
}
