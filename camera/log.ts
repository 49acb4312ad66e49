/** Writes one line to standard output. */
export const log = (text: string) => console.log(text);
