/*
 * Helps a shopper find a shop, with a button that offers map apps and a figure that sets the
 * shop's map above its address.
 */
import './store.css';
import { storeAddress } from '../../checkout/stores';
import { actionsheet, openMapApp } from '../../ui/maps/map-apps';
import { PageMap } from '../../ui/maps/page-map';
import type { StorePlace } from '../records';

/** Leads the shopper to the shop with a map app of his. */
export function NavigateButton({ store }: { store: StorePlace }) {
  // `angley` goes first here; the map below takes it as `lat`, and `anglex` as `lng`.
  const guide = () => actionsheet(openMapApp(store.angley, store.anglex, storeAddress(store)));
  return (
    <button type="button" class="button soft" onClick={guide}>
      一键导航
    </button>
  );
}

export function StoreMap({ store }: { store: StorePlace }) {
  const address = storeAddress(store);
  return (
    <figure class="store-map">
      <PageMap lng={store.anglex} lat={store.angley} label={`地图：${address}`} />
      <figcaption>{address}</figcaption>
    </figure>
  );
}
