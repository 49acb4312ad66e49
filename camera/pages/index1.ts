/** The one who answers. How the offer gets here is for whoever tries it out: he defines `getOfferFromFriend`. */
import { askEarly, connection, error, fillWindow, myVideo, noCamera, openCamera, sendStream } from './call';

declare global {
  interface Window {
    getOfferFromFriend?: () => RTCSessionDescriptionInit | Promise<RTCSessionDescriptionInit>;
  }
}

window.addEventListener('load', () => {
  fillWindow(myVideo);
  getMedia();
});

/**
 * Without an offer the camera is not even asked for.
 */
async function getMedia(): Promise<void> {
  const offer = await window.getOfferFromFriend?.();
  if (!offer) return;
  if (askEarly) {
    return askEarly(
      { audio: true, video: true },
      () => undefined,
      () => logError(noCamera),
    );
  }
  // Undefined where there is no `mediaDevices`, and also after a refusal, when `openCamera` has
  // already closed the connection.
  const stream = navigator.mediaDevices && (await openCamera({ video: true }));
  if (stream) await answer(offer, stream);
}

/**
 * The own picture has to be shown first: setting the offer brings in the other side's stream,
 * which then replaces it in the same video element. If a step fails, the call ends.
 */
async function answer(offer: RTCSessionDescriptionInit, stream: MediaStream): Promise<void> {
  try {
    sendStream(stream);
    await connection.setRemoteDescription(offer);
    await connection.setLocalDescription(await connection.createAnswer());
  } catch {
    error();
  }
}

const logError = (text: string) => console.error(text);
