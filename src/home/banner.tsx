import './banner.css';
import { downurl, followUrl, isIos, operator } from 'shell';

/** What a visitor is invited to at the top of the page: the app, or the operator's WeChat account. */
export type Invitation = 'download' | 'follow';

export function Banner({
  to,
  accept,
  close,
}: {
  to: Invitation | null;
  /** Called as he follows the invitation. */
  accept: () => void;
  close: () => void;
}) {
  if (!to) return null;
  const [android, ios] = downurl ?? [];
  const { mall } = operator;
  const [text, action, address] =
    to === 'follow'
      ? [`关注${mall}公众号，发现好产品，了解更多产品资讯。`, '关注公众号', followUrl]
      : [`下载${mall}APP，一款可以赚钱的商城APP！`, '下载APP', isIos() ? ios : android];
  return (
    <aside class="app-banner">
      <i aria-hidden="true" />
      <p>{text}</p>
      <a class="button" href={address} onClick={accept}>
        {action}
      </a>
      <button type="button" class="close" aria-label="关闭" onClick={close}>
        ×
      </button>
    </aside>
  );
}
