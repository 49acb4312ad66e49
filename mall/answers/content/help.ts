/*
 * Answers one request with a fixed list of help questions grouped by category, built once when the
 * module loads and the same for every mall.
 */
import type { HelpCategory } from '../../../src/content/help';
import type { Answers } from '../../answer';

const texts: [category: string, questions: [title: string, answer: string][]][] = [
  [
    '新手上路',
    [
      ['怎样成为会员？', '<p>用手机号注册即可，不收任何费用。注册后可以领取新人红包。</p>'],
      ['APP在哪里下载？', '<p>首页顶部点“下载”，或在应用商店搜索商城的名字。</p>'],
      ['如何绑定WeChat账号？', '<p>“我的”→“设置”→“绑定微信”。绑定后可以一键登录。</p>'],
    ],
  ],
  [
    '红包和贡献度',
    [
      ['红包怎么用？', '<p>下单时自动抵扣，<b>每件商品有各自的抵扣上限</b>。红包不能提现。</p>'],
      ['阅读文章为什么有红包？', '<p>带红包标记的文章，读满 30 秒即可领取，每篇一次。</p>'],
      ['贡献度是什么？', '<p>消费、评论和阅读都能获得贡献度，可以转换为余额或期权。</p>'],
    ],
  ],
  [
    '订单和配送',
    [
      ['多久能收到货？', '<p>一般 48 小时内发货，三到五天送达。偏远地区会晚一两天。</p>'],
      ['地址填错了怎么办？', '<p>发货前可以在订单里修改地址；已经发货的，请联系在线客服拦截。</p>'],
      [
        '怎样申请退款？',
        '<ol><li>打开订单，点“申请售后”。</li><li>选择原因，最多传四张照片。</li><li>商家同意后，款项原路退回。</li></ol>',
      ],
    ],
  ],
];

/**
 * The number joins row and place: the third question of the second category gets 1 * 10 + 2 + 1 =
 * 23. Numbers stay unique only while a category has at most ten questions, since an eleventh in
 * the first would get 11, the number that opens the second.
 */
const categories: HelpCategory[] = texts.map(([type_title, questions], row) => ({
  type_title,
  problemList: questions.map(([title, content], place) => ({ id: row * 10 + place + 1, title, content })),
}));

export const answers: Answers = {
  'common/common_problem': () => categories,
};
