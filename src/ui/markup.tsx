import './markup.css';
import { useSignal } from '@preact/signals';
import { useEffect } from 'preact/hooks';
import { goTo, library, Retry } from 'shell';

/** Text that is meant as markup: product details, articles. It is cleaned before it is shown; links open as pages do. */
export function Markup({ html, class: kind = '' }: { html: string; class?: string }) {
  const clean = useSignal('');
  const hasFailed = useSignal(false);

  const draw = async () => {
    hasFailed.value = false;
    try {
      const { sanitised } = await library<typeof import('../libraries/markup')>('markup');
      clean.value = sanitised(html);
    } catch {
      hasFailed.value = true;
    }
  };
  useEffect(() => {
    if (html) draw();
  }, [html]);

  if (hasFailed.value) {
    return <Retry again={draw} />;
  }
  return <div class={`markup ${kind}`} ref={links} dangerouslySetInnerHTML={{ __html: clean.value }} />;
}

/** A link in the markup leads where the same link anywhere else in the mall leads. */
function links(box: HTMLElement | null): void {
  box?.addEventListener('click', (event) => {
    const link = (event.target as Element).closest('a');
    if (!link) return;
    event.preventDefault();
    goTo(link.getAttribute('href') ?? '');
  });
}
