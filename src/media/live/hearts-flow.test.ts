import assert from 'node:assert/strict';
import { test } from 'node:test';
import { init_heartsFlow } from './hearts-flow';

/** Draws nothing, and shows a frame whenever the test wants one. */
function screen() {
  const frames: (() => void)[] = [];
  Object.assign(globalThis, {
    requestAnimationFrame: (frame: () => void) => frames.push(frame),
    cancelAnimationFrame: () => frames.pop(),
  });
  // Every method of this context does nothing, and every assignment succeeds.
  const context = new Proxy({}, { get: () => () => undefined, set: () => true });
  const canvas = { width: 0, height: 0, getContext: () => context as CanvasRenderingContext2D };
  return { canvas, frames, next: () => frames.shift()?.() };
}

test('hearts rise in bursts, fade, and leave the canvas idle', () => {
  const { canvas, frames, next } = screen();
  const flow = init_heartsFlow(canvas, 3, 100, 400);
  assert.deepEqual([canvas.width, canvas.height, flow.hearts.length, flow.animating], [100, 400, 3, false]);
  const [first] = flow.hearts;
  assert(first);
  first.vsp = 0.01;

  flow.startAnimation();
  assert.equal(flow.hearts.length, 6);
  // One step moves pos from 400 to 399.95, and y to 399.95 - 0.05 / 0.01 * 1.6 = 391.95.
  assert.equal(first.y.toFixed(2), '391.95');
  next();
  const { y } = first;
  flow.startAnimation();
  assert.equal(flow.hearts.length, 9, 'another burst flies along');
  assert.equal(first.y, y, 'those in flight stay where they are');
  // A second pending frame would move every heart twice as fast.
  assert.equal(frames.length, 1);

  // The limit ends the loop even if the hearts never leave.
  for (let frame = 0; frame < 500 && flow.animating; frame += 1) next();
  assert.deepEqual([flow.hearts.length, flow.animating, frames.length], [0, false, 0]);

  flow.startAnimation();
  flow.stopAnimation();
  assert.deepEqual([flow.animating, frames.length], [false, 0]);
});
