/*
 * Lists the merchants of one category near the shopper, with the category and the main one above
 * it taken from the address. The position comes first: until there is a place, the page shows
 * outlines or, after a failure, the notice about it. Only then does the list box draw the
 * merchants.
 */
import { $_GET, decoded, ready, set_header, show } from 'shell';
import { ListBox } from '../ui/lists/list-box';
import { NoPosition } from '../ui/maps/whereabouts';
import { Outlines } from '../ui/waiting/outlines';
import { openMerchant } from './alliance';
import { hereAsBefore as here } from './here';
import { MerchantRow } from './merchant-row';
import { merchantsNear } from './merchants';

const [oneCategor, mainCategor] = [$_GET.id, $_GET.fid].map(decoded);
const merchants = merchantsNear(here, () => ({ mainCategor, oneCategor }));

ready(() => {
  set_header('classify', '商户列表');
  show(<Merchants />);
  here.find();
});

function Merchants() {
  if (!here.place.value) return here.failure.value ? <NoPosition of={here} /> : <Outlines />;
  return (
    <div class="still-screen">
      <ListBox
        of={merchants}
        class="merchant-rows alone"
        empty="附近没有该类目下的商家"
        end="没有更多的商家了"
        row={(merchant) => (
          <MerchantRow key={merchant.id} of={merchant} open={() => openMerchant(merchant.id)} />
        )}
      />
    </div>
  );
}
