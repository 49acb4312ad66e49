/*
 * Starts the other form of the home page, with cards, banner and pop-ups of its own from `index1`.
 */
import { $_GET, isForAgents, unlessSilent } from 'shell';
import { startOrderTicker } from '../ui/goods/order-ticker';
import { startHome } from './home';
import { loadbox, VisitorsBanner } from './index1/banner';
import { arrange, look, ofFeed } from './index1/cards';
import { front, set_signIn, showPackets } from './index1/pop-ups';
import { LinkTicker } from './index1/ticker';

// Called here because `follow`, which starts the ticker in the other form, is taken by
// `showPackets`.
startOrderTicker();
startHome({
  // The address says with `p` that this page is meant.
  start: $_GET.tab,
  showsOnlyTab: true,
  backTop: 'auto',
  isWhole: true,
  look,
  arrange,
  ofCard: ofFeed,
  couponEndpoint: 'phone/coupon/add_coupon_user',
  couponDecimals: 1,
  isAtOnce: true,
  Banner: VisitorsBanner,
  loadbox,
  // Changes `front` in place, so that whoever has imported it sees the new tab.
  turned: (place, isStart) => Object.assign(front, { place, isStart }),
  opened: () => {
    if (!isForAgents) set_signIn().catch(unlessSilent);
  },
  Ticker: LinkTicker,
  follow: showPackets,
});
