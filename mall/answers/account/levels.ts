import { type Answers, type Question, refuse } from '../../answer';
import type { Level } from '../../data/members';
import { way } from '../../data/payments';
import { type Mall, type Member, partOf } from '../../mall';
import { alipayOrder, open, prepaid } from '../checkout/gateway';

export const answers: Answers = {
  'phone/star/selectList': ({ mall }) => mall.levels,

  'phone/vemkStarOrder/save'({ mall, params, member }) {
    const own = member();
    const level = mall.levels.find(({ starSort }) => String(starSort) === params.starSort);
    if (!level?.vemkPrice) return refuse('该等级不支持购买');
    const present = mall.levels.find(({ id }) => id === own.star);
    if (present && present.starSort > level.starSort) refuse('您的会员等级已高于该会员卡');
    const orderNumber = `VK${Date.now()}${cards(mall).size + 1}`;
    cards(mall).set(orderNumber, { level, own, isPaid: false });
    return { orderNumber };
  },

  'app/tenpay/genericPrepay': (question) => prepaid(paymentOf(question, way.weChatApp)),
  'alipay/genericAlipayApp': (question) => alipayOrder(paymentOf(question, way.alipay)),
};

interface Card {
  level: Level;
  own: Member;
  isPaid: boolean;
}

/** The level cards that members have ordered, by the number of the order. */
const cards = partOf(() => new Map<string, Card>());

/** A generic payment says what it is for: 1 a level card. */
function paymentOf({ mall, params, member }: Question, code: number) {
  const card = cards(mall).get(params.orderNumber ?? '');
  if (params.genericType !== '1' || card?.own !== member()) return refuse('订单不存在');
  if (card.isPaid) refuse('该订单已被支付！');
  return open(mall, {
    numbers: '',
    way: code,
    amount: card.level.vemkPrice,
    subject: `${card.level.starName}会员卡`,
    back: () => undefined,
    deliver: () => raise(mall, card),
  });
}

/** It may have been paid in another way meanwhile, and he may have risen further since he ordered it. */
function raise(mall: Mall, card: Card): void {
  if (card.isPaid) refuse('该订单已被支付！');
  card.isPaid = true;
  const { level, own } = card;
  const present = mall.levels.find(({ id }) => id === own.star);
  if (!present || present.starSort < level.starSort) own.star = level.id;
}
