type Ask = (what: MediaStreamConstraints, take: (stream: MediaStream) => void, refuse: () => void) => void;

/** How browsers gave the camera before they promised it. */
const early = navigator as unknown as Partial<
  Record<'getUserMedia' | 'webkitGetUserMedia' | 'mozGetUserMedia', Ask>
>;

/** Undefined where the browser has another way to the camera, or none at all. */
export const askEarly = navigator.mediaDevices
  ? undefined
  : (early.getUserMedia ?? early.webkitGetUserMedia ?? early.mozGetUserMedia)?.bind(navigator);

export const noCamera = 'Web cam is not accessible.';

export const myVideo = document.querySelector('video') as HTMLVideoElement;

/** The page's one connection, which closes with its call. No server helps it to find the other side. */
export const connection = new RTCPeerConnection();
connection.ontrack = ({ streams: [stream] }) => stream && showStream(stream);

function showStream(stream: MediaStream): void {
  myVideo.srcObject = stream;
  // One that is replaced before it has begun, or that the phone doesn't let begin, waits for a tap.
  myVideo.play().catch(() => undefined);
}

/** Shows what the own camera sees, and gives it to the other side. */
export function sendStream(stream: MediaStream): void {
  showStream(stream);
  for (const track of stream.getTracks()) connection.addTrack(track, stream);
}

/** Asks the phone for its camera. Where it refuses, the reason shows, and the call is over. */
export async function openCamera(what: MediaStreamConstraints): Promise<MediaStream | undefined> {
  try {
    return await navigator.mediaDevices.getUserMedia(what);
  } catch (reason) {
    const { name, message } = reason as DOMException;
    alert(`${name}: ${message}`);
    connection.close();
  }
}

export function error(): void {
  endCall();
}

function endCall(): void {
  for (const video of document.querySelectorAll('video')) video.pause();
  connection.close();
}

export function fillWindow(element: HTMLElement): void {
  element.style.width = `${innerWidth}px`;
  element.style.height = `${innerHeight}px`;
}
