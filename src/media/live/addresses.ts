/** Under this name a broadcast's pictures, and all who watch them, find one another. */
export const streamKey = (bucket: string, liveBookId: number | string) => `${bucket}liveBookId${liveBookId}`;

/** Where the anchor's phone sends its picture, and the app's player finds it. The service has a port of its own. */
export const rtmpAddress = (host: string, key: string) =>
  `rtmp://${host.replace(/:\d+$/, '')}:1935/hls/${key}`;

/** The same for browsers, by the page's own `scheme`: a secure page loads nothing else. */
export const hlsAddress = (scheme: string, host: string, key: string) =>
  `${scheme === 'https:' ? scheme : 'http:'}//${host}/hls/${key}.m3u8`;

interface Room {
  /** The member who comes in. */
  userId: number;
  liveId: number | string;
  key: string;
}

export const roomAddress = (socketUrl: string, { userId, liveId, key }: Room) =>
  `${socketUrl}live/${userId}/${encodeURIComponent(liveId)}/${key}`;
