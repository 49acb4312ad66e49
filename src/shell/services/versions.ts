/** A version such as "3.8.0" as a text that sorts by it: four digits to a part. */
const toNum = (version: string) =>
  version
    .split('.')
    .map((part) => part.padStart(4, '0'))
    .join('');

/** Whether a version is newer than the one before. "3.8.0" counts as newer than "3.8". */
export const cprVersion = (old: string, offered: string) => toNum(offered) > toNum(old);
