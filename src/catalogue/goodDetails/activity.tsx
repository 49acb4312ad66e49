/*
 * Draws up to three blocks about other people's dealings with a product: who takes part, who has
 * bought and who has invited the most. ActivityBlocks picks and orders them by a flag and a
 * position on the product record, and each block then reads its own list from that same record.
 * Names pass through shownText and then cut, so the length limit applies to the text as it is
 * shown.
 */
import { shownText } from '../../ui/texts/kept-text';
import './activity.css';
import type { ComponentChild } from 'preact';
import { get_datetime, inYuan } from 'shell';
import { HeadPicture } from '../../ui/pictures/head-picture';
import type { ProductDetail } from '../records';

/** What others do with the product, in the order that the operator has given the blocks. */
export function ActivityBlocks({ product }: { product: ProductDetail }) {
  // Creating the elements here costs little: a block's function runs only if its element is
  // rendered, so the lists of a block that is switched off are not read. The keys let Preact keep
  // each block when the order changes.
  const blocks: [flag: number, position: number, block: ComponentChild][] = [
    [product.is_participate, product.participate_position, <Participants key="participants" of={product} />],
    [
      product.is_purchase_record,
      product.purchase_record_position,
      <Purchases key="purchases" of={product} />,
    ],
    [
      product.is_invitation_leaderboard,
      product.invitation_leaderboard_position,
      <Leaderboard key="leaderboard" of={product} />,
    ],
  ];
  // Positions 3, 1 and 2 give purchases, leaderboard, participants. Equal positions keep the order
  // written above, because the sort is stable.
  return (
    <>
      {blocks
        .filter(([flag]) => flag === 1)
        .sort(([, a], [, b]) => a - b)
        .map(([, , block]) => block)}
    </>
  );
}

/**
 * The total comes from participateCount, not from the length of the list, of which at most ten
 * entries are shown.
 */
function Participants({ of: { participateCount, participateList } }: { of: ProductDetail }) {
  return (
    <section class="block activity">
      <h2>谁参与了活动</h2>
      <small>{`已有 ${participateCount} 人参与`}</small>
      <ul class="heads">
        {participateList.slice(0, 10).map(({ userHead, userName }, place) => (
          <li key={place}>
            <HeadPicture src={userHead} size={40} />
            {cut(shownText(userName), 5, '.')}
          </li>
        ))}
      </ul>
    </section>
  );
}

function Purchases({ of: product }: { of: ProductDetail }) {
  // The price is worked out once from the product and shared by the rows; the entries supply only
  // name and time.
  const price = inYuan(product.product_shop_money);
  return (
    <section class="block activity">
      <h2>购买记录</h2>
      <small>{`已有 ${product.purchaseRecordCount} 人购买`}</small>
      <ul class="records">
        {product.purchaseRecordList.slice(0, 10).map(({ userName, createTime }, place) => (
          <li key={place}>
            <b>{cut(shownText(userName), 4, '...')}</b>
            <span>{`支付 ${price}`}</span>
            <time>{get_datetime(createTime).date1}</time>
          </li>
        ))}
      </ul>
    </section>
  );
}

/**
 * Indexed by place on the podium, so it needs as many words as the podium has entries.
 */
const places = ['第一名', '第二名', '第三名'];

/**
 * The list is taken in the order in which it comes. Entries 0 to 2 make the podium, the first with
 * a larger picture; entries 3 to 5 follow as rows, where index 0 is numbered 4.
 */
function Leaderboard({ of: { invitationLeaderboardList: list } }: { of: ProductDetail }) {
  return (
    <section class="block activity">
      <h2>邀请排行榜</h2>
      <ol class="podium">
        {list.slice(0, 3).map(({ user_head, user_name }, place) => (
          <li key={place}>
            <HeadPicture src={user_head} size={place ? 44 : 54} />
            <b>{places[place]}</b>
            {cut(shownText(user_name), 4, '...')}
          </li>
        ))}
      </ol>
      <ol class="records">
        {list.slice(3, 6).map(({ user_head, user_name, product_number }, place) => (
          <li key={place}>
            {`${place + 4}、`}
            <HeadPicture src={user_head} size={28} />
            <b>{cut(shownText(user_name), 6, '...')}</b>
            <span>{`邀请 ${product_number} 人`}</span>
          </li>
        ))}
      </ol>
    </section>
  );
}

/**
 * Spreading splits the name into code points, so an emoji made of a surrogate pair is not cut in
 * half. The end is added on top of the length: 'Alexander' with 5 and '.' becomes 'Alexa.', while
 * a name of exactly five letters stays whole.
 */
function cut(name: string, length: number, end: string): string {
  const letters = [...name];
  return letters.length > length ? letters.slice(0, length).join('') + end : name;
}
