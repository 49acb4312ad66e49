/*
 * Pairs a button with the sheet that it opens: the button sets a signal that both share, so they
 * can stand in different places of the page. The sheet reads the current merchant at each render
 * and draws nothing while that merchant has no shop record.
 */
import './info.css';
import { signal } from '@preact/signals';
import { storeAddress } from '../../checkout/stores';
import { Sheet } from '../../ui/over/sheet';
import { collectionMerchant, isFollowed, merchant } from '../merchant';
import { NavigateButton } from '../services/store';

const isOpen = signal(false);

export const ShopInfoButton = () => (
  <button
    type="button"
    class="shop-info-button"
    aria-label="店铺信息"
    onClick={() => {
      isOpen.value = true;
    }}
  >
    <svg viewBox="0 0 24 24" aria-hidden="true">
      <path d="M4 10v10h16V10M3 10l2-6h14l2 6a3 3 0 0 1-6 0 3 3 0 0 1-6 0 3 3 0 0 1-6 0zM10 20v-5h4v5" />
    </svg>
  </button>
);

/** Where the shop is and who runs it. */
export function ShopInfo() {
  const store = merchant.value?.userOperatGrade;
  if (!store) return null;
  // The coordinates get no default: being undefined is what leaves out the navigation button
  // below, while 0 still counts as a position.
  const { agentName, agentAdmin, agentPhone, anglex, angley } = store;
  // The record may be partial, so an undefined part becomes empty text and the place is complete
  // for both the address line and the navigation button.
  const { province = '', city = '', region = '', agentDetailedAddress = '' } = store;
  const place = { province, city, region, agentDetailedAddress };
  return (
    <Sheet isOpen={isOpen} title="店铺信息" class="shop-info">
      <dl>
        <dt>店铺名称</dt>
        <dd>{agentName}</dd>
        <dt>店铺地址</dt>
        <dd>{storeAddress(place)}</dd>
        <dt>联系人</dt>
        <dd>{agentAdmin}</dd>
        <dt>联系电话</dt>
        <dd>{agentPhone && <a href={`tel://${agentPhone}`}>{agentPhone}</a>}</dd>
      </dl>
      <div class="ways answers">
        {anglex !== undefined && angley !== undefined && (
          <NavigateButton store={{ ...place, anglex, angley }} />
        )}
        <button type="button" class="button" aria-pressed={isFollowed()} onClick={collectionMerchant}>
          {isFollowed() ? '已关注' : '关注店铺'}
        </button>
      </div>
    </Sheet>
  );
}
