import './after-sale.css';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { Empty } from '../../ui/waiting/empty';
import type { OrderLine } from '../records';

/** The goods with which something is wrong. */
export const ConcernedGoods = ({
  of,
}: {
  of: Pick<OrderLine, 'product_cover_image' | 'product_name' | 'product_attribute'>;
}) => (
  <section class="concerned-goods">
    <Thumbnail src={of.product_cover_image} size={72} />
    <div>
      <h2 class="two-lines">{of.product_name}</h2>
      <p>{of.product_attribute}</p>
    </div>
  </section>
);

/** Stands where nothing has been handed over, as when the request has been sent already. */
export const NoGoods = ({ lead }: { lead: () => void }) => (
  <Empty picture="order">
    没有需要处理的商品，请从订单中选择
    <button type="button" class="button" onClick={lead}>
      查看我的订单
    </button>
  </Empty>
);
