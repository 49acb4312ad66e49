/*
 * Starts the home page with the app's banner and the daily pop-ups.
 */
import { $_GET, isApp, isForAgents, offersApp } from 'shell';
import { OrderTicker, startOrderTicker } from '../ui/goods/order-ticker';
import { AppBanner, loadbox } from './app-banner';
import { onStartTab, signIn } from './daily-pop-ups';
import { startHome } from './home';

startHome({
  start: $_GET.p,
  backTop: 'smooth',
  couponEndpoint: 'phone/coupon/addCouponUser',
  Banner: AppBanner,
  loadbox: () => offersApp && loadbox(),
  // The pop-ups read `onStartTab` before they invite to sign in; on other tabs they go straight to
  // the red packets.
  turned: (_place, isStart) => {
    onStartTab.value = isStart;
  },
  opened: () => {
    // Inside the app the shell starts the daily pop-ups.
    if (!isApp() && !isForAgents) signIn.init();
  },
  Ticker: OrderTicker,
  follow: startOrderTicker,
});
