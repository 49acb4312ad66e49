/** Where this page's code has come from when it is newer than the package. The loader puts it there. */
export interface CodeSource {
  /** Its folder, with a "/" at the end. */
  folder: string;
  /** Fetches a script of it, checks that the mall has signed it, and resolves with the address to run it from. */
  script(file: string): Promise<string>;
}

declare global {
  interface Window {
    codeSource?: CodeSource;
  }
}
