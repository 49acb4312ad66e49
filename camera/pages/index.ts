/** The one who calls: shows his camera, and makes an offer to whoever answers. */
import { askEarly, connection, error, fillWindow, myVideo, noCamera, openCamera, sendStream } from './call';

const panel = document.querySelector('#panel') as HTMLElement;
const info = document.querySelector('#info') as HTMLElement;
const picker = document.querySelector('#video-input') as HTMLInputElement;

const isIos = /\(i[^;]+;( U;)? CPU.+Mac OS X/.test(navigator.userAgent);

picker.addEventListener('change', videoChange);
window.addEventListener('load', () => {
  fillWindow(panel);
  fillWindow(myVideo);
  // There the picker records instead.
  if (!isIos) getMedia();
});

async function getMedia(): Promise<void> {
  const what = { audio: true, video: true };
  if (askEarly) {
    alert('123');
    return askEarly(what, call, () => alert(noCamera));
  }
  if (!navigator.mediaDevices) return;
  alert('122');
  const stream = await openCamera(what);
  if (stream) await call(stream);
}

async function call(stream: MediaStream): Promise<void> {
  try {
    sendStream(stream);
    await connection.setLocalDescription(await connection.createOffer());
  } catch {
    error();
  }
}

/** Plays a film that was picked or just recorded, and says how large it is. */
function videoChange(): void {
  const [file] = picker.files ?? [];
  if (!file) return;
  const kilobytes = Math.round(file.size / 1024);
  const size = `所录视频大小约为：${(kilobytes / 1024).toFixed(2)}Mb`;
  info.append(size);
  const address = URL.createObjectURL(file);
  console.debug(size, address);
  // The camera's picture would stay in front of it.
  myVideo.srcObject = null;
  myVideo.src = address;
}
