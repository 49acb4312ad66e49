/*
 * Draws one merchant's goods with number, delivery and message. A new number goes to changeNumber,
 * which replaces orderData; the bill is computed from that, so the freight shown here follows.
 * Messages are kept by merchant number, apart from the goods, and survive such a replacement.
 */
import './merchant-goods.css';
import { Stepper } from '../../ui/forms/stepper';
import { Price } from '../../ui/goods/price';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { specificationOf } from '../order-items';
import type { CheckoutLine, MerchantGroup } from '../temporary-order';
import { isFindingAddress, userAddress } from './address';
import { listedPrice, payable } from './bill';
import { distributionMode, modeNames, modes } from './delivery';
import { changeNumber, hasStepper, setUserMessage, userMessage } from './goods';

/** The goods of one merchant, how they come, and what the buyer has to say about them. */
export function MerchantGoods({ group, place }: { group: MerchantGroup; place: number }) {
  const { merchant_id, merchant_name, product_list } = group;
  // hasStepper holds only for an order of a single line, so the first line here is the one that
  // changeNumber alters.
  const [first] = product_list;
  return (
    <section class="block merchant-goods">
      <h2>{merchant_name}</h2>
      <ul>
        {product_list.map((line, number) => (
          <Line key={line.id ?? number} of={line} />
        ))}
      </ul>
      {hasStepper && first && (
        <div class="row">
          购买数量
          <Stepper number={first.product_number} set={changeNumber} />
        </div>
      )}
      <div class="row">
        配送方式
        <Delivery place={place} />
      </div>
      <Message merchant={merchant_id} />
    </section>
  );
}

// Parts of their own, so that a long list of goods is not drawn anew with every amount and every letter.

/** "快递 免邮", "到店自取", "快递 16元", "送货上门 8元". */
function Delivery({ place }: { place: number }) {
  // The bill lists freight by the position of the group, so place must be the index of this group
  // in orderData. It is undefined until there is an amount.
  const freight = payable.value?.bill.freight[place];
  // Freight of 0 is a known amount, hence the comparison with undefined. Without a settled address
  // only the name of the mode is shown.
  const isKnown = freight !== undefined && userAddress.value && !isFindingAddress.value;
  const [name, free] =
    distributionMode.value === modes.express ? ['快递', '免邮'] : [modeNames[distributionMode.value], ''];
  // By courier 16 gives "快递 16元" and 0 gives "快递 免邮". For home delivery 0 gives an empty second
  // part, which the filter drops, so "送货上门" stands without a trailing space.
  return <span>{isKnown ? [name, freight ? `${freight}元` : free].filter(Boolean).join(' ') : name}</span>;
}

const Message = ({ merchant }: { merchant: number }) => (
  <label class="row">
    买家留言
    <input
      type="text"
      maxLength={200}
      placeholder="选填：填写内容已和买家协商确认"
      value={userMessage.value[merchant] ?? ''}
      onInput={({ currentTarget }) => setUserMessage(merchant, currentTarget.value)}
    />
  </label>
);

function Line({ of: line }: { of: CheckoutLine }) {
  // It is compared with 0 in the markup because a bare 0 before && would be drawn as text.
  const { product_integral } = line;
  // Both a missing specification and an empty list end in a falsy value, and the small print is
  // left out.
  const specification = specificationOf(line.attribute)?.join(' ');
  return (
    <li>
      <Thumbnail src={line.product_cover_image} size={80} />
      <div>
        <h3 class="two-lines">{line.product_name}</h3>
        {specification && <small>{specification}</small>}
        <p>
          <Price amount={listedPrice(line)} />
          {product_integral > 0 && <small class="packets">消耗 {product_integral} 红包</small>}
          <span class="number">x{line.product_number}</span>
        </p>
      </div>
    </li>
  );
}
