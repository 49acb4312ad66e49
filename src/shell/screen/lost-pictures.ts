/** Marks pictures that have not come, for `theme.css`, and asks for them again when the phone is online again. */
export function followPictures(): void {
  // A mark of its own, since pages rewrite an element's class. What is put in its place, or comes later, ends it.
  const mark = ({ target, type }: Event) => {
    if (target instanceof HTMLImageElement || target instanceof SVGImageElement)
      target.toggleAttribute('data-lost', type === 'error');
  };
  document.addEventListener('error', mark, true);
  document.addEventListener('load', mark, true);
  window.addEventListener('online', () => {
    for (const picture of document.querySelectorAll('[data-lost]')) {
      const address = picture instanceof SVGImageElement ? 'href' : 'src';
      picture.setAttribute(address, picture.getAttribute(address) ?? '');
    }
  });
}
