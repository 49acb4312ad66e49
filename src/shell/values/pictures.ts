/**
 * The address of a picture of the object store, cut to `width` by `height` by the store when `mode` is 1. The sizes are
 * those on a screen 375 wide; the picture comes scaled to this screen, with two dots to a pixel.
 */
export function get_imageView(img: string, mode: number, width: number, height: number): string {
  if (mode !== 1 || !img) return img;
  return `${img}?imageView2/1/w/${dots(width)}/h/${dots(height)}`;
}

let screenWidth = 375;

/** To ask for the width makes the browser lay out the page, which is too slow to do for every picture. */
export function measureScreen(): void {
  screenWidth = window.innerWidth;
}

function dots(size: number): number {
  return 2 * Math.ceil((size * screenWidth) / 375);
}

/**
 * The width in rem that goes with `height` for a picture that this page has loaded already; empty for any other, so
 * that a style made of it sets no width.
 */
export function get_img_width(src: string, height?: number): string {
  const picture = new Image();
  picture.src = return_newsrc(src);
  if (!picture.naturalHeight) return '';
  return (((height || 0.12) * picture.naturalWidth) / picture.naturalHeight).toFixed(2);
}

/** Mends the address of an uploaded picture that has two slashes after the host. */
export function return_newsrc<Source extends string | null | undefined>(src: Source): Source | string {
  return src ? src.replace('.com//', '.com/') : src;
}

/** The space above and below a module, which the operator gives as "10,20" with 200 to a rem. */
export function createMargin(value: string): { marginTop: string; marginBottom: string } {
  const [above, below] = value.split(/[,，]/);
  return { marginTop: rem(above), marginBottom: rem(below) };
}

function rem(units: string | undefined): string {
  return `${Number(units) / 200 || 0}rem`;
}
