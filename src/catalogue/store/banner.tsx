/*
 * Draws the head of a shop page with its picture, name, follow button and a small menu. The
 * merchant comes from a shared signal, so his part appears once he is known, while the back and
 * menu buttons are there from the start. Whether the menu is open is kept in this module, and an
 * effect ties a cover to it.
 */
import './banner.css';
import { effect, signal } from '@preact/signals';
import { BackButton, cover, goTo } from 'shell';
import { Picture } from '../../ui/pictures/picture';
import { collectionMerchant, isFollowed, merchant } from '../merchant';

const entries = [
  ['消息', 'message'],
  ['首页', 'index'],
  ['购物车', 'cart'],
] as const;

/**
 * Lives outside the component, so it outlasts a Banner that is taken away.
 */
const isMenuOpen = signal(false);

function showPopup(): void {
  isMenuOpen.value = !isMenuOpen.value;
}

function closeMenu(): void {
  isMenuOpen.value = false;
}

// Opening the menu registers closeMenu with cover. The returned release runs as soon as the value
// changes, so each cover is given back however the menu was closed: by the button, by a tap beside
// it or by an entry.
effect(() => (isMenuOpen.value ? cover(closeMenu).release : undefined));

/** Who the merchant is, over his picture. Where there is none, only the buttons are left. */
export function Banner({ isMissing }: { isMissing: boolean }) {
  const shop = merchant.value;
  return (
    <header class={`shop-banner ${isMissing ? 'bare' : ''}`}>
      {shop?.merchant_image && <Picture src={shop.merchant_image} width={414} height={132} isUrgent />}
      <div class="bar">
        <BackButton always />
        <button
          type="button"
          class="more"
          aria-label="更多"
          aria-expanded={isMenuOpen.value}
          onClick={showPopup}
        />
      </div>
      {shop && (
        <div class="merchant">
          <Picture src={shop.merchant_logo} width={50} height={50} isUrgent />
          <div>
            <h1>{shop.merchant_name}</h1>
            <small>{shop.follow_count_all}人关注</small>
          </div>
          <button
            type="button"
            class={`button soft follow ${isFollowed() ? 'grey' : ''}`}
            aria-pressed={isFollowed()}
            onClick={collectionMerchant}
          >
            {isFollowed() ? '已关注' : '关 注'}
          </button>
        </div>
      )}
      {isMenuOpen.value && (
        <>
          <button type="button" class="beside" tabIndex={-1} aria-hidden onClick={closeMenu} />
          <ul class="menu">
            {entries.map(([name, key]) => (
              <li key={key}>
                <button
                  type="button"
                  onClick={() => {
                    // Closing comes first, so the cover is released before goTo is called.
                    closeMenu();
                    goTo(key);
                  }}
                >
                  {name}
                </button>
              </li>
            ))}
          </ul>
        </>
      )}
    </header>
  );
}
