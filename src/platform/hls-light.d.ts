/** The smaller form of the library, without what live pictures don't need, comes without types of its own. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
