/*
 * Draws the product's name, price, sales and promises, with a band above them during a flash sale.
 * The price from cardPrice serves twice, as the amount to pay and as the red packet that a
 * purchase brings. Most of the lines depend on the record, and one also on who is looking, through
 * the phoneUser signal.
 */
import './headline.css';
import { inYuan, phoneUser } from 'shell';
import { GoodsName } from '../../ui/goods/goods-card';
import { cardPrice } from '../../ui/goods/goods-price';
import { Price } from '../../ui/goods/price';
import { now } from '../choice/product';
import type { ProductDetail } from '../records';
import { isFlashSale, saleClock } from '../sale';
import { showShare } from '../services';

/** What the product is called, what it costs, and what a purchase brings. */
export function Headline({ product }: { product: ProductDetail }) {
  const { product_integral, is_designat, share_get_money } = product;
  const price = cardPrice(product);
  // The line on savings needs a member whose user_star is not 1; Number makes the test hold for
  // text as well. Within it, the required count appears only for products with is_designat 1.
  return (
    <>
      {isFlashSale(product) && <SaleBand product={product} />}
      <section class="block headline">
        <h1>
          <GoodsName product={product} />
        </h1>
        {product.product_remarks && <p class="remarks">{product.product_remarks}</p>}
        <div class="line">
          <Price amount={price} struck={product.product_market_money} />
          <button type="button" class="share" onClick={() => showShare(product)}>
            <svg viewBox="0 0 24 24" aria-hidden="true">
              <path d="M13 5l7 6-7 6v-4c-5 0-7 2-9 5 0-6 3-9 9-9z" />
            </svg>
            分享
          </button>
        </div>
        {product_integral > 0 && <p class="packet">{`可消耗${product_integral}元红包`}</p>}
        <p class="facts">
          <span>{product.give_own_jf !== 0 && `购买送${price}元红包`}</span>
          <span>{`已售 ${product.product_saless} 件`}</span>
        </p>
        {phoneUser.value && Number(phoneUser.value.user_star) !== 1 && (
          <p class="facts">
            <span>{`自购最高省：${inYuan(share_get_money)}元`}</span>
            {is_designat === 1 && <span>{`考核：${product.product_multiple}单`}</span>}
          </p>
        )}
        {product.member_attribute.length > 0 && (
          <ul class="promises">
            {product.member_attribute.map(({ name }) => (
              <li key={name}>{name}</li>
            ))}
          </ul>
        )}
      </section>
    </>
  );
}

function SaleBand({ product }: { product: ProductDetail }) {
  // Reading now.value subscribes the band to the clock that product.ts moves on during a sale, so
  // the time left is worked out anew at each tick. When `left` is empty, the label stands alone.
  const { label, left } = saleClock(product, now.value);
  return (
    <div class="sale-band">
      <b>精品好物 限时抢购</b>
      <span>
        {label}
        {left && <time>{left}</time>}
      </span>
    </div>
  );
}
