/*
 * Makes the reviews and comments that the mall starts with, and takes in those that members write.
 * Three builders cover products, articles with videos, and merchants of the alliance, drawing
 * writers and details through scatter and pick from a seed of name and place, so that they repeat
 * for the same input. New ones go through addComment to the front of the mall's list. addReview
 * does so for a line of an order, and also pays the reward and marks the order once all its lines
 * are reviewed.
 */
import type { Review as Shown } from '../../src/catalogue/records';
import { refuse } from '../answer';
import type { Mall, Member } from '../mall';
import type { AllianceMerchant } from './alliance';
import type { Article } from './articles';
import { moveBalance } from './ledger';
import { orderNumbered } from './orders';
import { pick, scatter } from './picks';
import type { Product } from './products';
import { shoppers } from './shoppers';

/** A review or comment as the mall keeps it. Who has praised it depends on who asks. */
export interface Review extends Omit<Shown, 'is_praise'> {
  order_product: { image_url: string }[];
  /**
   * Empty when there is none.
   */
  video: string;
  /** 1 a product, 2 an article or a video, 3 a merchant of the alliance. */
  about: number;
  /**
   * The id of whatever the field above says: a product, an article or a merchant.
   */
  product_id: number;
  /** The members who praised it, beside the count that it began with. */
  praisedBy: Set<number>;
  is_top: number;
  /**
   * Need not equal the kind above: the second comment on an article has 1. Together with the order
   * number, 1 is how addReview finds the earlier reviews of an order.
   */
  obj_type: number;
  /**
   * Empty for what belongs to no order.
   */
  order_number: string;
}

const openings = [
  '第二次回购了。',
  '朋友推荐来的，没有踩雷。',
  '下单第二天就到了。',
  '对比了好几家才选的这个。',
  '给爸妈买的，他们很喜欢。',
  '活动价入手，很划算。',
  '包装很仔细，没有磕碰。',
  '比想象中好。',
];
/**
 * Joined to an opening that is drawn apart from it, so eight of each make 64 texts.
 */
const endings = [
  '和图片上一样，没有色差。',
  '用了一周才来评价，确实不错。',
  '细节做得挺用心，会继续支持。',
  '客服回复也很耐心，问什么都讲得清楚。',
  '家里人抢着要，准备再下一单。',
  '唯一的小遗憾是快递放在了驿站，要自己去取。',
  '价格实在，品质在线，推荐给还在犹豫的朋友。',
  '分量足，打开就能感觉到用料是好的。以前总在线下买，价格贵了将近一半，以后就认准这家了。',
];
const replies = ['谢谢您的喜欢，期待下次再见！', '收到您的反馈，我们会把配送再做细一点。'];

const day = 86_400_000;

const isFilmed = ({ product_cover_image }: Product) => product_cover_image.includes('honey-pot');

export function createReviews(files: string, products: Iterable<Product>, now: number): Review[] {
  const people = shoppers(files);
  const reviews: Review[] = [];
  for (const product of products) {
    // From 0 to 16 reviews, so some products have none; goods of the nearby shops start without.
    const count = product.is_autarky ? 0 : scatter(product.product_name, 17);
    for (let place = 0; place < count; place += 1) reviews.push(review(product, place));
  }
  return reviews;

  function review(product: Product, place: number): Review {
    // Each detail adds a word of its own to the seed. With the bare seed for all, stars, pictures
    // and replies would hang together.
    const seed = `${product.product_name}${place}`;
    const shopper = pick(people, seed);
    // Drawn from the stock, so that the review names a combination that exists.
    const bought = pick(product.productAttributeStock, seed).product_attribute_names;
    const praise = scatter(`${seed}praise`, 30);
    // Reviews lie three days apart with less than a day of scatter, so they stay newest first:
    // place 0 is one to two days old, place 2 seven to eight. Praise of 12 or less is kept as 0.
    // The fifth review of product 301 has the order number 202400000301004.
    return {
      id: product.id * 100 + place,
      about: 1,
      product_id: product.id,
      user_id: shopper.id,
      user_name: shopper.name,
      user_head: shopper.head,
      is_anonymous: scatter(`${seed}name`, 5) ? 0 : 1,
      create_time: now - (place * 3 + 1) * day - scatter(seed, day),
      product_attribute: bought === '无属性库存' ? '' : bought,
      comment_content: pick(openings, seed) + pick(endings, `${seed}end`),
      comment_points: 5 - (scatter(`${seed}stars`, 6) ? 0 : 1),
      praisedBy: new Set(),
      false_praise: praise > 12 ? praise : 0,
      order_product: scatter(`${seed}picture`, 3) ? [] : product.pro_det_image.slice(1, 3),
      video: place || !isFilmed(product) ? '' : `${files}/films/honey-pot.webm`,
      childList: scatter(`${seed}reply`, 4) ? [] : [{ comment_content: pick(replies, seed) }],
      is_top: 0,
      obj_type: 1,
      order_number: `2024${String(product.id).padStart(8, '0')}${String(place).padStart(3, '0')}`,
    };
  }
}

const remarks = [
  '看完才知道，一罐蜜要等这么久。',
  '写得真好，像跟着走了一趟。',
  '照着做了一次，家里人都说好吃。',
  '终于有人把这件事讲明白了，收藏。',
  '希望多写写这样的文章！',
  '想问下，外地能买到同样的吗？',
];

const shouts = [
  '看饿了，今晚就做！',
  '拍得真好，看了三遍还想看。',
  '想问下，外地能买到同样的吗？',
  '和小时候的味道一样。',
  '原来是这样来的，长知识了。',
  '学会了，明天试试。',
  '已经下单，等着收货。',
];

/** The first videos have been talked about most, and the last ones not at all. */
const saidOf = (row: number) =>
  Array.from(
    { length: [40, 15, 3][row] ?? Math.max(9 - row, 0) },
    (_, place) => shouts[place % shouts.length] ?? '',
  );

/** What has been said about the articles and videos before the mall opened. */
export function createComments(files: string, articles: Article[], now: number): Review[] {
  const people = shoppers(files);
  // saidOf counts videos from 0, so the videos have to stand together in the list. The fourth gets
  // 6 comments, the ninth 1, later ones none.
  const firstVideo = articles.findIndex(({ type }) => type === 2);
  // Articles skip the first 0 to 3 remarks by their place and so have six to three, not all
  // beginning alike.
  return articles.flatMap((article, row) =>
    (article.type === 2 ? saidOf(row - firstVideo) : remarks.slice(row % 4)).map((comment_content, place) => {
      const seed = article.title + place;
      const { id: user_id, name: user_name, head: user_head } = pick(people, seed);
      // The gaps grow with the square of the place: 0, 9, 36 and 81 hours, plus less than an hour.
      // Talk is thus dense of late and thin further back, and still newest first. A comment that
      // asks something gets an answer in the author's name.
      return {
        id: 3_000_000 + article.id * 100 + place,
        about: 2,
        product_id: article.id,
        user_id,
        user_name,
        user_head,
        is_anonymous: place === 3 ? 1 : 0,
        create_time: now - place * place * 9 * 3_600_000 - scatter(seed, 3_600_000),
        product_attribute: article.title,
        comment_content,
        comment_points: 5,
        praisedBy: new Set<number>(),
        false_praise: scatter(seed, 40),
        order_product:
          place === 2 && article.type === 1
            ? [{ image_url: article.image }, { image_url: `${files}/goods/cooked-rice.svg` }]
            : [],
        video: '',
        childList: comment_content.includes('想问')
          ? [{ comment_content: '可以的，搜索同名商品就能找到。', user_name: article.author }]
          : [],
        is_top: place ? 0 : 1,
        obj_type: place === 1 ? 1 : 2,
        order_number: '',
      };
    }),
  );
}

const visits = [
  '冬天早上来一趟，很值。用红包抵了几块钱，划算。',
  '中午要等位，不过上得很快。老板记得我的口味。',
  '第三次来了，味道一直没变。三个人吃得很饱。',
  '离地铁口两分钟，付款很方便。',
  '店里不大，收拾得干净。下次带爸妈来。',
  '比想象中好，就是周末人多，建议错开饭点。',
];
const servings = [
  '约的时间很准，没有等。做完又免费帮我看了一遍。',
  '不推销，价格和页面上写的一样。',
  '第二次来了，还是找上次那位。',
  '离地铁口两分钟，付款很方便。',
];

/** What members say of the merchants around. Some of them nobody has visited yet. */
export function createMerchantReviews(
  files: string,
  merchants: Iterable<AllianceMerchant>,
  now: number,
): Review[] {
  const people = shoppers(files);
  return [...merchants].flatMap((merchant) => {
    const { id: product_id, alliancesName, logo } = merchant;
    // Merchant 1 has a long list of 23; the others have 0 to 8.
    const count = product_id === 1 ? 23 : scatter(alliancesName, 9);
    const texts = merchant.mainCategor === 1 ? visits : servings;
    return Array.from({ length: count }, (_, place): Review => {
      const seed = alliancesName + place;
      const { id: user_id, name: user_name, head: user_head } = pick(people, seed);
      // The file name of the logo without its ending, noodles from noodles.svg, is also the folder
      // of the goods pictures, so a logo has to be an svg named after such a folder.
      const icon = /([\w-]+)\.svg$/.exec(logo)?.[1];
      const pictures = [1, 2, 3, 4].slice(0, scatter(`${seed}pictures`, 5));
      // Texts are taken in turn and start over, after six or four by the merchant's kind. Two days
      // between places, with less than one of scatter, keep the newest first.
      return {
        id: 4_000_000 + product_id * 100 + place,
        about: 3,
        product_id,
        user_id,
        user_name,
        user_head,
        is_anonymous: scatter(`${seed}name`, 6) ? 0 : 1,
        create_time: now - (place * 2 + 1) * day - scatter(seed, day),
        product_attribute: '',
        comment_content: texts[place % texts.length] ?? '',
        comment_points: 5 - (scatter(`${seed}stars`, 4) ? 0 : 1),
        praisedBy: new Set<number>(),
        false_praise: 0,
        order_product: pictures.map((view) => ({ image_url: `${files}/goods/${icon}/${view}.svg` })),
        video: '',
        childList: [],
        is_top: 0,
        obj_type: 3,
        order_number: '',
      };
    });
  });
}

/**
 * What the writer himself provides. Addressee, author, time and praise are set by the mall.
 */
type Draft = Pick<
  Review,
  | 'product_id'
  | 'product_attribute'
  | 'comment_content'
  | 'comment_points'
  | 'is_anonymous'
  | 'order_product'
  | 'video'
>;

/** Keeps what a member says, the newest first. */
export function addComment(mall: Mall, member: Member, about: number, draft: Draft): Review {
  // One more than the highest id in the list; the 0 covers an empty list, where the first id is 1.
  // Name and picture are taken as they are at the time of writing.
  const review: Review = {
    id: Math.max(0, ...mall.reviews.map(({ id }) => id)) + 1,
    about,
    user_id: member.id,
    user_name: member.user_name,
    user_head: member.user_head,
    create_time: Date.now(),
    praisedBy: new Set(),
    false_praise: 0,
    childList: [],
    is_top: 0,
    obj_type: about,
    order_number: '',
    ...draft,
  };
  mall.reviews.unshift(review);
  return review;
}

/** What a review with pictures or a video brings its writer, in red packets. */
const reward = 2;

/** A review of one line of a completed order. Sent once more it is the same review. Returns its reward as well. */
export function addReview(mall: Mall, member: Member, order_number: string, draft: Draft) {
  const order = orderNumbered(mall, order_number, member);
  if (order.order_state !== 4) refuse('订单完成后才能评价');
  // Fits order lines and reviews alike, as both name product and specification. The same product
  // in two sizes makes two lines, each with a review of its own.
  const isOf = (line: { product_id: number; product_attribute: string }) =>
    line.product_id === draft.product_id && line.product_attribute === draft.product_attribute;
  if (!order.product_list.some(isOf)) refuse('订单中没有该商品');
  const giveIntegral = draft.order_product.length || draft.video ? reward : 0;

  // Taken before the new review is added, so it holds the earlier ones of this order.
  const own = mall.reviews.filter((review) => review.obj_type === 1 && review.order_number === order_number);
  const earlier = own.find(isOf);
  // Has to come before the refusal below: a request sent twice gets its first review back, without
  // a second payment, even if that review completed the order. Another text for the same line is
  // refused.
  if (earlier?.comment_content === draft.comment_content) return { review: earlier, giveIntegral };
  if (earlier || order.order_evaluate_state !== 0) refuse('您已经评价过该商品');

  // addComment sets the kind to 1 and leaves the order number empty. Without the number put in
  // here, neither a repeat nor the finished order could be recognised.
  const review = Object.assign(addComment(mall, member, 1, draft), { obj_type: 1, order_number });
  moveBalance(member, 'user_integral', giveIntegral, 62, { order_number });
  // The new review is named beside the earlier ones, which were collected before it existed. In an
  // order of three lines the third review sets the state to 1.
  const isReviewed = (line: (typeof order.product_list)[number]) =>
    [review, ...own].some(
      ({ product_id, product_attribute }) =>
        product_id === line.product_id && product_attribute === line.product_attribute,
    );
  if (order.product_list.every(isReviewed)) order.order_evaluate_state = 1;
  return { review, giveIntegral };
}
