import { goTo } from 'shell';
import { LineIcon } from '../../ui/pictures/line-icon';
import { MerchantName } from '../order-card';
import type { AfterSaleEntry } from '../records';
import { caseText } from '../states';
import { Line } from './card';

/** By the kind of service: goods that go back, and money alone. An exchange has none. */
const marks: Record<number, string> = {
  1: 'M8 5L4 9l4 4M4 9h10.500a5 5 0 0 1 0 10H8',
  2: 'M12 3a9 9 0 1 0 0 18a9 9 0 1 0 0-18M8.500 7.500L12 12l3.500-4.500M12 12v5.500M9 12.500h6M9 15h6',
};

/** Goods with which something is wrong, and how the case stands. */
export function CaseCard({ entry }: { entry: AfterSaleEntry }) {
  const { service_number, merchant_id, merchant_name, product_image } = entry;
  const text = caseText('row', entry);
  const mark = text && marks[Number(entry.order_back_type)];
  const open = () => goTo(`order_detail?order_number=${service_number}&mode=return`);
  return (
    <li class="order-card">
      <header>
        <MerchantName name={merchant_name} open={() => goTo(`store?id=${merchant_id}`)} />
      </header>
      <button type="button" class="body" onClick={open}>
        <Line line={{ ...entry, product_cover_image: product_image }} />
      </button>
      <footer>
        <p>
          {mark && <LineIcon path={mark} />}
          {text}
        </p>
        <button type="button" class="button soft grey" onClick={open}>
          查看详情
        </button>
      </footer>
    </li>
  );
}
