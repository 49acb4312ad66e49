import { htmlDecodeJQ, htmlEncode } from 'shell';

/**
 * Some forms send their texts escaped, and the mall keeps them so; others don't. `keptText` is for what a form sends,
 * `shownText` for what comes back, of whichever kind: it resolves character references and leaves the rest as it is.
 */
export const keptText = (text: string | number | null | undefined): string => htmlEncode(text ?? '');

export const shownText = (text: string | number | null | undefined): string =>
  String(text ?? '').replace(/&(#\d+|#x[\da-f]+|[a-z]\w*);/gi, htmlDecodeJQ);
