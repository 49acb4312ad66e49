import { isBelow, whenShown } from 'shell';
import { playAloud } from './play-aloud';

let front: HTMLVideoElement | undefined;
let isResting = false;

/**
 * Notes which film the page shows. It rests while another page lies over this one or the phone shows something else,
 * and goes on afterwards. The answer ends it.
 */
export function putInFront(film: HTMLVideoElement): () => void {
  front = film;
  isResting = false;
  return () => {
    if (front === film) front = undefined;
  };
}

/** Plays the film in front as soon as it can. Who has left the page by then hears it when he comes back. */
export function playInFront(film: HTMLVideoElement): void {
  if (isBelow.value || document.hidden) isResting = true;
  else playAloud(film);
}

function rest(): void {
  if (!front || front.paused) return;
  isResting = true;
  front.pause();
}

function goOn(): void {
  // A phone that wakes up shows only the page on top.
  if (isBelow.value) return;
  if (isResting && front) playAloud(front);
  isResting = false;
}

isBelow.subscribe((isLeft) => isLeft && rest());
document.addEventListener('visibilitychange', () => (document.hidden ? rest() : goOn()));
whenShown(goOn);
