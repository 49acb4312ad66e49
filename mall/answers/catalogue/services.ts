import { inYuan } from '../../../src/shell/values/money';
import { type Answers, refuse } from '../../answer';
import { heldCoupons, takeCoupon } from '../../data/coupons';
import { scatter } from '../../data/picks';
import { forSale } from '../../data/products';
import { shoppers } from '../../data/shoppers';
import { counted, page } from '../../lists';
import { typed } from '../../pictures/drawing';
import { posterPath } from '../../pictures/poster';
import { ownLink } from '../../pictures/qr-code';

const takeOne: Answers[string] = ({ mall, params, member }) =>
  takeCoupon(mall, member(), Number(params.coupon_id));

export const answers: Answers = {
  /** The home page knows it by the second name. */
  'phone/coupon/add_coupon_user': takeOne,
  'phone/coupon/addCouponUser': takeOne,

  /** With an instant it lists those that had expired by then without having been used. */
  'phone/coupon/find_coupon_user'({ mall, params, member }) {
    const { is_use = '1', nowtime } = params;
    const isExpired = ({ coupon_end_time }: { coupon_end_time: number }) =>
      coupon_end_time < Number(nowtime ?? Date.now());
    const chosen = heldCoupons(mall, member()).filter(
      (coupon) =>
        coupon.is_use === Number(is_use) && (is_use !== '1' || isExpired(coupon) === Boolean(nowtime)),
    );
    return counted(chosen, params);
  },

  /** What others have just ordered. */
  'common/find_car_order'({ mall, params }) {
    const provinces = ['浙江', '四川', '广东', '江苏', '山东', '湖北', '福建', '陕西', '云南', '辽宁'];
    const popular = forSale(mall).filter(({ is_hot, is_address }) => is_hot && !is_address);
    const orders = shoppers(mall.files).map(({ name }, place) => {
      const product = popular[scatter(name, popular.length)];
      return {
        product_id: product?.id,
        product_cover_image: product?.product_cover_image,
        province: provinces[place % provinces.length],
        user_name: `${name.slice(0, 1)}**`,
      };
    });
    return page(orders, params);
  },

  /** A poster of the product that the link leads to, in the name of the member who asks. */
  'qiniu/qr_code_share'({ mall, params, member }) {
    const own = member();
    const link = ownLink(mall, params.url);
    const product = mall.products.get(Number(link.searchParams.get('id')));
    if (!product || !/\/goodDetails(\.html)?$/.test(link.pathname)) refuse('商品不存在');
    link.searchParams.set('user_referee', own.user_account);
    const iconOf = (address: string) => /\/([\w-]+)\.svg/.exec(address)?.[1] ?? '';
    const poster = {
      name: product.product_name,
      remarks: product.product_remarks,
      price: inYuan(product.product_shop_money),
      icon: iconOf(product.product_cover_image),
      member: typed(own.user_name),
      head: iconOf(params.user_head ?? '') || 'shopping-bags',
      link: link.href,
    };
    return mall.files + posterPath(poster);
  },

  /** The ground for maps: streets and houses, and here and there a park. */
  tile({ params }) {
    const { z = '', x = '', y = '' } = params;
    return new Response(drawTile(`${z} ${x}`, `${z} ${y}`), {
      headers: { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'public, max-age=86400' },
    });
  },
};

/** Streets run on from tile to tile, since a column's and a row's are always at the same place. */
function drawTile(column: string, row: string): string {
  const [left, top] = [20 + scatter(column, 40), 20 + scatter(row, 40)];
  const blocks = [0, 1, 2].flatMap((across) =>
    [0, 1, 2].map((down) => [left + across * 72, top + down * 72]),
  );
  const drawn = blocks.map(([x = 0, y = 0], place) => {
    const kind = scatter(`${column}/${row}/${place}`, 7);
    const ground = `<rect x="${x + 8}" y="${y + 8}" width="58" height="58" rx="4" fill="${kind ? '#ebe5db' : '#cfe6c6'}"/>`;
    const house = `<rect x="${x + 14 + kind * 3}" y="${y + 15}" width="${14 + kind * 2}" height="${34 - kind * 3}" rx="2" fill="#dcd3c5"/>`;
    return kind ? ground + house : ground;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"><path fill="#f8f5f0" d="M0 0h256v256H0z"/>
${drawn.join('')}<path stroke="#fbd98f" stroke-width="12" d="M0 ${top}h256M${left} 0v256"/></svg>`;
}
