/*
 * Keeps the questions and reports that members send in, in one list for each mall that begins with
 * two sample questions. user_problem reads from it what belongs to the member who asks, and
 * add_problem appends to it. The list stays in order of time because new entries go to its end.
 */
import type { Question } from '../../../src/account/questions';
import { type Answers, refuse } from '../../answer';
import { partOf } from '../../mall';

/** A question to customer service about a product, or a report of how the mall could be better. */
interface Problem extends Question {
  user_id: number;
  /** 1 a question, 2 a report. */
  type: number;
  /** The product's name; with a report its pictures. */
  source_product_name: string;
  sourch_product_id: string;
}

export const problems = partOf((): Problem[] => {
  const about = {
    user_id: 1,
    type: 1,
    source_product_name: '秦岭土蜂蜜 500g 当季新蜜 无添加',
    sourch_product_id: '10205',
  };
  // In milliseconds: the first sample is two days old, and day / 12 makes the second two hours
  // old.
  const day = 86_400_000;
  return [
    {
      ...about,
      content: '蜂蜜结晶了还能吃吗？',
      answer: '<p>可以放心吃。土蜂蜜低于 14 度就会结晶，放进 <b>40 度</b>以下的温水里会慢慢化开。</p>',
      create_time: Date.now() - 2 * day,
    },
    { ...about, content: '礼盒装可以写贺卡吗？', create_time: Date.now() - day / 12 },
  ];
});

export const answers: Answers = {
  'phone/user/user_problem'({ mall, params, member }) {
    const { id } = member();
    const { type = '1', sourch_product_id: product = '' } = params;
    // filter gives a new array and toReversed another, so the stored order stays as it is while
    // the page gets the newest first.
    return problems(mall)
      .filter((one) => one.user_id === id && one.type === Number(type))
      .filter((one) => !product || one.sourch_product_id === product)
      .toReversed();
  },

  'phone/user/add_problem'({ mall, params, member }) {
    const { content = '', type, source_product_name = '', sourch_product_id = '' } = params;
    if (!content.trim()) refuse('请输入内容');
    problems(mall).push({
      user_id: member().id,
      type: Number(type),
      content,
      source_product_name,
      sourch_product_id,
      create_time: Date.now(),
    });
  },
};
