import DOMPurify from 'dompurify';

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  if (element.tagName === 'IMG') element.setAttribute('loading', 'lazy');
});

/** What merchants and editors write, without anything that runs, asks for input or reaches beyond its own box. */
export function sanitised(html: string): string {
  return DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
    FORBID_ATTR: ['id', 'name', 'srcset'],
  });
}
