/*
 * Turns one table of short texts into articles and another into the columns they stand in. A row
 * names its columns by number, while its place in the table decides its date, pin, link and
 * reward, and its id if it brings none, so the order of the rows is data as well. Articles and
 * columns are tied by these numbers alone, and nothing here checks that a column exists.
 */
import { scatter } from './picks';

export interface Article {
  id: number;
  title: string;
  author: string;
  create_time: number;
  summary: string;
  content: string;
  image: string;
  read: number;
  /** 1: stands first in its column, with a badge. */
  top: number;
  /**
   * A set holds each member once, so praising twice counts once. The made-up number in
   * false_praise is kept apart from it.
   */
  praisedBy: Set<number>;
  /** The members who have it among their favourites. */
  keptBy: Set<number>;
  false_praise: number;
  hyperlink_url: string;
  hyperlink_image: string;
  /** 1: reading it earns a reward. */
  is_view_reward: number;
  /** The columns it stands in, its own first: "2,5". */
  consult_column_id: string;
  /**
   * The column below the main one, or 0 when the article stands directly in the main column.
   */
  subordinate_column_id: number;
  /** 2 for a video. */
  type: number;
  /** The face of its author, which only videos show. */
  user_head?: string;
}

export interface ArticleColumn {
  id: number;
  fid: number;
  consult_column_name: string;
  /** The member levels that may read it; "0" is everybody. */
  star_ids: string;
  /** 1 news, 2 videos. */
  type: number;
  share_title: string;
  share_describe: string;
  share_logo: string;
  /** The last video of a column. */
  article_id?: number;
}

/**
 * A main column has fid 0, the others the id of the column above. A lower column may be narrower
 * than its parent: 好物志 is open to everybody, while 钻石品鉴 below it asks for level 5.
 */
const columns: [id: number, fid: number, name: string, levels: string][] = [
  [1, 0, '好物志', '0'],
  [11, 1, '产地直击', '0'],
  [12, 1, '选购指南', '0'],
  [13, 1, '钻石品鉴', '5'],
  [2, 0, '生活课', '0'],
  [21, 2, '厨房', '0'],
  [22, 2, '达人专享', '4,5'],
  [3, 0, '商城动态', '0'],
  [4, 0, '达人内参', '3,4,5'],
  [8, 0, '市场公告', '0'],
];

/**
 * column holds the main column first and the one below it second, with 0 for none.
 */
type ArticleRow = [
  title: string,
  summary: string,
  icon: string,
  column: [number, number],
  paragraphs: string[],
  id?: number,
];

/** Those of which a notice tells. */
export const storyIds = [401, 402];

/**
 * Rows run from new to old. A new row in the middle makes each later one four days older and
 * shifts the ids that are counted; before place 8 it would also take the pin from 会员日来了. storyIds
 * has to be declared above, because this table reads it while the module loads.
 */
const rows: ArticleRow[] = [
  [
    '海拔 1200 米的蜂场，一年只取一次蜜',
    '跟着养蜂人进山，看一罐土蜂蜜怎么来',
    'honey-pot',
    [1, 11],
    [
      '五月进山，路走到尽头还要再爬四十分钟。老秦把蜂箱藏在崖壁下面，避风，也避开公路。',
      '他不喂糖，也不追花，所以一年只割一次。割多少、留多少，看的是蜂群能不能过冬。',
      '结晶是常有的事，温水里坐一会儿就化开。闻得到花香的，才是这座山的味道。',
    ],
  ],
  [
    '草莓为什么要清早摘',
    '差四个小时，口感差一截',
    'strawberry',
    [1, 11],
    [
      '太阳一高，果子就开始“发烧”。清早摘下的草莓果肉温度低，路上更能保持挺实。',
      '所以大棚里的一天从四点半开始：戴头灯、轻拿轻放，只摘八成熟以上的。',
      '收到后别急着洗，连盒放进冷藏室，吃之前再用淡盐水冲一冲。',
    ],
  ],
  [
    '一件羊毛大衣，值不值得买贵的',
    '看三个地方，比看吊牌管用',
    'coat',
    [1, 12],
    [
      '先看里子：双面呢没有里布，翻开就是针脚，藏不住。',
      '再捏一把：松开后能很快回弹的，毛长、油脂足，不容易起球。',
      '最后看肩线。肩合适，别处都能改；肩不合适，再便宜也别带走。',
    ],
  ],
  [
    '给爸妈挑血压计，记住这四条',
    '字要大，键要少，绑带要好绑',
    'stethoscope',
    [1, 12],
    [
      '上臂式比手腕式稳定，适合每天固定时间测量。',
      '屏幕上的数字，隔一臂的距离要能看清；语音播报很有用。',
      '每次测之前坐五分钟。数字偏高先别慌，隔一会儿再测一次，持续偏高请去医院。',
    ],
  ],
  [
    '番茄牛腩：一口铸铁锅的周末',
    '三斤番茄，一斤牛腩，两个小时',
    'shallow-pan-of-food',
    [2, 21],
    [
      '番茄分两次放：一半先炒出沙，一半最后二十分钟再下，汤才又浓又鲜。',
      '牛腩冷水下锅，水开撇沫，捞出来用温水冲，别用凉水激。',
      '小火慢炖，锅盖不要总掀。等不及的时候，先去把米饭焖上。',
    ],
  ],
  [
    '米饭好吃的秘密，在淘米之前',
    '新米少放一指节的水',
    'cooked-rice',
    [2, 21],
    [
      '新米含水多，水量比平时少一成。',
      '淘两遍就够了，水微微发白是正常的。',
      '焖好后先别开盖，等十分钟，再从锅底翻松。',
    ],
  ],
  [
    '龟背竹黄叶了怎么办',
    '十有八九，是水浇多了',
    'potted-plant',
    [2, 0],
    [
      '先摸土：两个指节深的地方还是湿的，就别浇。',
      '把黄叶从根部剪掉，搬到明亮、晒不到直射光的地方。',
      '新叶没有裂口，通常是光不够，往窗边挪半米试试。',
    ],
  ],
  [
    '金牌达人的一年：她怎么用好会员价',
    '会员价、红包和优惠券，先后有讲究',
    'crown',
    [2, 22],
    [
      '先看会员价，再看红包能抵多少，最后才选券。',
      '每天签到的红包别攒太久，买日用品时顺手用掉最划算。',
      '大件等会员日，小件随时买，一年下来省出一趟旅行。',
    ],
  ],
  [
    '会员日来了：每月 18 日全场满 199 减 30',
    '当天零点开始，优惠券可叠加红包',
    'party-popper',
    [3, 0],
    [
      '每月 18 日零点至 24 点，全场商品参与。',
      '优惠券在领券中心领取，每个账号每月一张。',
      '部分生鲜受配送范围限制，以下单页显示为准。',
    ],
  ],
  [
    '快递盒回收计划上线',
    '五个纸箱，换一包抽纸',
    'package',
    [3, 0],
    [
      '把干净的纸箱压平，带到任意一家近邻优选门店。',
      '每满五个可换抽纸一包，数量有限，换完为止。',
      '收来的纸箱会用于门店自提订单的包装。',
    ],
  ],
  [
    '关于交易市场手续费的说明',
    '挂单和成交都不收费',
    'bar-chart',
    [8, 0],
    ['挂单、撤单均不收取费用。', '成交时按单价和数量结算，不另收手续费。', '如有疑问，请联系在线客服。'],
  ],
  [
    '商家入驻流程',
    '四步开店，最快三个工作日',
    'convenience-store',
    [3, 0],
    [
      '第一步：在“入驻申请”里选择企业或个人，填写店铺信息。',
      '第二步：上传营业执照和负责人证件，照片要清晰完整。',
      '第三步：等待审核，结果会发到您的消息中心。',
      '第四步：审核通过后登录代理商平台，上架商品，开始营业。',
    ],
    739,
  ],
  [
    '下雪前一夜，茶山上的人修枝、盖草、等霜来',
    '春天的第一芽，从这时算起',
    'teacup-without-handle',
    [1, 11],
    ['入冬前的最后一件事，是给茶树盖上一层稻草。', '霜落下来，叶子里的涩味会退一点，来年的第一芽才甜。'],
  ],
  [
    '涌泉蜜橘皮薄怕路远',
    '一筐只装十五斤，挑夫走得比车还稳',
    'tangerine',
    [1, 11],
    ['皮越薄，越经不起颠。山上的橘子是一担一担挑下来的。', '收到后请敞开箱子放一夜，再挑软的先吃。'],
  ],
  [
    '冬天的葡萄园，剪掉九成枝条才有明年的甜',
    '留下的每一根，都要养得起果',
    'grapes',
    [1, 11],
    ['一株老藤只留六根结果枝，其余的全部剪掉。', '剪下来的枝条堆在田头，开春打碎了还给土地。'],
  ],
  [
    '面包店凌晨三点的灯',
    '老面要醒十六个小时',
    'croissant',
    [1, 11],
    ['第一炉出来时，街上还没有人。', '当天没卖完的，打烊前送给环卫师傅。'],
  ],
  [
    '海边的盐田，只有晴天开工',
    '一担海水，二两盐',
    'fish',
    [1, 11],
    ['盐工看云比看表多。风从东边来，就得抢收。', '粗盐适合腌菜，细盐留给汤。'],
  ],
  [
    '买咖啡豆先看日期，再看产地',
    '烘焙后第七天到第三十天最好喝',
    'hot-beverage',
    [1, 12],
    ['袋子上的气阀不是装饰，新鲜的豆子一直在呼吸。', '一次别买超过两周的量，开封后放阴凉处，不进冰箱。'],
  ],
  [
    '给孩子选书包：空包不超过一斤',
    '背带宽过四厘米，肩膀不勒',
    'backpack',
    [1, 12],
    ['试背时装上三本书，看包底是不是贴着腰。', '反光条比卡通图案重要。'],
  ],
  [
    '雨伞的骨头，数一数再买',
    '八根够用，十根抗风',
    'umbrella',
    [1, 12],
    ['撑开后轻轻晃，伞骨不响才算结实。', '用完敞开晾干再收，能多用两年。'],
  ],
  [
    '五款红酒盲品记录',
    '钻石达人的十二月聚会',
    'wine-glass',
    [1, 13],
    ['同一支酒，醒半小时和醒两小时是两个味道。', '下次聚会在三月，名额二十位。'],
  ],
  [
    '达人如何安排一个月的红包',
    '先领、再攒、月底用',
    'red-envelope',
    [4, 0],
    ['阅读、签到、评价，三件小事加起来，够一家人一个月的纸巾。', '红包抵扣有上限，大件分两次买更划算。'],
  ],
  [
    '秋天的第一锅桂花糖芋苗，从选芋头开始',
    '小个、圆身、带泥，煮出来才糯',
    'pot-of-food',
    [2, 21],
    [
      '挑芋苗先看须根：须少、皮薄的，粉多筋少。',
      '连皮蒸十五分钟再剥，手不痒，芋头也不散。',
      '最后勾一层薄芡，关火再撒桂花，香气才留得住。',
    ],
    storyIds[0],
  ],
  [
    '挂面怎么煮才不坨：老师傅的三个习惯',
    '水要宽，火要大，碗要先热',
    'steaming-bowl',
    [2, 21],
    [
      '水开后再下面，用筷子挑三下，别盖锅盖。',
      '点一次凉水，面芯还有一个白点时就捞。',
      '汤先进碗，面后进汤，吃到最后一口也不坨。',
    ],
    storyIds[1],
  ],
];

const day = 86_400_000;

/**
 * All dates count back from the one now that is passed in, so the distances between articles are
 * fixed. Each call makes new objects and empty sets, so praise given in one result does not reach
 * another.
 */
export function createArticles(files: string, name: string, now: number): Article[] {
  return rows.map(([title, summary, icon, [column, part], paragraphs, id], place) => {
    // The first paragraph is split off so that the picture can stand between it and the rest. With
    // a single paragraph the picture comes last.
    const [first = '', ...others] = paragraphs.map((text) => `<p>${text}</p>`);
    // Places 0 and 8 lead 好物志 and 商城动态. A pinned article also shows a wide tile instead of the
    // goods picture.
    const isPinned = place === 0 || place === 8;
    // place starts at 0, so the first row gets id 301 and is one day old, and the ninth gets 309
    // and is 33 days old. An id given in the row wins, as 739 does at place 11. Counted ids would
    // run into the first story's 401 at place 100. Only place 0 links to goods, and places 0 and 1
    // earn a reward.
    return {
      id: id ?? 301 + place,
      title,
      author: column === 3 || column === 8 ? name : '好物编辑部',
      create_time: now - (place * 4 + 1) * day,
      summary: `<p>${summary}</p>`,
      content: `${first}<p><img src="${files}/tiles/343x150/${icon}.svg" width="343" height="150"></p>${others.join('')}`,
      image: `${files}/${isPinned ? 'tiles/351x160' : 'goods'}/${icon}.svg`,
      read: 320 + scatter(title, 9000),
      top: isPinned ? 1 : 0,
      praisedBy: new Set(),
      keptBy: new Set(),
      false_praise: scatter(summary, 260),
      hyperlink_url: place ? '' : 'goodDetails.html?id=10205',
      hyperlink_image: place ? '' : `${files}/goods/honey-pot.svg`,
      is_view_reward: place < 2 ? 1 : 0,
      consult_column_id: String(column),
      subordinate_column_id: part,
      type: 1,
    };
  });
}

/**
 * Keeps the order of the table. Each column is of type 1, so article_id stays unset. The title for
 * sharing puts the column first: 厨房 gives 厨房： and then name.
 */
export function createArticleColumns(files: string, name: string): ArticleColumn[] {
  return columns.map(([id, fid, consult_column_name, star_ids]) => ({
    id,
    fid,
    consult_column_name,
    star_ids,
    type: 1,
    share_title: `${consult_column_name}：${name}`,
    share_describe: '认真生活的人，都在这里',
    share_logo: `${files}/logo.svg`,
  }));
}
