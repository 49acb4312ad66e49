/** What a keyboard takes at least of the screen's height, in px. A browser's own bars come and go with less. */
const leastKeyboard = 150;

/**
 * Marks the page while somebody types on the phone's keyboard, which would push the bars at the end of the screen up,
 * over the field. A field may well keep the focus when its keyboard has closed.
 */
export function followTyping(): void {
  leaveByReturn();
  const view = window.visualViewport;
  if (!view) return;
  let whole = { width: 0, height: 0 };
  const follow = () => {
    const width = Math.round(view.width * view.scale);
    const height = view.height * view.scale;
    if (width !== whole.width || height > whole.height) whole = { width, height };
    const isTyping = isField(document.activeElement) && whole.height - height >= leastKeyboard;
    document.documentElement.classList.toggle('typing', isTyping);
  };
  follow();
  view.addEventListener('resize', follow);
  document.addEventListener('focusin', follow);
  document.addEventListener('focusout', () => setTimeout(follow));
}

const isField = (element: Element | null) => Boolean(element?.matches(':read-write'));

/** The return key ends a text of one line: when it comes up again, since a form is sent as it goes down. */
function leaveByReturn(): void {
  let ended: EventTarget | null = null;
  document.addEventListener('keydown', ({ key, isComposing, target }) => {
    ended = key === 'Enter' && !isComposing ? target : null;
  });
  document.addEventListener('keyup', ({ key, target }) => {
    if (key === 'Enter' && target === ended && target instanceof HTMLInputElement) target.blur();
  });
}
