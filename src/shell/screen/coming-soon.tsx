import { back } from '../navigation/back-button';
import { show } from './layers';
import { Nothing } from './nothing';

/** Stands in place of a page that the mall has still to get. */
export function comingSoon(): void {
  if (!document.querySelector('#page.loading:not(.failed)')) return;
  show(
    <Nothing picture="hourglass-done" advice="敬请期待" lead={['返回', back]}>
      即将上线
    </Nothing>,
  );
}
