import jsQR from 'jsqr';

/** The text of the QR code in a picture, or nothing where there is none. */
export const readCode = ({ data, width, height }: ImageData): string | undefined =>
  jsQR(data, width, height)?.data || undefined;
