import { back } from '../navigation/back-button';
import { show } from './layers';
import { Nothing } from './nothing';

/** For links to a screen that this client doesn't have: a newer mall may name one that an older app doesn't know. */
export function showUnknownPage(): void {
  if (!document.querySelector('#page.loading:not(.failed)')) return;
  show(
    <Nothing advice="它可能已经下线，或者需要更新后才能查看" lead={['返回', back]}>
      没有找到这个页面
    </Nothing>,
  );
}
