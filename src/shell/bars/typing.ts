/** Marks the page while somebody types: the phone's keyboard would push the tab bar up, over the field. */
export function followTyping(): void {
  const mark = (isTyping: boolean) => document.documentElement.classList.toggle('typing', isTyping);
  document.addEventListener('focusin', ({ target }) => mark((target as Element).matches(':read-write')));
  document.addEventListener('focusout', () => mark(false));
}
