import { isIos, isWxBrowser } from 'shell';

/** What every film needs to play in its place. WeChat's own player would leave the page. */
export const inPage = {
  playsInline: true,
  'webkit-playsinline': 'true',
  ...(isWxBrowser() && {
    'x5-playsinline': 'true',
    'x5-video-player-type': isIos() ? 'h5' : 'h5-page',
    'x5-video-orientation': 'portrait',
  }),
};

/** The object store gives out single frames of its films. One of them begins in the dark. */
export const coverOf = (address: string) =>
  `${address}?vframe/jpg/offset/${address.includes('vcpufznbhq6_.mp4') ? 12 : 0.1}`;
