/*
 * Plays a sample film in a box as large as the window was at loading; a tap starts it with sound,
 * or pauses and mutes it.
 */
import { sampleClip } from '../settings';

const screen = document.querySelector('#screen') as HTMLElement;
screen.style.width = `${innerWidth}px`;
screen.style.height = `${innerHeight}px`;

const video = document.querySelector('video') as HTMLVideoElement;
video.poster = `${sampleClip}?vframe/jpg/offset/0`;
video.src = sampleClip;
video.addEventListener('click', () => {
  // Read before play(), which changes paused at once.
  const begins = video.paused;
  video.muted = !begins;
  if (begins) video.play();
  else video.pause();
});
