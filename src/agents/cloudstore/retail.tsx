/*
 * Lets the member set a number on a product of one cloud store and hands that choice on to the
 * buyer sheets. The picked product and the sum due are both derived from the stock rows and the
 * number set, so the footer follows either of them without being told.
 */
import { computed } from '@preact/signals';
import { toast } from 'shell';
import { held } from '../../ui/balances/figures';
import { Price } from '../../ui/goods/price';
import { sumOf } from './amounts';
import { askForBuyer, BuyerSheets, isOrdered } from './buyer';
import { chosen, GoodsStepper, numberOf } from './goods-rows';
import { first } from './steps';
import { GoodsList, ownerId, stock, toPurchase } from './stock';

/** The product that leaves the store, as long as it is there. */
const picked = computed(() => stock.rows.value.find(numberOf));

/**
 * With a price of 100, 10 packets a piece, 5 pieces and 30 packets held, the packets take off 30
 * of a possible 50 and 470 is due.
 */
const due = computed(() => {
  if (!picked.value) return 0;
  const { productShopMoney: price, productIntegral: packets } = picked.value.product;
  return sumOf({ price, packets }, numberOf(picked.value), held('user_integral')).due;
});

export function renewStore(): void {
  stock.reload();
  // Without an order, the choice outlasts the reload.
  if (isOrdered()) chosen.value = null;
}

/** "去出仓": goes on to the question who gets them. */
function outware(): void {
  const goods = picked.value;
  if (!goods) return toast('请先选择出仓商品', 1000);
  askForBuyer({
    yuncangUserId: ownerId(),
    productId: goods.product.id,
    number: numberOf(goods),
    maxNumber: goods.stock,
  });
}

export const Retail = () => (
  <>
    <div class="still-screen">
      <GoodsList of={stock} held="云仓库存" lead={['我要进货', toPurchase]}>
        {(goods) => <GoodsStepper of={goods} least={first.retail} />}
      </GoodsList>
      <footer class="ship-bar">
        <p>
          已选({picked.value ? 1 : 0}) <Price amount={due.value} />
        </p>
        <button type="button" class="button" onClick={outware}>
          去出仓
        </button>
      </footer>
    </div>
    <BuyerSheets />
  </>
);
