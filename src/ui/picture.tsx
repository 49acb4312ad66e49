import { get_imageView, return_newsrc } from 'shell';

/**
 * A picture of the object store, asked for in the size in which it is drawn (in pixels of a screen 375 wide) and only
 * when it comes near the screen. The page's styles say how wide it is; its shape is kept free from the start.
 */
export function Picture({
  src,
  width,
  height,
  alt = '',
}: {
  src: string;
  width: number;
  height: number;
  alt?: string;
}) {
  const address = get_imageView(return_newsrc(src), 1, width, height);
  return <img src={address} alt={alt} loading="lazy" width={width} height={height} />;
}
