/** The camera at the back of the phone, as a browser gives it to a page. */
export interface Camera {
  /** For a `video` element to show. */
  readonly stream: MediaStream;
  close(): void;
}

/** Rejects where there is none, its owner refuses it, or the browser gives it to no page. */
export async function openCamera(size: number): Promise<Camera> {
  // Browsers have none for pages that came over an open connection.
  if (!navigator.mediaDevices) throw new Error('no camera');
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: false,
    video: { facingMode: { exact: 'environment' }, width: size, height: size },
  });
  return {
    stream,
    close() {
      for (const track of stream.getTracks()) track.stop();
    },
  };
}
