import './head.css';
import { BackButton } from 'shell';
import { Magnifier } from '../ui/forms/magnifier';
import { here } from './here';
import { Menu } from './menu';

/** The head of the alliance's own pages: the city, which looks for the shopper anew, and the menu. */
export function Head({ find }: { find: () => unknown }) {
  const city = here.isFinding.value ? '定位中...' : here.place.value?.city || '重新定位';
  return (
    <header class="alliance-head">
      <BackButton />
      <button type="button" class="city" aria-label={`位置：${city}`} onClick={() => find()}>
        <svg class="line-icon" viewBox="0 0 24 24" aria-hidden="true">
          <path d="M12 21s7-6.200 7-11.200A7 7 0 0 0 5 9.800C5 14.800 12 21 12 21z" />
          <circle cx="12" cy="10" r="2.500" />
        </svg>
        <span class="one-line">{city}</span>
      </button>
      <p class="field">
        <Magnifier />
        请输入关键字
      </p>
      <Menu />
    </header>
  );
}
