import type { ComponentChildren } from 'preact';
import { $_GET, decoded, goTo, type Lead, Nothing, phoneUser } from 'shell';
import { ListBox } from '../../ui/lists/list-box';
import { byPage, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { showEnd } from '../../ui/payment/open-orders';
import { type Goods, GoodsRow, readProduct } from './goods-rows';
import type { StockEntry } from './records';

const ownId = () => Number(phoneUser.value?.user_id);

/** The member whose store the page shows: himself, unless it was opened for another one. */
export const ownerId = () => Number($_GET.userId) || ownId();
export const isOthers = () => ownerId() !== ownId();

const load = byPage<StockEntry>('yuncang/page', () => ({ userId: ownerId() }));

/** What there is in the store. */
export const stock = pagedRows(async (from, count) => {
  const entries = (await load(from, count)) ?? [];
  // What the member has just bought is among them.
  if ($_GET.orderNumber) showEnd(decoded($_GET.orderNumber));
  return entries.map(({ product, productNumber }) => ({
    ...readProduct(product),
    stock: Number(productNumber),
  }));
});

export const toPurchase = () => goTo('pubIndex?p=cloudstore&type=purchase');

/** Goods, in the form that all lists of this page have. */
export const GoodsList = ({
  of,
  held,
  lead,
  children,
}: {
  of: PagedRows<Goods>;
  held: string;
  /** Leads on where there are none. */
  lead?: Lead | null;
  /** What can be done with each of them. */
  children?: (goods: Goods) => ComponentChildren;
}) => (
  <ListBox
    of={of}
    class="cloud-goods"
    outline="goods-rows"
    row={(goods) => (
      <GoodsRow key={goods.product.id} of={goods} held={held}>
        {children?.(goods)}
      </GoodsRow>
    )}
    empty={
      <Nothing picture="package" lead={lead}>
        暂无商品
      </Nothing>
    }
    end="没有更多了"
  />
);

export function Mine() {
  return (
    <div class="still-screen">
      <GoodsList of={stock} held="云仓库存" lead={['我要进货', toPurchase]} />
    </div>
  );
}

/** For whoever opens a page of a shipment without one. */
export const NothingChosen = () => (
  <Nothing
    picture="outbox-tray"
    lead={['去选择', () => goTo(`pubIndex?p=cloudstore&type=retail&userId=${ownId()}`, 'replace')]}
  >
    请先选择出仓商品
  </Nothing>
);
