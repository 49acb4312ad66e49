import './after-sale.css';
import { Nothing } from 'shell';
import { Thumbnail } from '../../ui/pictures/thumbnail';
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
  <Nothing picture="package" advice="请从订单中选择" lead={['查看订单', lead]}>
    没有需要处理的商品
  </Nothing>
);
