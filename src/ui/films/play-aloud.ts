/**
 * Plays a film with its sound. Where the browser refuses that before somebody has touched the page, it plays without,
 * and the first tap turns the sound on.
 */
export async function playAloud(video: HTMLVideoElement): Promise<void> {
  video.muted = false;
  try {
    await video.play();
  } catch (reason) {
    if (!(reason instanceof DOMException) || reason.name !== 'NotAllowedError') return;
    video.muted = true;
    const { ownerDocument: page } = video;
    const turnOn = () => {
      video.muted = false;
    };
    page.addEventListener('click', turnOn, { once: true, capture: true });
    await video.play().catch(() => page.removeEventListener('click', turnOn, { capture: true }));
  }
}
