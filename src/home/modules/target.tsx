import type { ComponentChildren } from 'preact';
import { goTo, return_newsrc } from 'shell';
import { changeUrl } from '../links';
import type { LinkItem } from './content';

export const leadsSomewhere = ({ url }: Pick<LinkItem, 'url'>) => url !== '' && url !== '#';

/** Follows a link of the operator's. */
export function goPlateUrl(url: string): void {
  goTo(changeUrl(url));
}

/** What a link item shows, as a button where it leads somewhere. */
export function Target({
  item,
  class: kind = '',
  children,
}: {
  item: Pick<LinkItem, 'url'>;
  class?: string;
  children: ComponentChildren;
}) {
  if (!leadsSomewhere(item)) return <div class={`target ${kind}`}>{children}</div>;
  return (
    <button type="button" class={`target ${kind}`} onClick={() => goPlateUrl(item.url)}>
      {children}
    </button>
  );
}

/** A picture in the size in which the operator made it. Without an address its place stays empty. */
export function Shot({
  src,
  alt = '',
  now,
  class: kind = '',
}: {
  src: string;
  alt?: string;
  /** Loads at once rather than near the screen. */
  now?: boolean;
  class?: string;
}) {
  if (!src) return <span class={`shot ${kind}`} />;
  return <img class={`shot ${kind}`} src={return_newsrc(src)} alt={alt} loading={now ? 'eager' : 'lazy'} />;
}
