/** Lets the shell begin, or says that it could not be fetched. */
export function begin(): void {
  const shell = (window as { Shell?: { begin(): void } }).Shell;
  if (shell) shell.begin();
  else offerReload(document.querySelector<HTMLElement>('#page'));
}

function offerReload(placeholder: HTMLElement | null): void {
  if (!placeholder) return;
  placeholder.textContent = '网络异常，请点击重试';
  placeholder.onclick = () => location.reload();
}
