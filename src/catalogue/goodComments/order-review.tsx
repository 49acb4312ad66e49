/*
 * Collects a review for each line of an order and sends them together. `startOrderReview` reads
 * the stored order, makes one block of signals for each line, and gives the same blocks to the
 * form and to the publish button in the header, so both work on one state. Publishing first gets
 * the addresses of the files, then sends the comments, and last adds up the red packets. `earned`
 * steers all this: null means that a line is still open, and a number, even 0, that it has
 * arrived.
 */
import { signal } from '@preact/signals';
import { goTo, Nothing, say, set_header, show, stored, toast } from 'shell';
import type { Order, OrderLine } from '../../orders/records';
import { rebate } from '../../ui/balances/red-packets';
import { PictureStrip } from '../../ui/forms/picture-strip';
import { keepUnsent } from '../../ui/forms/unsent';
import { uploads } from '../../ui/forms/uploads';
import { oneAtATime } from '../../ui/one-at-a-time';
import { inform } from '../../ui/over/dialog';
import { Thumbnail } from '../../ui/pictures/thumbnail';
import { remembered } from '../../ui/remembered';
import { add_comment, shortest } from './post';
import { Stars } from './stars';

/** The review of one line of the order, while it is being written. */
type Block = ReturnType<typeof newBlock>;

/**
 * The place is part of the key of `earned`, because one order may hold the same product in two
 * lines, which must not share a result.
 */
function newBlock(order: string, line: OrderLine, place: number) {
  const files = `product/comment`;
  return {
    line,
    points: signal(5),
    text: signal(''),
    pictures: uploads({ limit: 5, begins: 'submitted', folder: `${files}/image/${line.product_id}/` }),
    video: uploads({
      kind: 'video',
      limit: 1,
      seconds: 15,
      begins: 'submitted',
      folder: `${files}/video/${line.product_id}/`,
    }),
    /** The red packets that it has earned, once the mall has it, which takes it only once. */
    earned: remembered<number | null>(`earned-${order}-${place}`, null),
  };
}

/**
 * One choice for the whole order: each comment that is sent reads it.
 */
const isAnonymous = signal(false);
const isDone = signal(false);

export function startOrderReview(): void {
  const order = stored.record('evaluateGood');
  // Empty entries go before the places are counted. Without an order the list is empty, and the
  // page shows its notice.
  const lines = Array.isArray(order?.order_product) ? order.order_product.filter(Boolean) : [];
  const blocks = lines.map((line, place) => newBlock(order?.order_number ?? '', line, place));
  keepUnsent({ isAnonymous }, { of: order?.order_number });
  for (const [place, { text, points, earned, pictures, video }] of blocks.entries())
    keepUnsent(
      { text, points, earned },
      { files: { pictures, video }, of: `${order?.order_number} ${place}` },
    );
  set_header(
    'goodComments',
    '发表评价',
    true,
    order && blocks.length > 0 && <Publish order={order} blocks={blocks} />,
  );
  show(<OrderReview blocks={blocks} />);
}

/** A second try sends only what has not arrived. */
const submitComment = oneAtATime(async (order: Order, blocks: Block[]) => {
  // Compares with null, not with falsy: a line that earned 0 packets has been sent and must not go
  // again.
  const open = blocks.filter(({ earned }) => earned.value === null);
  if (open.some(({ text }) => text.value.length < shortest))
    return toast('每个宝贝请至少填写6个字评论内容', 1500);

  // All files come before the first comment. If one fails, the whole step throws and no comment is
  // sent. The results keep the order of `open`.
  const files = await Promise.all(
    open.map(({ pictures, video }) => Promise.all([pictures.addresses(), video.addresses()])),
  );
  // `allSettled` waits for every request even when one fails, so each comment that arrived can
  // still record its `earned`.
  const outcomes = await Promise.allSettled(
    open.map(async ({ line, points, text, earned }, place) => {
      const [image = [], video = []] = files[place] ?? [];
      earned.value = await add_comment(
        {
          comment_content: text.value,
          comment_points: points.value,
          image,
          video,
          is_anonymous: isAnonymous.value ? 1 : 0,
          order_number: order.order_number,
          product_id: line.product_id,
          product_attribute: line.product_attribute ?? '',
        },
        1,
      );
    }),
  );
  // Only now, with every outcome recorded, does the first failure surface. It skips the thanks and
  // leaves `isDone` false, so the button stays for another try.
  for (const outcome of outcomes) if (outcome.status === 'rejected') throw outcome.reason;

  await say('评价成功');
  isDone.value = true;
  // Sums all blocks, not only those sent in this try: 3 packets from an earlier try and 2 from
  // this one make 5.
  const packets = blocks.reduce((sum, { earned }) => sum + (earned.value ?? 0), 0);
  if (packets) await rebate.reward_init(packets, 0);
  else leave();
});

/** To the orders that still await a review. */
const leave = () => goTo('order?key=4', 'replace');

/**
 * Yields false once all is done, which takes the button out of the header.
 */
const Publish = ({ order, blocks }: { order: Order; blocks: Block[] }) =>
  !isDone.value && (
    <button
      type="button"
      class="publish"
      disabled={submitComment.isBusy}
      onClick={() => submitComment(order, blocks)}
    >
      {submitComment.isBusy.value ? '发布中...' : '发布'}
    </button>
  );

function OrderReview({ blocks }: { blocks: Block[] }) {
  // One notice serves both ends: after publishing it gives thanks, and with no lines it says that
  // there is nothing to review.
  if (isDone.value || !blocks.length)
    return (
      <Nothing picture={isDone.value ? 'glowing-star' : 'speech-balloon'} lead={['查看待评价订单', leave]}>
        {isDone.value ? '评价成功，感谢您的分享' : '没有可以评价的商品'}
      </Nothing>
    );
  return (
    <div class="order-review">
      {blocks.map((block, place) => (
        <ReviewOfLine key={place} block={block} />
      ))}
      <section class="anonymous">
        <label>
          <input
            type="checkbox"
            checked={isAnonymous}
            disabled={submitComment.isBusy}
            onChange={({ currentTarget }) => {
              isAnonymous.value = currentTarget.checked;
            }}
          />
          匿名
        </label>
        {isAnonymous.value && <span>您写的评价会以匿名的形式展示</span>}
      </section>
    </div>
  );
}

/**
 * The disabled fieldset locks every control inside it: for all lines while sending, and for good
 * on a line that has arrived. Pictures and video exclude each other: the first file of one kind
 * replaces the other's strip with a button that tells why, and emptying the list brings the strip
 * back.
 */
function ReviewOfLine({ block: { line, points, text, pictures, video, earned } }: { block: Block }) {
  const isSent = earned.value !== null;
  return (
    <fieldset disabled={isSent || submitComment.isBusy.value}>
      <div class="bought">
        <Thumbnail src={line.product_cover_image} size={56} />
        <div>
          <h2>{line.product_name}</h2>
          <p>{line.product_attribute}</p>
        </div>
        {isSent && <b>已评价</b>}
      </div>
      <Stars points={points} />
      <textarea
        value={text}
        onInput={({ currentTarget }) => {
          text.value = currentTarget.value;
        }}
        aria-label={`评价 ${line.product_name}`}
        placeholder="宝贝满足你的期待吗？说说你的使用心得，分享给想买的他们吧"
      />
      <div class="files">
        {video.list.value.length ? (
          <Instead name="添加图片" why="您已经上传了视频，不能再上传图片了，视频和图片只能上传一种！" />
        ) : (
          <PictureStrip of={pictures} />
        )}
        {pictures.list.value.length ? (
          <Instead name="添加视频" why="您已经上传了图片，不能再上传视频了，视频和图片只能上传一种！" />
        ) : (
          <PictureStrip of={video} />
        )}
      </div>
      {!pictures.list.value.length && !video.list.value.length && (
        <p class="note">
          上传说明: 1、图片和视频二选一上传；2、图片最多可上传五张；3、视频最多可上传一个，不能超过15s
        </p>
      )}
    </fieldset>
  );
}

/** In place of what cannot be added any more. */
const Instead = ({ name, why }: { name: string; why: string }) => (
  <button type="button" class="instead" onClick={() => inform(why)}>
    {name}
  </button>
);
