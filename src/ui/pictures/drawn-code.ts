import { encode } from 'uqr';

/** A text as a QR code: the strokes of an SVG path, on a square of `size` units. */
export function drawnCode(text: string): { path: string; size: number } {
  const { data, size } = encode(text, { border: 0, ecc: 'L' });
  const dots = data.flatMap((row, top) =>
    row.map((isDark, left) => (isDark ? `M${left} ${top}h1v1h-1z` : '')),
  );
  return { path: dots.join(''), size };
}
