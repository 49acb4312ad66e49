/*
 * Offers two ways to pass on a live room: a link through the share sheet, and a picture of a code.
 * `shareBox` turns one signal of the module on and off, and `ShareBox` draws the sheet from it.
 * Either way shuts this sheet before it opens its own view.
 */
import { signal } from '@preact/signals';
import { ask, isApp, packDomain, phoneUser, toast, withReferee } from 'shell';
import { oneAtATime } from '../../ui/one-at-a-time';
import { openShareSheet } from '../../ui/over/share-sheet';
import { Sheet } from '../../ui/over/sheet';
import { LineIcon } from '../../ui/pictures/line-icon';
import { viewPictures } from '../../ui/pictures/viewer';
import type { LiveBook } from '../live/records';
import { own } from '../live/room';

const isOpen = signal(false);

export function shareBox(): void {
  isOpen.value = !isOpen.value;
}

const page = `${packDomain}livePlayer.html`;

function doShare({ liveId, liveName, liveLogo, shareTitle, shareLogo }: LiveBook): void {
  const title = shareTitle || `${liveName}正在直播中`;
  // Later keys win: the book's `liveId` replaces one that `own` may bring along.
  const query = new URLSearchParams({ ...own, liveId: String(liveId), s: '1' });
  const href = withReferee(`${page}?${query}`);
  // The title serves as the text too, and the room's logo stands in when there is no picture for
  // sharing.
  openShareSheet({ title, content: title, href, picture: shareLogo || liveLogo });
}

/** Shows a code that leads others to the room. */
const getLivePreviewCode = oneAtATime(async () => {
  isOpen.value = false;
  toast('二维码生成中', 1000);
  const src = await ask<string>('phone/liveBookCode/getLivePreviewCode', {
    id: own.id,
    url: page,
    s: 1,
    smallPlatformType: 0,
    userHead: phoneUser.value?.user_head,
    ur: phoneUser.value?.user_account,
  });
  // Reached only with an answer; if the request fails, no viewer opens.
  viewPictures({ pictures: [{ src, alt: '直播间二维码' }], label: '直播间二维码' });
});

/**
 * The link needs the loaded book and the app. The code needs only `own.id`, so its button is there
 * while `book` is still null.
 */
export const ShareBox = ({ book }: { book: LiveBook | null }) => (
  <Sheet isOpen={isOpen} title="分享到" class="room-share">
    <p>快把直播间分享给朋友，和好友一起观看吧~</p>
    <div>
      {isApp() && book && (
        <button
          type="button"
          onClick={() => {
            isOpen.value = false;
            doShare(book);
          }}
        >
          <LineIcon path="M9.500 5C5.900 5 3 7.300 3 10.200c0 1.600.9 3 2.300 4L4.800 16.500l2.600-1.300c.7.200 1.400.2 2.100.2M21 14.200c0-2.400-2.500-4.400-5.500-4.400s-5.500 2-5.500 4.400 2.500 4.400 5.500 4.400c.6 0 1.200-.1 1.800-.2l2.200 1.100-.4-1.900c1.200-.8 1.900-2 1.900-3.400z" />
          微信
        </button>
      )}
      <button type="button" onClick={getLivePreviewCode}>
        <LineIcon path="M4 4h6v6H4zM14 4h6v6h-6zM4 14h6v6H4zM14 14h2v2h-2zM18 18h2v2h-2zM18 14h2M14 18v2" />
        二维码
      </button>
    </div>
  </Sheet>
);
