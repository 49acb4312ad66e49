/** Picture, name, remark, mall price, market price, and what is special about the product. */
export type Row = [
  icon: string,
  name: string,
  remark: string,
  price: number,
  market: number,
  special?: Special,
];

/**
 * Each field is optional, and so is the whole object as the last entry of a `Row`, so an ordinary
 * product stops after its market price. Fields combine freely: the strawberries carry `of`,
 * `sale`, `article` and `bought` together. Leaving a field out differs from giving it zero: the
 * flashlight has `stock: 0`, meaning nothing is left, while a row without `stock` has the usual
 * plenty, so test for `undefined` and not for a falsy value. Hours in `sale` may be negative:
 * `[39.9, -3, 21]` began three hours before the mall opened and lasts 24 hours, `[39.9, -27, -3]`
 * is over before it opens, and `[149, 5, 29]` starts five hours later.
 */
export interface Special {
  /** Specifications: "name:value,value+surcharge", several separated by ";". */
  of?: string;
  /** Red packets that one piece may consume; `less`: the price shown is the one without them. */
  packets?: number;
  /**
   * Changes how the row's `price` is to be read, not how many packets a piece takes; that number
   * stays in `packets`. The type does not tie the two together, but every row here that sets
   * `less` also sets `packets`, as the grapes do with a price of 49, `packets: 5` and `less:
   * true`. Keep the pair whole when editing a row, because without a number of packets there is
   * nothing for the price to be without.
   */
  less?: true;
  /** Most pieces for one member. */
  limit?: number;
  /** Codes of the provinces in which it is sold; with cities, only in these. */
  only?: string;
  /**
   * Narrows `only` and is written the same way: codes in one string, separated by commas without
   * spaces. The tulips are the one row that uses it, with the three provinces of `jiangZheHu` in
   * `only` and `310100,330100` here. The first two digits of a city's code are those of its
   * province, so these two cities lie in 310000 and 330000. The third province, 320000, is still
   * listed in `only` but has no city here, so by the rule above the tulips are not sold there.
   */
  cities?: string;
  /** Pieces that are left, where the usual plenty is not meant. */
  stock?: number;
  /** 2: only new members may buy it; 3: only the others. */
  buyers?: 2 | 3;
  /** Which of the member's discounts apply, where not all do. */
  discounts?: string;
  /** A flash sale: its price, and its start and end in hours from when the mall opened. */
  sale?: [price: number, start: number, end: number];
  /** How many bought it, for the goods that everybody wants. */
  bought?: number;
  /** An article that tells more about it. */
  article?: number;
}

/**
 * Goods that are described together: what is written once here holds for every row in `goods`, and
 * a row adds just what is its own. Shelves are used in two ways. Those within a `Department` and
 * those in `corner` hold their rows themselves. `dealersShelf` and `packageShelf` lend only their
 * name, icon and texts; their `goods` are empty, because their rows must keep fixed numbers and so
 * stand beside them in `dealersGoods` and `packages` as pairs of number and row. Code that walks
 * `goods` alone meets none of those products.
 */
export interface Shelf {
  /**
   * A shelf has no number, unlike a department, so its name is the one short label that tells it
   * from the others. Nothing in the type keeps names apart; in the data below they all differ,
   * across departments, `corner` and the two shelves without rows. Keep it so when adding one.
   */
  name: string;
  /**
   * The bare name of a picture, without folder or file ending, in the same style as the first
   * entry of a `Row`. It need not be unique: `dealersShelf` and `packageShelf` both use
   * `wrapped-gift`, and a shelf may share its icon with one of its goods, as 新鲜水果 does with the
   * strawberries. So it cannot serve as a key for a shelf or a product.
   */
  icon: string;
  /** What the goods of a shelf have in common, for their parameters and their descriptions. */
  facts: Record<string, string>;
  /**
   * Running text about the whole shelf. As it is shared by all rows, a sentence that fits just one
   * product belongs in that row's remark instead: the shelf 面部护肤 speaks here of its short formulas
   * and of trying them behind the ear first, while the remark of the soap speaks of its fine foam.
   * Before moving a product to another shelf, read this text again, since the product takes on the
   * new one together with the new `facts` and `care`.
   */
  story: string;
  /**
   * How to keep and use the goods, apart from `story` because it also carries warnings. 膳食营养 tells
   * those who are pregnant, nursing or on medication to ask a doctor first, and 益智玩具 says that
   * small parts call for an adult nearby. Shortening such a text takes the warning from every
   * product of the shelf at once, as the rows do not repeat it.
   */
  care: string;
  /**
   * Rows are tuples, so position alone gives an entry its meaning. Price and market price are both
   * numbers and stand side by side; swapping them still compiles. The lower one comes first: the
   * strawberries cost 59.9 in the mall against 89 in the market. A surcharge in `of` is added to
   * the mall price, so their 1.5kg box, marked `+45`, comes to 104.9. A row has no number of its
   * own, and its icon does not identify it either, since `soap` stands both under 面部护肤 and in
   * `corner`. The list may be empty, as it is for `dealersShelf` and `packageShelf`.
   */
  goods: Row[];
}

/**
 * The top of a tree of three levels: department, shelf, row. The annotation `Department[]` on the
 * list below is needed, not mere decoration: it makes the compiler check each row as a `Row`
 * tuple. Without it the rows would be inferred as plain arrays of mixed values, and neither a
 * missing price nor a misspelt field of `Special` would be noticed there. The shelves of `corner`
 * and the dealers' and package shelves belong to no department and so have neither a department's
 * number nor its merchants.
 */
export interface Department {
  /**
   * Written by hand, 101 to 108 in the list below, and not counted from the place in the list,
   * unlike the numbers in `businesses.ts`, which are place plus one. A department can therefore be
   * moved or put in between without changing the number of any other. A new one needs a number
   * that is not taken, as the type does not check for duplicates.
   */
  id: number;
  name: string;
  /**
   * A bare picture name as on a shelf. Each of the eight departments uses the icon of one of its
   * own goods, for example `red-apple` for 水果生鲜 and `pill` for 营养保健, so replacing that picture
   * changes how both the department and the product look.
   */
  icon: string;
  /** The merchants that share the goods between them. */
  merchants: number[];
  /**
   * Merchants are named for the department as a whole, so a shelf cannot have a merchant of its
   * own: 106 lists merchant 8 alone, and all eleven goods on its three shelves fall to that one.
   * Moving a shelf to another department therefore also changes whose goods they are.
   */
  shelves: Shelf[];
}

/**
 * One complete specification in the notation of `Special.of`, with four values and no surcharge.
 * It has no ";" at either end, so a row that puts colours before it must write the separator
 * itself: the coat's text becomes `颜色:驼色,炭灰;尺码:S,M,L,XL`, two colours by four sizes, eight
 * combinations. Four rows share it, three under 女装 and the T-shirt, and a change here reaches all
 * of them; jeans and shoes write out their own sizes. It has to stand above `departments`, whose
 * rows read it while the module loads; below it, loading would fail.
 */
const clothes = '尺码:S,M,L,XL';
/**
 * Three province codes in the form that `Special.only` takes, for goods sold just in 江浙沪, as the
 * remark of the crab gift box says. The crabs use it alone and so are sold throughout all three;
 * the tulips add `cities` and are held to two cities. Like `clothes`, it is read while
 * `departments` is being built and must stay above it.
 */
const jiangZheHu = '310000,320000,330000';

// biome-ignore format: one product a line
export const departments: Department[] = [
  {
    id: 101,
    name: '水果生鲜',
    icon: 'red-apple',
    merchants: [3, 2],
    shelves: [
      {
        name: '新鲜水果',
        icon: 'strawberry',
        facts: { 保质期: '7 天', 储存方式: '阴凉通风，开箱后冷藏', 售后: '48 小时内坏果包赔' },
        story: '清晨采摘，午前分拣装箱，当天交给冷链。每一箱都逐个挑过，大小匀称，拿来送人也不失礼。',
        care: '收到后先打开透气，熟一个吃一个；切开的果子请在当天吃完。',
        goods: [
          ['strawberry', '丹东奶油草莓 当季现摘', '清早摘下，当天发出，一口奶香', 59.9, 89, { of: '规格:750g,1.5kg+45', sale: [39.9, -3, 21], article: 302, bought: 11320 }],
          ['red-apple', '阿克苏冰糖心苹果 5 斤', '切开就见糖心，脆甜多汁', 39.9, 59, { packets: 3 }],
          ['mango', '海南贵妃芒果 5 斤装', '树上熟，核薄肉厚不塞牙', 45.8, 68],
          ['grapes', '阳光玫瑰葡萄 2 斤礼盒', '皮薄无籽，带一点玫瑰香', 49, 79, { packets: 5, less: true }],
          ['watermelon', '宁夏砂地西瓜 8 至 10 斤', '昼夜温差大，甜到瓜皮边', 36.8, 52, { only: '610000,620000,640000' }],
          ['cherries', '山东大樱桃 全程冷链', '果径 28 毫米以上，脆甜不酸', 69, 118, { of: '规格:1 斤,2 斤+60' }],
          ['tangerine', '涌泉蜜橘 5 斤 薄皮无籽', '一剥就开，孩子也能自己吃', 42.5, 60],
        ],
      },
      {
        name: '时令蔬菜',
        icon: 'broccoli',
        facts: { 保质期: '5 天', 储存方式: '0 至 8℃ 冷藏', 种植方式: '露天种植' },
        story: '跟着节气换菜单：地里正当时的，才会出现在这里。不打蜡，不催熟，带着一点泥土是正常的。',
        care: '用厨房纸包好放进冷藏室；叶菜三天内吃完，根茎类能放一周。',
        goods: [
          ['tomato', '普罗旺斯番茄 5 斤', '小时候的番茄味，沙瓤多汁', 35.9, 49],
          ['ear-of-corn', '云南水果玉米 8 根', '生吃也甜，煮八分钟就好', 29.9, 45, { packets: 2 }],
          ['roasted-sweet-potato', '六鳌蜜薯 5 斤 沙地红薯', '烤到流蜜，粉糯不噎人', 27.8, 39],
          ['brown-mushroom', '鲜香菇 2 斤 菌盖厚实', '炖汤提鲜，炒着吃有肉感', 25.5, 36],
        ],
      },
      {
        name: '肉禽水产',
        icon: 'shrimp',
        facts: { 保质期: '冷冻 12 个月', 储存方式: '-18℃ 冷冻', 检验: '每批附检疫证明' },
        story: '从产地直接进冷库，全程不断链。分装成一顿的量，拿一包用一包，不用反复解冻。',
        care: '前一晚移到冷藏室慢慢解冻，口感最好；解冻后请勿再次冷冻。',
        goods: [
          ['shrimp', '青岛大虾 净重 3 斤', '船上急冻，虾头不黑', 108, 158, { of: '规格:中号,大号+30', packets: 10 }],
          ['crab', '大闸蟹礼盒 4 公 4 母', '现捞现发，只送江浙沪', 268, 388, { only: jiangZheHu, limit: 5, stock: 86 }],
          ['cut-of-meat', '内蒙古草饲羊排 2 斤', '半岁羔羊，清水煮就很香', 119, 158],
          ['egg', '林下散养土鸡蛋 30 枚', '蛋黄饱满，碎一赔一', 45, 62, { packets: 4, less: true }],
        ],
      },
    ],
  },
  {
    id: 102,
    name: '粮油干货',
    icon: 'cooked-rice',
    merchants: [4, 2, 1],
    shelves: [
      {
        name: '米面杂粮',
        icon: 'sheaf-of-rice',
        facts: { 保质期: '12 个月', 储存方式: '阴凉干燥处密封', 等级: '一级' },
        story: '当年的新粮，下单后才开始碾。少一道抛光，多一点胚芽，煮的时候满屋子都是香味。',
        care: '开封后放进密封桶，夏天可以冷藏；两个月内吃完味道最好。',
        goods: [
          ['cooked-rice', '五常稻花香大米 5kg 当季新米', '一季一熟，冷饭也不回生', 79, 109, { of: '规格:2.5kg,5kg+58', packets: 5, article: 306, bought: 10130 }],
          ['sheaf-of-rice', '沁州黄小米 2.5kg', '熬出厚厚一层米油', 45.9, 62],
          ['steaming-bowl', '手工空心挂面 6 把', '晒足三天，久煮不烂', 32.8, 45],
          ['bread', '全麦欧包 8 只 无蔗糖', '回烤三分钟，外脆里软', 39.9, 58, { packets: 3 }],
        ],
      },
      {
        name: '山货零食',
        icon: 'honey-pot',
        facts: { 保质期: '18 个月', 储存方式: '常温避光', 配料: '无添加' },
        story: '每年只去那几座山、那几户人家收。量不多，收完就下架，明年再来。',
        care: '拧紧盖子放在阴凉处。蜂蜜低于 14℃ 会结晶，温水化开就好，不影响品质。',
        goods: [
          ['honey-pot', '秦岭土蜂蜜 500g 当季新蜜 无添加 农家直发', '海拔 1200 米蜂场，一年只取一次', 89, 128, { of: '净含量:500g,1kg+80', packets: 10, article: 301, bought: 12480 }],
          ['chestnut', '迁西甘栗仁 10 袋', '软糯香甜，剥好了直接吃', 36.9, 52],
          ['peanuts', '烤花生 原味 1kg', '小火慢烘，越嚼越香', 28.8, 39.9, { sale: [19.9, -3, 21] }],
          ['coconut', '海南椰子片 4 袋', '薄脆不腻，办公室常备', 33.5, 49, { packets: 2 }],
        ],
      },
      {
        name: '茶酒冲饮',
        icon: 'teapot',
        facts: { 保质期: '24 个月', 储存方式: '密封避光防潮', 采摘: '春季' },
        story: '师傅守着一口锅炒出来的茶，条索不算最齐，香气却留得住。喝茶的人一闻就懂。',
        care: '水温 85℃，第一泡十秒出汤。开袋后请夹紧封口，远离厨房的油烟。',
        goods: [
          ['teapot', '明前龙井 100g 罐装', '豆香清鲜，三泡仍有余味', 168, 238, { of: '等级:一级,特级+120', packets: 15, bought: 9940 }],
          ['hot-beverage', '滇红工夫 250g', '蜜香醇厚，冬天暖胃', 88, 128],
          ['bubble-tea', '手作奶茶冲调装 12 杯', '真茶真奶，不加奶精', 49.9, 69, { packets: 3, less: true }],
        ],
      },
      {
        name: '油盐调味',
        icon: 'olive',
        facts: { 保质期: '18 个月', 储存方式: '常温避光', 工艺: '传统工艺' },
        story: '一瓶好油、一罐好酱，能让一桌家常菜变个样。配料表上的每一样，你都认得。',
        care: '用干净干燥的勺子取用，开封后冷藏并尽快吃完。',
        goods: [
          ['olive', '特级初榨橄榄油 750ml', '冷压第一道，凉拌有青草香', 98, 149, { packets: 8 }],
          ['hot-pepper', '油泼辣子 3 罐', '香而不燥，拌面一勺就够', 35.8, 48],
          ['salt', '深井盐 5 袋装', '不加抗结剂，腌菜更脆', 19.9, 28],
        ],
      },
    ],
  },
  {
    id: 103,
    name: '美妆护肤',
    icon: 'lipstick',
    merchants: [5, 1],
    shelves: [
      {
        name: '面部护肤',
        icon: 'lotion-bottle',
        facts: { 适用肤质: '敏感肌可用', 保质期: '3 年', 使用期限: '开封后 12 个月' },
        story: '配方做减法：不加香精和酒精，每一种成分都写清楚用量和作用。先在耳后试用，再放心上脸。',
        care: '洁面后趁皮肤微湿使用。避免阳光直射，用后拧紧瓶盖。',
        goods: [
          ['lotion-bottle', '神经酰胺修护乳 120ml', '换季泛红时的一层安心', 128, 198, { of: '规格:120ml,240ml+98', packets: 12 }],
          ['soap', '氨基酸洁面皂 2 块装', '泡沫细，洗后不紧绷', 39.9, 59, { packets: 4, less: true, sale: [19.9, -3, 21] }],
          ['droplet', '玻尿酸保湿精华 30ml', '三种分子量，吸收不搓泥', 158, 228, { packets: 15 }],
          ['rose', '平阴玫瑰纯露 200ml', '一斤花出一斤露，湿敷很舒服', 78, 108],
        ],
      },
      {
        name: '彩妆香氛',
        icon: 'nail-polish',
        facts: { 保质期: '3 年', 产地: '上海', 备案: '已完成产品备案' },
        story: '日常也用得上的颜色。显色、服帖、好卸，化妆包里只留一支也够。',
        care: '使用后请盖紧，置于 30℃ 以下。颜色因屏幕显示略有差异，以实物为准。',
        goods: [
          ['lipstick', '丝绒雾面口红 持色不拔干', '薄涂温柔，厚涂有气场', 89, 139, { of: '颜色:豆沙,正红,枫叶,奶茶', packets: 8, bought: 10520 }],
          ['nail-polish', '水性可剥指甲油 10ml', '没有刺鼻味，说撕就撕', 25.9, 39, { of: '颜色:雾粉,酒红,燕麦' }],
          ['candle', '大豆蜡香薰 雪松与无花果', '点上半小时，房间就静下来', 69, 99, { packets: 5 }],
          ['mirror', '便携补光化妆镜', '三档光，合上只有粉饼大', 59.9, 89, { sale: [39.9, -27, -3] }],
        ],
      },
      {
        name: '洗护个护',
        icon: 'bubbles',
        facts: { 保质期: '3 年', 香型: '淡香', 适用人群: '成人' },
        story: '每天都要用的东西，值得挑一挑。泵头顺手，味道清淡，一家人都能接受。',
        care: '避免入眼，如不慎入眼请用清水冲洗。',
        goods: [
          ['bubbles', '燕麦舒缓沐浴露 500ml', '冲水快，不假滑', 45, 65, { packets: 3 }],
          ['toothbrush', '万毛软刷 6 支装', '一万根细毛，牙龈不出血', 29.9, 45],
          ['razor', '往复式剃须刀 旅行款', '机身水洗，充一次用两周', 139, 199, { of: '颜色:石墨黑,月光银' }],
          ['hair-pick', '檀木宽齿梳', '不起静电，越用越润', 36, 52],
        ],
      },
    ],
  },
  {
    id: 104,
    name: '箱包服饰',
    icon: 'handbag',
    merchants: [6, 11],
    shelves: [
      {
        name: '女装',
        icon: 'dress',
        facts: { 面料: '天然纤维', 版型: '常规', 洗涤: '30℃ 轻柔机洗' },
        story: '裁掉多余的装饰，把钱花在面料和针脚上。洗过十次，还是刚买回来的样子。',
        care: '深浅分开洗，反面晾干。首次下水有轻微浮色属正常现象。',
        goods: [
          ['dress', '亚麻收腰连衣裙', '有风的日子，走路都轻快', 239, 359, { of: `颜色:鼠尾草绿,燕麦白;${clothes}`, packets: 20 }],
          ['womans-clothes', '重磅真丝衬衫', '19 姆米桑蚕丝，垂而不透', 329, 499, { of: `颜色:珍珠白,雾蓝;${clothes}` }],
          ['coat', '双面羊毛大衣 手工缝制', '不起球，轻得像没穿', 899, 1399, { of: `颜色:驼色,炭灰;${clothes}`, article: 303, packets: 60 }],
        ],
      },
      {
        name: '男装',
        icon: 't-shirt',
        facts: { 面料: '新疆长绒棉', 版型: '宽松', 洗涤: '40℃ 机洗' },
        story: '领口不变形，是一件 T 恤最体面的地方。我们把罗纹加宽了一厘米，又多走了一道线。',
        care: '洗前翻面，不要漂白。平铺晾干，衣长不会变。',
        goods: [
          ['t-shirt', '重磅纯棉 T 恤 260g', '不透不垮，单穿就好看', 79, 119, { of: `颜色:白,黑,雾灰;${clothes}`, packets: 5 }],
          ['jeans', '直筒水洗牛仔裤', '微弹，坐一天也不勒', 169, 259, { of: '尺码:29,30,31,32,34', packets: 10 }],
          ['necktie', '真丝提花领带', '七厘米宽，正式又不老气', 128, 188],
        ],
      },
      {
        name: '鞋靴',
        icon: 'running-shoe',
        facts: { 鞋底: '橡胶发泡', 闭合方式: '系带', 上市季节: '四季' },
        story: '先让同事们穿着上下班走了三个月，才定下鞋楦。脚背高、脚掌宽，都照顾得到。',
        care: '用湿布擦净后阴干，不要暴晒或放在暖气上。',
        goods: [
          ['running-shoe', '云感缓震跑鞋 男女同款', '单只 220 克，五公里不累脚', 259, 399, { of: '尺码:37,38,39,40,41,42,43', packets: 20, less: true, bought: 11960 }],
          ['hiking-boot', '防水徒步鞋', '溪水没过脚面也是干的', 399, 599, { of: '尺码:39,40,41,42,43' }],
          ['womans-sandal', '细带平底凉鞋', '头层羊皮，第一天就不磨脚', 189, 279, { of: '颜色:杏色,黑;尺码:36,37,38,39' }],
        ],
      },
      {
        name: '箱包配饰',
        icon: 'luggage',
        facts: { 质保: '2 年', 五金: '不掉色', 包装: '附防尘袋' },
        story: '每天跟着你出门的东西，轻一点，结实一点，口袋多一个。',
        care: '皮面用软布干擦，避免与深色衣物长时间摩擦。',
        goods: [
          ['handbag', '托特包 头层牛皮 大容量', '放得下电脑和一把伞', 369, 559, { of: '颜色:焦糖,黑', packets: 30, bought: 10060 }],
          ['luggage', '静音万向轮登机箱 20 寸', '铝框，摔不坏的那种', 329, 499, { of: '颜色:冰川银,墨绿', packets: 25 }],
          ['scarf', '羊毛围巾 200cm', '绕两圈还有余，不扎脖子', 129, 199, { of: '颜色:正红,驼色,藏青', packets: 10, sale: [89, -3, 45], bought: 10240 }],
          ['umbrella', '八骨自动晴雨伞', '一按即开，风里不翻面', 59, 89, { of: '颜色:紫藤,黑胶', sale: [39, -3, 45] }],
          ['sunglasses', '偏光太阳镜', '开车不刺眼，鼻托可调', 149, 229],
        ],
      },
    ],
  },
  {
    id: 105,
    name: '母婴玩具',
    icon: 'teddy-bear',
    merchants: [7, 1],
    shelves: [
      {
        name: '益智玩具',
        icon: 'puzzle-piece',
        facts: { 适用年龄: '3 岁以上', 认证: '国家强制性产品认证', 材质: '食品级涂料' },
        story: '能玩很久的玩具，往往最简单。没有声光电，留给孩子自己想办法的空间。',
        care: '湿布擦拭即可，请勿浸泡。含小零件，请在大人看护下使用。',
        goods: [
          ['teddy-bear', '抱抱熊 60cm 可机洗', '陪睡、陪上学，洗完还是蓬松的', 99, 149, { of: '规格:40cm,60cm+40', packets: 8, bought: 10380 }],
          ['puzzle-piece', '木质中国地图拼图', '拼着拼着就认全了省份', 69, 99, { packets: 5 }],
          ['robot', '积木机器人 628 颗粒', '能站能走，图纸清楚', 159, 239, { packets: 15, less: true }],
          ['kite', '沙燕风筝 送 100 米线', '三级风就能飞，新手友好', 39.9, 59],
        ],
      },
      {
        name: '喂养用品',
        icon: 'baby-bottle',
        facts: { 适用年龄: '0 至 3 岁', 材质: 'PPSU', 消毒方式: '可高温蒸煮' },
        story: '入口的东西，材质先行。每一批都送检，报告就贴在包装盒里。',
        care: '首次使用前请沸水煮五分钟；奶嘴建议三个月更换。',
        goods: [
          ['baby-bottle', '防胀气宽口奶瓶 240ml', '仿母乳奶嘴，宝宝不抗拒', 89, 129, { of: '规格:160ml,240ml+10', packets: 6 }],
          ['bowl-with-spoon', '吸盘辅食碗 带软勺', '吸得牢，掀不翻', 49, 75],
          ['glass-of-milk', '儿童高钙奶 200ml 12 盒', '一盒补一天钙的三分之一', 65.9, 88, { buyers: 2, limit: 2 }],
        ],
      },
      {
        name: '文具童书',
        icon: 'books',
        facts: { 适用年龄: '4 至 12 岁', 纸张: '护眼道林纸', 包装: '礼盒' },
        story: '睡前二十分钟，是一天里最好的时光。选书的人，自己也是两个孩子的妈妈。',
        care: '彩笔用后盖紧笔帽；绘本内页可用橡皮轻擦。',
        goods: [
          ['books', '自然观察绘本 全 8 册', '从一颗种子讲到一座森林', 118, 198, { packets: 10 }],
          ['crayon', '可水洗蜡笔 24 色', '画到墙上也擦得掉', 32.9, 48],
          ['backpack', '护脊减负书包', '净重 680 克，背着不驼背', 189, 289, { of: '颜色:天蓝,樱粉,藏青', packets: 15 }],
          ['kick-scooter', '三轮滑板车 可折叠', '重力转向，摔不着', 199, 299, { of: '颜色:薄荷,奶黄' }],
        ],
      },
    ],
  },
  {
    id: 106,
    name: '营养保健',
    icon: 'pill',
    merchants: [8],
    shelves: [
      {
        name: '膳食营养',
        icon: 'tangerine',
        facts: { 保质期: '24 个月', 食用方法: '每日 1 次，随餐', 提示: '本品不能代替药物' },
        story: '先把饭吃好，再谈补充。配方不堆料，剂量照着膳食指南来。',
        care: '置于儿童拿不到的地方。孕期、哺乳期或正在服药的，请先问医生。',
        goods: [
          ['pill', '复合维生素片 90 片', '一天一片，三个月的量', 98, 158, { packets: 10 }],
          ['tangerine', '维生素 C 软糖 60 粒', '酸酸甜甜，孩子抢着吃', 49.9, 75, { packets: 4 }],
          ['fish', '深海鱼油软胶囊 100 粒', '不反腥，独立小粒好吞咽', 128, 198, { packets: 12, discounts: '2' }],
          ['cup-with-straw', '乳清蛋白粉 900g', '冷水就能摇开，不结块', 199, 289, { of: '口味:香草,可可', packets: 20 }],
        ],
      },
      {
        name: '传统滋补',
        icon: 'herb',
        facts: { 保质期: '12 个月', 储存方式: '阴凉干燥，开封冷藏', 产地: '道地产区' },
        story: '只收道地产区的料，头茬、足干。老师傅说，慢火熬出来的东西，身体知道。',
        care: '隔水炖或温水冲服。糖尿病人请留意含糖量。',
        goods: [
          ['ginger-root', '红糖姜茶 12 条', '现榨小黄姜，一杯下去手脚暖', 39.9, 58, { packets: 3 }],
          ['herb', '宁夏头茬枸杞 500g', '粒大肉厚，泡水不沉底', 69, 98, { packets: 5 }],
          ['jar', '秋梨膏 350g', '八斤梨熬一瓶，润喉不齁甜', 58, 85, { less: true, packets: 8 }],
        ],
      },
      {
        name: '家庭护理',
        icon: 'thermometer',
        facts: { 质保: '2 年', 注册证: '医疗器械备案', 适用场景: '家用' },
        story: '家里的小药箱，平时想不起来，用的时候一刻也等不得。先备好，心里就踏实。',
        care: '使用前请阅读说明书。测量结果仅供参考，不适请及时就医。',
        goods: [
          ['thermometer', '红外额温枪', '一秒出数，夜里静音', 99, 159, { packets: 8 }],
          ['adhesive-bandage', '透气防水创可贴 100 片', '洗手不掉，揭下不疼', 19.9, 32],
          ['stethoscope', '上臂式电子血压计', '大字语音，爸妈自己会用', 199, 299, { packets: 20, buyers: 3, article: 304 }],
          ['sponge', '艾草热敷眼罩 20 片', '四十度，敷二十分钟就困了', 45, 69, { of: '香型:艾草,薰衣草' }],
        ],
      },
    ],
  },
  {
    id: 107,
    name: '家居绿植',
    icon: 'potted-plant',
    merchants: [9, 1],
    shelves: [
      {
        name: '绿植鲜花',
        icon: 'tulip',
        facts: { 养护难度: '新手友好', 光照: '明亮散射光', 售后: '7 天内死苗包补' },
        story: '在温室里练过盆、缓过苗才发货，到家就能摆。随盆附一张养护卡，照着做就行。',
        care: '到家先放阴凉处缓三天。见干见湿，宁可少浇，不可积水。',
        goods: [
          ['potted-plant', '龟背竹 高 60cm 含盆', '客厅一角，立刻有了生气', 79, 119, { of: '花盆:陶土,白瓷+20', packets: 5, article: 307, bought: 10690 }],
          ['cactus', '仙人掌组合 6 盆', '忘了浇水也没关系', 32.8, 48],
          ['tulip', '郁金香鲜切花 20 枝', '花苞期发货，能看十天', 59, 89, { of: '颜色:粉,黄,白', only: jiangZheHu, cities: '310100,330100' }],
          ['bouquet', '每周一花 混合花束 4 次', '每周五送到，不重样', 139, 199, { packets: 10 }],
        ],
      },
      {
        name: '厨房餐具',
        icon: 'shallow-pan-of-food',
        facts: { 适用炉灶: '明火与电磁炉', 质保: '5 年', 清洁: '可用洗碗机' },
        story: '一口好锅能用很多年。份量沉一点，受热匀一点，菜就香一点。',
        care: '首次使用前请开锅养护。用后擦干，避免钢丝球。',
        goods: [
          ['shallow-pan-of-food', '铸铁珐琅锅 24cm', '小火慢炖，肉烂汤浓', 299, 459, { of: '颜色:番茄红,墨绿', packets: 25, article: 305, bought: 9980 }],
          ['kitchen-knife', '三德刀 钼钒钢', '切番茄不用使劲', 129, 199, { packets: 10 }],
          ['chopsticks', '鸡翅木筷子 10 双', '无漆无蜡，越用越亮', 35.9, 55],
          ['fork-and-knife', '不锈钢刀叉 4 人份', '握在手里有分量', 88, 128],
        ],
      },
      {
        name: '居家日用',
        icon: 'basket',
        facts: { 材质: '环保材质', 质保: '1 年', 包装: '简易包装' },
        story: '家里的小事，做好一件是一件。收纳有了去处，周末就不用再大扫除。',
        care: '避免长时间暴晒，湿布擦拭即可。',
        goods: [
          ['bed', '水洗棉四件套', '第一晚就不用等它变软', 259, 399, { of: '颜色:雾蓝,杏色;规格:1.5m,1.8m+30', packets: 20 }],
          ['couch-and-lamp', '落地阅读灯', '光落在书上，不晃眼', 189, 289, { packets: 15 }],
          ['basket', '手工藤编收纳篮 3 件', '毛毯、玩具都有了去处', 79, 118, { packets: 5, less: true }],
          ['broom', '扫把簸箕套装 带刮齿', '头发一刮就下来', 39.9, 59],
        ],
      },
    ],
  },
  {
    id: 108,
    name: '手机数码',
    icon: 'mobile-phone',
    merchants: [10, 1],
    shelves: [
      {
        name: '手机配件',
        icon: 'mobile-phone',
        facts: { 质保: '1 年', 接口: 'USB-C', 包装清单: '主机、数据线、说明书' },
        story: '参数写实测值，不写理论值。到手七天不满意，来回运费我们出。',
        care: '请使用原装或认证充电器，避免高温环境充电。',
        goods: [
          ['mobile-phone', '长续航智能手机 256GB', '5500 毫安时，出门不带充电宝', 1599, 1999, { of: '颜色:雾蓝,曜黑;内存:8GB,12GB+300', packets: 100, limit: 2 }],
          ['battery', '迷你充电宝 10000mAh', '比一支口红重一点，能带上飞机', 89, 139, { of: '颜色:奶白,墨绿', packets: 5 }],
          ['electric-plug', '氮化镓充电头 65W', '手机电脑，一个头就够', 99, 149],
        ],
      },
      {
        name: '影音娱乐',
        icon: 'headphone',
        facts: { 质保: '1 年', 连接方式: '蓝牙 5.3', 续航: '以实测为准' },
        story: '调音师先让妈妈听了一首老歌，她说“像在屋里唱”。那一版，就是现在这一版。',
        care: '长时间佩戴请控制音量。清洁时勿让液体进入。',
        goods: [
          ['headphone', '头戴式降噪耳机', '地铁里也能听见前奏', 399, 599, { of: '颜色:米白,石墨', packets: 30, less: true, bought: 10840 }],
          ['radio', '复古蓝牙音箱', '木纹机身，低音不轰头', 199, 299, { packets: 15, sale: [149, 5, 29] }],
          ['camera', '入门无反相机 单镜头套机', '开机就能拍，直出不用修', 2899, 3499, { packets: 150, stock: 9 }],
          ['studio-microphone', '桌面电容麦克风', '插上就能录，自带防喷罩', 239, 349],
        ],
      },
      {
        name: '电脑办公',
        icon: 'laptop',
        facts: { 质保: '2 年', 系统: '即插即用', 发票: '电子发票' },
        story: '一天要摸八个小时的东西，手感就是生产力。',
        care: '键帽可拔下清洗，请勿整机浸水。',
        goods: [
          ['laptop', '轻薄笔记本 14 英寸', '1.2 公斤，能开一整天会', 4299, 4999, { of: '内存:16GB,32GB+500', packets: 200 }],
          ['keyboard', '矮轴机械键盘 三模', '声音像下小雨，不吵邻座', 329, 469, { of: '轴体:茶轴,红轴', packets: 20 }],
          ['computer-mouse', '人体工学鼠标', '手腕放平，酸痛少一半', 129, 189, { packets: 8 }],
        ],
      },
      {
        name: '智能生活',
        icon: 'watch',
        facts: { 质保: '1 年', 防水: 'IP68', 适配: '安卓与 iOS' },
        story: '不打扰的智能，才是好用的智能。该提醒时轻轻一震，其余时间只是一块表、一盏灯。',
        care: '首次使用请充满电。佩戴过敏请停止使用。',
        goods: [
          ['watch', '运动健康手表', '心率、睡眠、走路导航', 459, 699, { of: '表带:硅胶,皮革+60', packets: 40 }],
          ['light-bulb', '智能灯泡 4 只装', '一句话开关，色温随时辰变', 109, 169],
          ['flashlight', '强光手电 可充电', '照两百米，停电露营都用得上', 69, 99, { packets: 4, sale: [49, -3, 21], stock: 0 }],
        ],
      },
    ],
  },
];

/** Goods that the nearby shops keep in store: fetched or brought home. */
// biome-ignore format: one product a line
export const corner: Shelf[] = [
  {
    name: '零食饮料',
    icon: 'popcorn',
    facts: { 保质期: '见包装', 取货: '到店自取或送货上门' },
    story: '楼下就有，下单半小时能拿到。',
    care: '常温保存，开袋即食。',
    goods: [
      ['popcorn', '焦糖爆米花 桶装', '追剧必备', 12.9, 16],
      ['cup-with-straw', '鲜榨橙汁 450ml', '当天现榨，喝前摇一摇', 15.8, 19.8],
      ['chocolate-bar', '黑巧克力 72%', '微苦回甘', 18.8, 25],
      ['soft-ice-cream', '鲜奶冰淇淋 4 支', '路上不化，附冰袋', 26, 32],
    ],
  },
  {
    name: '早餐乳品',
    icon: 'glass-of-milk',
    facts: { 保质期: '7 天', 取货: '到店自取或送货上门' },
    story: '每天清晨到货，卖完为止。',
    care: '请冷藏保存，当天饮用口感最佳。',
    goods: [
      ['glass-of-milk', '鲜牛奶 950ml', '今早刚到', 16.9, 19.9],
      ['croissant', '黄油可颂 4 只', '门店现烤', 22, 28],
      ['egg', '可生食鸡蛋 10 枚', '煎太阳蛋正好', 18.8, 23],
      ['rice-ball', '海苔饭团 2 只', '早高峰的一口热乎', 13.5, 16],
    ],
  },
  {
    name: '居家急用',
    icon: 'roll-of-paper',
    facts: { 取货: '到店自取或送货上门' },
    story: '突然用完了？下楼拿一个，或者我们送上来。',
    care: '置于干燥处。',
    goods: [
      ['roll-of-paper', '抽纸 6 包', '不掉屑', 19.9, 26],
      ['soap', '抑菌洗手液 500ml', '泡沫绵密', 16.8, 22],
      ['umbrella-with-rain-drops', '应急雨伞', '下雨天的好邻居价', 25, 39],
      ['battery', '碱性电池 8 节', '遥控器和门锁都能用', 18, 25],
    ],
  },
  {
    name: '现做热饮',
    icon: 'hot-beverage',
    facts: { 保质期: '当日饮用', 取货: '到店自取或送货上门' },
    story: '下单才开始做，路上刚好不烫嘴。',
    care: '请在两小时内饮用。',
    goods: [
      ['hot-beverage', '现磨拿铁', '深烘豆，奶泡细', 15.9, 19, { of: '杯型:中杯,大杯+3;温度:热,冰' }],
      ['bubble-tea', '黑糖珍珠奶茶', '珍珠每两小时煮一锅', 13.9, 17, { of: '甜度:七分甜,全糖,三分甜,不另外加糖（按门店配方）' }],
      ['dumpling', '现包鲜肉小馄饨', '每天限量，每人两份', 16, 20, { limit: 2 }],
    ],
  },
];

/** What the mall sells to its dealers first. Pages know these goods by their numbers, and no column lists them. */
export const dealersShelf: Shelf = {
  name: '经销专供',
  icon: 'wrapped-gift',
  facts: { 保质期: '12 个月', 储存方式: '阴凉干燥处', 发货: '整箱发货' },
  story: '厂家直发的整箱好物，授权经销商优先供货。每一批都留样送检，报告随箱附上。',
  care: '收货时请当面清点；破损请在 48 小时内联系客服。',
  goods: [],
};

// biome-ignore format: one product a line
export const dealersGoods: [id: number, row: Row][] = [
  [1217, ['wrapped-gift', '经销大礼包 十二件装', '首批进货的全系列好物，一箱配齐', 1980, 2680, { bought: 186 }]],
  [2140, ['red-envelope', '经销小礼包 四件装', '先试一箱，合适再多进', 498, 680, { bought: 322 }]],
  [2815, ['honey-pot', '百花蜜 整箱 6 瓶', '一年只取一次，结晶细腻', 268, 360, { bought: 94 }]],
  [879, ['teacup-without-handle', '高山乌龙茶 整箱 8 罐', '清香耐泡，送礼自饮都体面', 356, 480, { bought: 71 }]],
  [2100, ['steaming-bowl', '手工空心挂面 整箱 20 把', '久煮不坨，早餐十分钟', 158, 219, { bought: 240 }]],
  [810, ['chestnut', '糖炒栗仁 整箱 30 袋', '开袋即食，粉糯香甜', 189, 258, { bought: 133 }]],
  [1164, ['lotion-bottle', '山茶花身体乳 整箱 12 瓶', '清爽不黏，四季都能用', 468, 699, { bought: 58 }]],
  [2198, ['soap', '橄榄精油皂 整箱 24 块', '冷制皂，泡沫细腻', 228, 320, { bought: 87 }]],
  [2816, ['bowl-with-spoon', '五谷代餐粉 整箱 10 罐', '低糖配方，冲泡即饮', 399, 560, { bought: 65 }]],
  [2205, ['sheaf-of-rice', '有机小米 整箱 10 袋', '新米熬粥，米油厚厚一层', 176, 238, { bought: 119 }]],
  [474, ['olive', '特级初榨橄榄油 整箱 6 瓶', '冷榨，凉拌热炒都行', 528, 720, { bought: 76 }]],
];

/** Packages of an earlier campaign, whose pages name them by their numbers, beside some of the dealers' goods. */
export const packageShelf: Shelf = {
  name: '达人礼包',
  icon: 'wrapped-gift',
  facts: { 发货: '48 小时内', 包装: '礼盒装' },
  story: '为新达人挑的一套，买回家就能用上。',
  care: '请按各件商品的说明保存。',
  goods: [],
};

// biome-ignore format: one product a line
export const packages: [id: number, row: Row][] = [
  [1287, ['honey-pot', '达人礼包 槐花蜜三罐装', '春夏秋各一罐', 299, 429, { packets: 30 }]],
  [947, ['teapot', '达人礼包 紫砂茶具一套', '一壶四杯，附茶巾', 599, 899, { packets: 50, less: true }]],
  [503, ['scarf', '达人礼包 羊毛围巾两条', '他一条，你一条', 399, 568]],
  [862, ['cooked-rice', '达人礼包 新米与杂粮 12 斤', '够一家人吃一个月', 199, 269]],
  [898, ['soap', '达人礼包 洗护六件套', '从头到脚，换季不干', 239, 358]],
  [1303, ['olive', '达人礼包 初榨橄榄油两瓶', '冷榨，凉拌最好', 259, 368]],
  [861, ['peanuts', '达人礼包 坚果大箱 3 斤', '每日一把，独立小包', 199, 289]],
  [1216, ['baby-bottle', '达人礼包 宝宝新生套装', '第一个月用得到的都在', 459, 699]],
];
