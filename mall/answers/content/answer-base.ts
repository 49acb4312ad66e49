/*
 * Keeps a list of questions with their answers that can be searched, extended and rewritten. The
 * list is built from the texts below and held for each mall through partOf; searching and saving
 * work on the same array, so a saved problem turns up in the next search. Answers travel and are
 * stored as one JSON string.
 */
import { answersOf, type Problem } from '../../../src/content/problems';
import { type Answers, refuse } from '../../answer';
import { partOf } from '../../mall';

const texts: [title: string, ...answers: string[]][] = [
  [
    '红包怎么用？',
    '您好，红包在下单时自动抵扣，每件商品有各自的抵扣上限哦。',
    '红包可以和优惠券一起用，先减券，再抵红包。',
  ],
  ['红包可以提现吗？', '红包只能在购物时抵扣，不能提现。'],
  [
    '怎样申请退款？',
    '打开订单，点“申请售后”，选择原因后提交。商家同意后，款项会在一到三个工作日内原路退回；如果用红包抵扣过，红包也会一起退还到您的账户。',
  ],
  [
    '多久发货？',
    '一般 48 小时内发货，预售商品以页面写明的时间为准。',
    '您的订单已经在打包了，今天就会寄出。',
  ],
  ['会员价是怎么算的？', '等级越高，折扣越多。登录后看到的就是您的会员价。'],
  ['门店自提要带什么？', '出示订单里的提货码即可，不用带证件。'],
];

/**
 * Numbers start at 1, so the six texts take 1 to 6 and the first problem added gets 7. This stays
 * unique because nothing here removes a problem.
 */
const problems = partOf((): Problem[] =>
  texts.map(([title, ...answers], place) => ({ id: place + 1, title, content: JSON.stringify(answers) })),
);

export const answers: Answers = {
  /** Exactly: the title holds the text as it is. Else some two characters of it in a row will do, also in an answer. */
  'esProblem/search'({ mall, params }) {
    const wanted = (params.keyword ?? '').trim().toLowerCase();
    // The keyword abc gives ab, bc and c, and the filter drops the last for being too short.
    const pairs = [...wanted]
      .map((_, place) => wanted.slice(place, place + 2))
      .filter((pair) => pair.length > 1);
    const list = problems(mall).filter(({ title, content }) => {
      const text = `${title}${params.type === '2' ? content : ''}`.toLowerCase();
      return text.includes(wanted) || (params.type === '2' && pairs.some((pair) => text.includes(pair)));
    });
    return { list };
  },

  'esProblem/saveOrUpdate'({ mall, params, member }) {
    member();
    const { id, title = '', content = '' } = params;
    if (!title.trim()) refuse('问题不能为空');
    if (!answersOf(content).length) refuse('答案不能为空');
    const list = problems(mall);
    const namesake = list.find((problem) => problem.title === title);
    // A problem may keep its own title when it is saved again; only another one with that title,
    // or a new one, is refused.
    if (namesake && String(namesake.id) !== id) refuse(`“${title}”已经有了`);
    if (!id) return void list.push({ id: list.length + 1, title, content });
    const problem = list.find((one) => String(one.id) === id) ?? refuse('问题不存在或已删除');
    Object.assign(problem, { title, content });
  },
};
