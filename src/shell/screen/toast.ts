/** The messages on the screen. */
const shown = new Set<string>();

/**
 * Shows a message over the page for `duration` ms; `callback` runs once it has faded away. Until then it takes
 * every tap, so that nothing happens behind the member's back. A message that is there already isn't shown twice.
 */
export function toast(msg: string, duration?: number, top?: string, callback?: () => void): void {
  const time = typeof duration === 'number' ? duration : 500;
  const layer = shown.has(msg) ? null : draw(msg, top);
  shown.add(msg);
  setTimeout(() => {
    layer?.classList.add('leaving');
    setTimeout(() => {
      layer?.remove();
      if (layer) shown.delete(msg);
      callback?.();
    }, 500);
  }, time);
}

/** Shows a message for whoever goes on only when it was read. */
export const say = (msg: string, duration = 1000): Promise<void> =>
  new Promise((read) => toast(msg, duration, '', read));

function draw(msg: string, top?: string): HTMLElement {
  const layer = document.createElement('div');
  layer.className = 'toast';
  layer.setAttribute('role', 'status');
  const message = document.createElement('p');
  message.textContent = msg;
  message.style.top = top || '50%';
  layer.appendChild(message);
  document.body.appendChild(layer);
  return layer;
}
