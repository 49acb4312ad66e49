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
  placeholder.className = 'loading failed';
  placeholder.innerHTML = `<div class="nothing">
    <i class="picture electric-plug"></i>
    <h2>加载失败</h2>
    <p>请检查网络后再试</p>
    <button class="button">重新加载</button>
  </div>`;
  const [button] = placeholder.getElementsByTagName('button');
  if (button) button.onclick = () => location.reload();
}
