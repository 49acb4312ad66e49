import { back } from '../navigation/back-button';
import { show } from './layers';

/** Stands in place of a page that the mall has still to get. */
export function comingSoon(): void {
  if (!document.querySelector('#page.loading:not(.failed)')) return;
  show(
    <div class="coming-soon">
      <p>即将上线</p>
      <button type="button" class="button" onClick={back}>
        返回
      </button>
    </div>,
  );
}
