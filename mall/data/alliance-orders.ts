import type { AllianceOrder } from '../../src/orders/alliance';
import { refuse } from '../answer';
import { type Mall, type Member, partOf } from '../mall';

/** A member's order at a merchant of the alliance, as the mall keeps it. */
export interface KeptAllianceOrder extends AllianceOrder {
  userId: number;
}

const day = 24 * 3600_000;

const merchants = [
  { id: 101, name: '青团记 · 河坊街老店', icon: 'dumpling' },
  { id: 102, name: '半山手冲咖啡', icon: 'hot-beverage' },
  { id: 103, name: '老墙门杭帮菜', icon: 'pot-of-food' },
  { id: 104, name: '小满洗衣', icon: 'lotion-bottle' },
];

type Row = [
  merchant: number,
  state: number,
  age: number,
  price: number,
  product?: [id: number, title: string, icon: string],
  more?: Partial<AllianceOrder>,
];

/** Newest first, some in every state. */
const rows: Row[] = [
  [0, 1, 0.02, 36, [1001, '手工青团礼盒 8 只', 'dango'], { payRemarks: '少糖，下午四点来取' }],
  [1, 1, 0.1, 58.5],
  [1, 2, 0.5, 49, [1002, '双人手冲套餐', 'hot-beverage'], { completionType: 4 }],
  [2, 2, 1, 268, [1003, '四人桌餐：东坡肉、龙井虾仁、片儿川', 'pot-of-food'], { completionType: 3 }],
  [3, 2, 2, 88, [1004, '羽绒服清洗一件', 'coat'], { completionType: 2, refusalReason: '衣物已开始清洗' }],
  [2, 6, 3, 128, [1005, '双人下午茶', 'shortcake']],
  [0, 3, 8, 36, [1001, '手工青团礼盒 8 只', 'dango']],
  [1, 4, 12, 32],
  [3, 4, 20, 45, [1006, '床品四件套清洗', 'bed']],
  [2, 5, 30, 268, [1003, '四人桌餐：东坡肉、龙井虾仁、片儿川', 'pot-of-food']],
];

const orders = partOf((mall): KeptAllianceOrder[] => {
  const member = mall.members.get(1);
  if (!member) return [];
  return rows.map(([place, orderState, age, price, product, more], index) => {
    const merchant = merchants[place] as (typeof merchants)[number];
    const [alliancesProductId = null, title = `向${merchant.name}付款`, icon = merchant.icon] = product ?? [];
    const createTime = Date.now() - age * day;
    const isPaid = [2, 3, 4, 6].includes(orderState);
    return {
      id: index + 1,
      orderNumber: `LM${new Date(createTime).toISOString().slice(0, 10).replaceAll('-', '')}${7001 + index}`,
      orderState,
      payState: orderState === 3 ? 3 : isPaid ? 2 : 1,
      alliancesId: merchant.id,
      alliancesName: merchant.name,
      alliancesBusiness: {
        logo: `${mall.files}/logos/${merchant.icon}.svg`,
        alliancesName: merchant.name,
      },
      alliancesProductId,
      title,
      coverImage: `${mall.files}/goods/${icon}.svg`,
      price,
      createTime,
      payTime: isPaid ? createTime + 60_000 : 0,
      returnable: orderState === 2 ? 1 : 0,
      completionType: 2,
      userAccount: member.user_account,
      userId: member.id,
      ...more,
    };
  });
});

export const allianceOrdersOf = (mall: Mall, member: Member): KeptAllianceOrder[] =>
  orders(mall).filter(({ userId }) => userId === member.id);

/** An order of the member's own. */
export const allianceOrderNumbered = (mall: Mall, member: Member, number?: string): KeptAllianceOrder =>
  allianceOrdersOf(mall, member).find(({ orderNumber }) => orderNumber === number) ?? refuse('订单不存在');
