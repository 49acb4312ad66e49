import { pick, scatter } from './picks';
import type { Product } from './products';
import { shoppers } from './shoppers';

export interface Review {
  id: number;
  /** 1 a product, 2 an article, 3 a merchant of the alliance. */
  about: number;
  product_id: number;
  user_id: number;
  user_name: string;
  user_head: string;
  is_anonymous: number;
  create_time: number;
  product_attribute: string;
  comment_content: string;
  comment_points: number;
  /** The members who praised it, and the count that is shown. */
  praisedBy: Set<number>;
  false_praise: number;
  order_product: { image_url: string }[];
  video: string;
  childList: { comment_content: string }[];
  is_top: number;
  obj_type: number;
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

export function createReviews(files: string, products: Iterable<Product>, now: number): Review[] {
  const people = shoppers(files);
  const reviews: Review[] = [];
  for (const product of products) {
    const count = product.is_autarky ? 0 : scatter(product.product_name, 17);
    for (let place = 0; place < count; place += 1) reviews.push(review(product, place));
  }
  return reviews;

  function review(product: Product, place: number): Review {
    const seed = `${product.product_name}${place}`;
    const shopper = pick(people, seed);
    const bought = pick(product.productAttributeStock, seed).product_attribute_names;
    const praise = scatter(`${seed}praise`, 30);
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
      video: '',
      childList: scatter(`${seed}reply`, 4) ? [] : [{ comment_content: pick(replies, seed) }],
      is_top: 0,
      obj_type: 1,
      order_number: `2024${String(product.id).padStart(8, '0')}${String(place).padStart(3, '0')}`,
    };
  }
}
