/*
 * Fills an area with enough lines to scroll and keeps a drag inside it from moving the page around
 * it. Each touch move is compared with the one before to learn its direction, and is cancelled if
 * the area can't scroll further that way.
 */
import { samplePicture } from '../settings';

const area = document.querySelector('#area') as HTMLElement;

const lines = [
  ...Array<string>(59).fill('禁止下拉！'),
  '页面还能下拉吗？',
  '内容滚动顺畅吗？',
  '到底部也拉不动吗？',
];
for (const text of lines) {
  const line = document.createElement('p');
  line.textContent = text;
  area.append(line);
}
const picture = new Image();
picture.alt = '';
picture.src = samplePicture;
area.append(picture);

/** Phones that don't know `overscroll-behavior` pull the page itself where the area has come to an end. */
let last = 0;
area.addEventListener('touchstart', ({ touches }) => {
  last = touches[0]?.clientY ?? 0;
});
// The listener must not be passive, or preventDefault would have no effect.
area.addEventListener(
  'touchmove',
  (event) => {
    const y = event.touches[0]?.clientY ?? 0;
    // A finger moving down needs room above, one moving up room below. The pixel of tolerance is
    // there because scrollTop can be a fraction and stop just short of the end.
    const isAtEnd =
      y > last ? area.scrollTop <= 0 : area.scrollTop + area.clientHeight >= area.scrollHeight - 1;
    last = y;
    if (isAtEnd && event.cancelable) event.preventDefault();
  },
  { passive: false },
);
