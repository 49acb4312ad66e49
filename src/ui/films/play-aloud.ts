/**
 * Plays a film with its sound. Where the browser refuses that before somebody has touched the page, it plays without,
 * and the first tap turns the sound on.
 */
export async function playAloud(video: HTMLVideoElement): Promise<void> {
  video.muted = false;
  try {
    await video.play();
  } catch (reason) {
    if (reason instanceof DOMException && reason.name === 'NotAllowedError') await playSilently(video);
    return;
  }
  followStart(video);
}

async function playSilently(video: HTMLVideoElement): Promise<void> {
  video.muted = true;
  const { ownerDocument: page } = video;
  const turnOn = () => {
    video.muted = false;
  };
  page.addEventListener('click', turnOn, { once: true, capture: true });
  await video.play().catch(() => page.removeEventListener('click', turnOn, { capture: true }));
}

/** How long an iPhone may take to hear a film, in ms. */
const patience = 5000;

/** iPhones let a film begin before they know of its sound, and stop it without a word as soon as they hear it. */
function followStart(video: HTMLVideoElement): void {
  const { ownerDocument: page } = video;
  const end = () => {
    clearTimeout(timer);
    video.removeEventListener('pause', stopped);
    page.removeEventListener('pointerdown', end, { capture: true });
  };
  const stopped = () => {
    end();
    // Whoever has left the film, or the page, doesn't want it to go on.
    const isLeft = video.muted || video.ended || !video.isConnected || page.hidden;
    if (!isLeft) playSilently(video);
  };
  const timer = setTimeout(end, patience);
  video.addEventListener('pause', stopped);
  page.addEventListener('pointerdown', end, { capture: true });
}

/** Whether the viewer has stopped it, or seen it to its end. What may begin only now leaves it so. */
export const isStopped = ({ paused, played }: HTMLMediaElement) => paused && played.length > 0;
