import { Thumbnail } from '../../ui/pictures/thumbnail';

/** What was bought, on the page of its order. */
export const GoodsLine = ({
  picture,
  name,
  about,
  price,
  count,
  open,
}: {
  picture: string;
  name: string;
  /** The chosen specification. */
  about?: string;
  /** Of one piece, with two decimals. */
  price: string;
  count: number;
  open: (tap: { currentTarget: Element }) => void;
}) => (
  <button type="button" class="goods-line" onClick={open}>
    <Thumbnail src={picture} size={66} />
    <span>
      <span class="two-lines">{name}</span>
      {about && <small>{about}</small>}
    </span>
    <span class="price-each">
      ￥{price}
      <small>x{count}</small>
    </span>
  </button>
);
