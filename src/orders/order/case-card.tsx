import { goTo } from 'shell';
import { MerchantName } from '../order-card';
import type { AfterSaleEntry } from '../records';
import { caseText } from '../states';
import { Line } from './card';

/** Goods with which something is wrong, and how the case stands. */
export function CaseCard({ entry }: { entry: AfterSaleEntry }) {
  const { service_number, merchant_id, merchant_name, product_image } = entry;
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
        <p>{caseText('row', entry)}</p>
        <button type="button" class="button soft grey" onClick={open}>
          查看详情
        </button>
      </footer>
    </li>
  );
}
