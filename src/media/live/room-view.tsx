import './room.css';
import { type Signal, useSignal } from '@preact/signals';
import { Component, type ComponentChildren } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { BackButton, goTo, isApp, Nothing, phoneUser } from 'shell';
import { Form } from '../../ui/forms/form';
import { TextField } from '../../ui/forms/text-field';
import { cardPrice } from '../../ui/goods/goods-price';
import { Price } from '../../ui/goods/price';
import { Sheet } from '../../ui/over/sheet';
import { HeadPicture } from '../../ui/pictures/head-picture';
import { LineIcon } from '../../ui/pictures/line-icon';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { Conversation } from '../../ui/texts/conversation';
import { shownText } from '../../ui/texts/kept-text';
import { Awaited } from '../../ui/waiting/needed';
import type { ChatRow } from './history';
import type { BroadcastProduct } from './records';
import type { Room } from './room';

export const icons = {
  back: 'm15 5-7 7 7 7',
  goods: 'M5 8h14l-1 11a1 1 0 0 1-1 1H7a1 1 0 0 1-1-1zM9 8a3 3 0 0 1 6 0M9 12a3 3 0 0 0 6 0',
  heart: 'M12 20s-8-4.800-8-10.500A4.500 4.500 0 0 1 12 7a4.500 4.500 0 0 1 8 2.500C20 15.200 12 20 12 20z',
  play: 'M8 5.500v13l11-6.500z',
  say: 'M4 5h16v11H10l-4 4v-4H4z',
};

/** Who broadcasts, beside the way out, which is there from the start. */
export const Anchor = ({
  face,
  name,
  leave,
  children,
  action,
}: {
  face?: string;
  name?: string;
  leave: () => void;
  /** What stands below the name. */
  children?: ComponentChildren;
  action?: ComponentChildren;
}) => (
  <div class="anchor">
    <BackButton always class="leave" leave={leave}>
      <LineIcon path={icons.back} />
    </BackButton>
    {name !== undefined && (
      <div class="glass">
        <HeadPicture src={face} size={36} />
        <p>
          <b class="one-line">{name}</b>
          <small>{children}</small>
        </p>
        {action}
      </div>
    )}
  </div>
);

/** Lies where the picture will be. */
export const PictureComes = () => <i class="spinner late" role="status" aria-label="正在加载" />;

const kindOf = ({ isjoin, isreward, issystem }: ChatRow) =>
  (isjoin && 'join') || (isreward && 'gift') || (issystem && 'system') || '';

/** What has been said doesn't change: a busy room has thousands of rows, and each new one would draw them all anew. */
class Row extends Component<{ of: ChatRow; after?: (row: ChatRow) => ComponentChildren }> {
  override shouldComponentUpdate = () => false;

  override render({ of: row, after }: Row['props']) {
    return (
      <li class={`turn ${kindOf(row)}`}>
        {row.username && (
          <b>
            {shownText(row.username)}
            {row.isjoin && ',***等'}：
          </b>
        )}
        {row.content}
        {after?.(row)}
      </li>
    );
  }
}

/** What is said in the room, the newest row the lowest. `after` may add something to a row, such as a gift. */
export function Chat({ of, after }: { of: Room; after?: (row: ChatRow) => ComponentChildren }) {
  const rows = of.commentData.value;
  const newest = rows[rows.length - 1];
  const unheard = of.socket.unheard.value;
  return (
    <section class="room-chat" aria-label="聊天">
      <Conversation newest={newest?.key} isOwn={newest?.username === phoneUser.value?.user_name}>
        <ul>
          {rows.map((row) => (
            <Row key={row.key} of={row} after={after} />
          ))}
          {unheard?.said.map(({ username, content }, place) => (
            <li key={place} class="unheard">
              <b>{shownText(username)}：</b>
              {content}
            </li>
          ))}
          {unheard && (
            <li class="broken">
              <span role="status">{unheard.trouble}</span>
            </li>
          )}
        </ul>
      </Conversation>
    </section>
  );
}

/** The latest purchases drift over the picture. */
export const Barrage = ({ of }: { of: Room }) => (
  <div class="barrage" aria-live="off">
    {of.doommData.value.map(({ key, text, image, top }) => (
      <div key={key} style={{ top: `${top}%` }}>
        <p class="glass">
          {image && <Thumbnail src={image} size={22} />}
          {text}
        </p>
      </div>
    ))}
  </div>
);

/** In the app the cart is a beginning, from which nothing leads back here. */
export const openCart = () => goTo('cart', isApp() ? 'replace' : undefined);

/** A box with the broadcast's products. */
export function GoodsBox({
  of: { liveBookProductInfo },
  isOpen,
  toProduct = goTo,
  toCart = openCart,
  row,
}: {
  of: Room;
  isOpen: Signal<boolean>;
  toProduct?: (address: string) => void;
  toCart?: () => void;
  row: (product: BroadcastProduct, place: number) => ComponentChildren;
}) {
  const products = liveBookProductInfo.answer.value;
  return (
    <Sheet isOpen={isOpen} title="全部商品" class="room-goods">
      <button type="button" class="cart" aria-label="购物车" onClick={toCart}>
        <LineIcon path={icons.goods} />
      </button>
      {!products && <Awaited of={liveBookProductInfo} name="商品" outline="goods-rows" />}
      {products?.length === 0 && (
        <Nothing picture="package" lead={null}>
          主播还没有上架商品
        </Nothing>
      )}
      <ul>
        {products?.map((product, place) => (
          <li key={product.productMap.id}>
            <button
              type="button"
              onClick={() => {
                isOpen.value = false;
                toProduct(`goodDetails?id=${product.productMap.id}`);
              }}
            >
              {row(product, place)}
            </button>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}

/** What a product costs the member, with the red packets that go into the price. */
export function MemberPrice({ productMap }: BroadcastProduct) {
  const packets = Number(productMap.product_integral);
  return (
    <>
      {Number(productMap.is_designat) === 1 && packets > 0 && <small>消耗 {packets} 红包</small>}
      <Price amount={cardPrice(productMap)} />
    </>
  );
}

export const GoodsRow = ({
  of: { productMap },
  badge,
  children: price,
}: {
  of: BroadcastProduct;
  badge?: ComponentChildren;
  children: ComponentChildren;
}) => (
  <>
    <span class="picture">
      <Thumbnail src={productMap.product_cover_image} size={92} />
      {badge}
    </span>
    <span class="about">
      <b class="two-lines">{productMap.product_name}</b>
      <span class="costs">{price}</span>
      <i class="button soft">立即购买</i>
    </span>
  </>
);

export function CommentBox({
  of,
  isOpen,
  submit,
}: {
  of: Room;
  isOpen: Signal<boolean>;
  /** Answers whether there was anything to send. */
  submit: () => boolean;
}) {
  return (
    <Sheet isOpen={isOpen} title="说点什么" class="room-say">
      <Form
        class="say"
        submit={() => {
          if (submit()) isOpen.value = false;
        }}
      >
        <Focused>
          <TextField text={of.text} label="说点什么" maxLength={200} />
        </Focused>
        <button type="submit" class="button">
          发送
        </button>
      </Form>
    </Sheet>
  );
}

/** The field is ready to type in, and the phone shows its keyboard. */
function Focused({ children }: { children: ComponentChildren }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The sheet takes the focus as it opens.
    const timer = setTimeout(() => box.current?.querySelector('input')?.focus({ preventScroll: true }));
    return () => clearTimeout(timer);
  }, []);
  return <div ref={box}>{children}</div>;
}

/** How many hearts are on their way up at a time. */
const flight = 5;

/** Every tap is a like, and sends a heart up. */
export function LikeButton({ count, like }: { count: Signal<number>; like: () => unknown }) {
  const taps = useSignal(0);
  const hearts = Array.from({ length: Math.min(taps.value, flight) }, (_, place) => taps.value - place);
  return (
    <button
      type="button"
      class="like"
      aria-label={`点赞 ${count.value}`}
      onClick={() => {
        taps.value += 1;
        like();
      }}
    >
      <span>
        <LineIcon path={icons.heart} />
        {hearts.map((tap) => (
          <i key={tap} class={`way-${tap % 3}`}>
            <LineIcon path={icons.heart} />
          </i>
        ))}
      </span>
      {count}
    </button>
  );
}

export const Tool = ({
  name,
  path,
  open,
  class: kind = '',
}: {
  name: string;
  path: string;
  open: () => void;
  class?: string;
}) => (
  <button type="button" class={kind} aria-label={name} onClick={open}>
    <LineIcon path={path} />
  </button>
);
