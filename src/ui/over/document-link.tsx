import type { ComponentChildren } from 'preact';
import { isApp, isAppAround, isWxBrowser, keepUnfinished, packageFolder } from 'shell';
import { withRuntime } from '../../platform/runtime';

/**
 * Leads to a document of the package, such as a PDF, which opens beside the page. WeChat, and the app for other sites than
 * its own, have room for one page only: there it takes this one's place, and what the member has typed is there again when
 * he comes back.
 */
export function DocumentLink({
  path,
  class: kind,
  children,
}: {
  path: string;
  class?: string;
  children: ComponentChildren;
}) {
  const address = new URL(path, packageFolder).href;
  const open = async (event: MouseEvent) => {
    if (!isAppAround() && !isWxBrowser()) return;
    event.preventDefault();
    if (isApp()) return withRuntime((runtime) => runtime.openDocument(address));
    await keepUnfinished();
    location.href = address;
  };
  return (
    <a class={kind} href={address} target="_blank" rel="noopener" onClick={open}>
      {children}
    </a>
  );
}
