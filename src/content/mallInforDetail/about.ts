import { $_GET, downurl, isIos, openPage, toast } from 'shell';

/** The article that the page shows. */
export const id = $_GET.id ?? '';

/** It is read outside of the mall, where comments are only shown. */
export const iswx = Boolean($_GET.iswx);

/** Who wants to take part there needs the app. */
export function loadApp(): void {
  const [android, ios] = downurl ?? [];
  const address = isIos() ? ios : android;
  toast('请下载APP!', 1000, '', () => address && openPage(address));
}
