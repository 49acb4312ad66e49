import './stock-row.css';
import type { ComponentChildren } from 'preact';
import { whole } from 'shell';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { shownText } from '../ui/texts/kept-text';

/** What an agent has of a product. */
export interface StockRecord {
  id: number;
  product_name: string;
  product_cover_image: string;
  product_stock: number;
  /** How many pieces went out in the time that was asked for. */
  product_number: number;
}

const blank: StockRecord = {
  id: 0,
  product_name: '',
  product_cover_image: '',
  product_stock: 0,
  product_number: 0,
};

export const readStock = (sent: StockRecord): StockRecord => whole(blank, sent);

/** A row of a list with the class `stock-rows`. `open` makes it a button; what else can be done stands beside it. */
export function StockRow({
  of,
  open,
  children,
}: {
  of: StockRecord;
  open?: () => void;
  children?: ComponentChildren;
}) {
  const content = (
    <>
      <Thumbnail src={of.product_cover_image} size={64} />
      <span class="what">
        <b class="one-line">{shownText(of.product_name)}</b>
        <span>
          剩余库存量：<i>{of.product_stock}</i>
        </span>
        <span>
          今日出货量：<i>{of.product_number}</i>
        </span>
      </span>
    </>
  );
  return (
    <li>
      {open ? (
        <button type="button" class="stock" onClick={open}>
          {content}
        </button>
      ) : (
        <div class="stock">{content}</div>
      )}
      {children}
    </li>
  );
}
