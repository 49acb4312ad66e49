import './code-pop-up.css';
import type { ComponentChildren } from 'preact';
import { pop_init } from 'shell';

/** A pop-up about a code. `closed` is called when the member has closed it. */
export function codePopUp(name: string, closed: () => void) {
  const close = () => {
    box.hide();
    closed();
  };
  const box = pop_init('pick-up', true, close, name);
  return box;
}

/** Shows a code that somebody else scans: its place at once, and the code when the mall has drawn it. */
export async function showCode(
  name: string,
  find: () => Promise<string>,
  draw: (code?: string) => ComponentChildren,
  closed: () => void,
): Promise<void> {
  let isOpen = true;
  const box = codePopUp(name, () => {
    isOpen = false;
    closed();
  });
  box.show(draw());
  try {
    const code = await find();
    if (isOpen) box.show(draw(code));
  } catch (reason) {
    if (!isOpen) return;
    box.hide();
    throw reason;
  }
}
