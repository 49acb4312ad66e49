import './offer-row.css';
import { dcmSub } from 'shell';
import { Price } from '../ui/goods/price';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { open } from './alliance';
import type { ListedOffer } from './records';

/** What a merchant offers, in a list (`class="offer-rows"`). The whole row leads to it. */
export const OfferRow = ({ of: offer }: { of: ListedOffer }) => (
  <li>
    <button
      type="button"
      onClick={() => open('alliance/goodsDetails', { id: offer.id, type: offer.productType })}
    >
      <Thumbnail src={offer.coverImage} size={80} />
      <span class="offer">
        <b class="one-line">{offer.title}</b>
        <span class="one-line">{offer.describe}</span>
        <span class="cost">
          <Price amount={offer.price} />
          <PacketPrice of={offer} />
          <i class="button soft">抢购</i>
        </span>
      </span>
    </button>
  </li>
);

/** What an offer costs somebody who gives red packets as well: "￥30+20红包". */
export const PacketPrice = ({ of: { price, integral } }: { of: Pick<ListedOffer, 'price' | 'integral'> }) =>
  Number(integral) > 0 && price > 0 ? (
    <i class="packet-price">
      ￥{dcmSub(price, integral)}+{integral}红包
    </i>
  ) : null;
