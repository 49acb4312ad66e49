import { get_imageView, return_newsrc } from 'shell';

/**
 * A picture of the object store, asked for in the size in which it is drawn (in pixels of a screen 375 wide) and only
 * when it comes near the screen; an urgent one, which is seen first, at once. The page's styles say how wide it is; its
 * shape is kept free from the start.
 */
export function Picture({
  src,
  width,
  height,
  alt = '',
  isUrgent = false,
  ...look
}: {
  src: string;
  width: number;
  height: number;
  alt?: string;
  isUrgent?: boolean;
  class?: string;
  style?: { width: string; height: string };
}) {
  const address = get_imageView(return_newsrc(src), 1, width, height);
  // Some browsers begin with the picture as soon as they know its address, so that comes last.
  const when = isUrgent ? { fetchpriority: 'high' as const } : { loading: 'lazy' as const };
  // Without an address at all nobody would learn that there is no picture.
  return <img {...look} {...when} width={width} height={height} alt={alt} src={address || ''} />;
}
