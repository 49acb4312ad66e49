import './comment-media.css';
import { useMemo } from 'preact/hooks';
import { isApp, noAnswer, return_newsrc } from 'shell';
import { Picture } from './picture';
import { saveToPhone } from './save-to-phone';
import { playVideo, viewPictures } from './viewer';
import { whenHeld } from './when-held';

/** The pictures and videos of a review or comment. */
export interface CommentMedia {
  order_product: { image_url: string }[] | null;
  /** Addresses with commas between them. */
  video: string | null;
}

/** Three in a row. A tap shows them large, or plays; a video that a finger rests on is saved on the phone. */
export function Media({ of: { order_product, video } }: { of: CommentMedia }) {
  const pictures = (order_product ?? []).map(({ image_url }) => image_url);
  const videos = video ? video.split(',') : [];
  if (!pictures.length && !videos.length) return null;
  return (
    <ul class="comment-media">
      {pictures.map((address, place) => (
        <li key={address}>
          <button
            type="button"
            aria-label={`查看图片 ${place + 1}`}
            onClick={() => showBigImg(pictures, place)}
          >
            <Picture src={address} width={108} height={108} />
          </button>
        </li>
      ))}
      {videos.map((address) => (
        <li key={address}>
          <VideoTile address={address} />
        </li>
      ))}
    </ul>
  );
}

/** Each of them whole, and as wide as the screen. */
function showBigImg(addresses: string[], start: number): void {
  const size = `?imageView2/2/w/${window.innerWidth}`;
  viewPictures({ pictures: addresses.map((address) => ({ src: return_newsrc(address) + size })), start });
}

function VideoTile({ address }: { address: string }) {
  const held = useMemo(() => whenHeld(() => downloadFile(address), 500), [address]);
  return (
    <button type="button" class="video" aria-label="播放视频" onClick={() => playVideo(address)} {...held}>
      <img
        loading="lazy"
        width={108}
        height={108}
        alt=""
        src={`${address}?vframe/jpg/offset/1/w/480/h/480`}
      />
    </button>
  );
}

/** Saves a file on the phone: the app puts it among the member's own, a browser among its downloads. */
async function downloadFile(address: string): Promise<void> {
  if (isApp()) return saveToPhone(address, 'videos/');
  const answer = await fetch(address).catch(() => null);
  if (!answer?.ok) throw noAnswer();
  const link = document.createElement('a');
  link.href = URL.createObjectURL(await answer.blob());
  link.download = address.slice(address.lastIndexOf('/') + 1);
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
