import { type ComponentChildren, createContext } from 'preact';
import { useContext } from 'preact/hooks';
import { goTo, return_newsrc } from 'shell';
import type { LinkItem } from './content';
import { changeUrl } from './links';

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

/** How soon one sees a module: as the page opens, soon after, or once one comes near it. Its pictures load accordingly. */
export const Turn = createContext<'first' | 'soon' | 'later'>('later');

/** A picture in the size in which the operator made it. Without an address its place stays empty. */
export function Shot({
  src,
  alt = '',
  isFirst = true,
  class: kind = '',
}: {
  src: string;
  alt?: string;
  /** Of several that take turns, the one that one sees first. */
  isFirst?: boolean;
  class?: string;
}) {
  const turn = useContext(Turn);
  if (!src) return <span class={`shot ${kind}`} />;
  const fetchpriority: 'high' | 'auto' | 'low' = !isFirst ? 'low' : turn === 'first' ? 'high' : 'auto';
  const when = turn === 'later' ? { loading: 'lazy' as const } : { fetchpriority };
  return <img {...when} class={`shot ${kind}`} alt={alt} src={return_newsrc(src)} />;
}
