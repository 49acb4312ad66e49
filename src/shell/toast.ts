/**
 * Shows a message over the page for `duration` ms; `callback` runs once it has faded away. Until then it takes
 * every tap, so that nothing happens behind the member's back.
 */
export function toast(msg: string, duration?: number, top?: string, callback?: () => void): void {
  const layer = document.createElement('div');
  layer.className = 'toast';
  layer.setAttribute('role', 'status');
  const message = document.createElement('p');
  message.textContent = msg;
  message.style.top = top || '50%';
  layer.appendChild(message);
  document.body.appendChild(layer);
  setTimeout(
    () => {
      layer.classList.add('leaving');
      setTimeout(() => {
        layer.remove();
        callback?.();
      }, 500);
    },
    typeof duration === 'number' ? duration : 500,
  );
}
