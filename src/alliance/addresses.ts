/** The mall writes several addresses of pictures as one text, which may have gaps. */
export const addressesIn = (text: string | null | undefined): string[] =>
  (text ?? '')
    .split(',')
    .map((address) => address.trim())
    .filter(Boolean);
