let isComplete = true;
window.addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLScriptElement) isComplete = false;
  },
  true,
);

/** How long a visitor waits for the page's scripts before he can try again. They still count when they come later. */
const patience = setTimeout(offerReload, 15_000);

/** Lets the shell begin. A page that misses one of its scripts, and so can never show anything, says so. */
export function begin(): void {
  clearTimeout(patience);
  const shell = (window as { Shell?: { begin(): void } }).Shell;
  if (!shell || !isComplete) {
    if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', offerReload);
    else offerReload();
  }
  if (shell) shell.begin();
}

function offerReload(): void {
  const placeholder = document.querySelector('#page.loading');
  if (!placeholder) return;
  const button = document.createElement('button');
  button.textContent = '网络异常，请点击重试';
  button.onclick = () => location.reload();
  placeholder.classList.add('failed');
  placeholder.textContent = '';
  placeholder.appendChild(button);
}
