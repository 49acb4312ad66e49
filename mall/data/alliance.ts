/*
 * Builds the alliance in memory from hand-written tables: a flat list of categories, a map of
 * merchants and a map of their offers. createAlliance has to work in that order, because a
 * merchant finds its category ids by name in the list, and an offer takes its type from the
 * merchant's main category. Generated branches fill the other cities, and generated offers go to
 * merchants without one of their own. The tables refer to categories by name and to merchants by
 * id, so a change to either must be made wherever it is mentioned.
 */
import type { Category, Detail, Merchant, Offer } from '../../src/alliance/records';
import type { Point } from '../geography';
import { scatter } from './picks';

/** A merchant of the alliance, where members pay over the counter. */
export interface AllianceMerchant extends Merchant {
  /**
   * With mainCategor these two form the path through three levels of categories. For 面食点心 the ids
   * are 1, 7 and 8; twoCategor is 0 when the part has no parts of its own.
   */
  oneCategor: number;
  twoCategor: number;
}

/** Everything about the merchants around, but for the orders at them. */
export interface Alliance {
  /**
   * All levels lie flat in one list; fid is the id of the category above, or 0 for a main one.
   */
  categories: Category[];
  /**
   * Keyed by the merchant's id. An order looks up its merchant here, and through userId the member
   * who receives the money.
   */
  merchants: Map<number, AllianceMerchant>;
  offers: Map<number, Offer>;
}

/** A part is one category below a main one, by its name, icon and parts of its own. */
type Part = [name: string, icon: string, parts?: string[]];

/**
 * The order decides the ids, since createCategories counts up as it walks a main category, its
 * parts and their parts: 美食 is 1, 米饭小炒 2, 杭帮菜 3 and 火锅串串 6. An entry put in the middle moves all
 * ids after it. A banner is split at its slashes into an icon and three texts, so no text may
 * contain a slash.
 */
const tree: [name: string, icon: string, banners: string[], parts: Part[]][] = [
  [
    '美食',
    'pot-of-food',
    [
      'pot-of-food/天冷了/去巷口喝碗热汤/满 50 减 10',
      'shrimp/今晚吃鲜/江南河虾上市了/红包可抵现金',
      'bubble-tea/三点一刻/去喝点好的/第二杯半价',
    ],
    [
      ['米饭小炒', 'cooked-rice', ['杭帮菜', '湘菜', '川菜']],
      ['火锅串串', 'oden'],
      ['面食点心', 'dumpling', ['面馆', '饺子馄饨', '糕团']],
      ['咖啡茶饮', 'bubble-tea', ['咖啡', '奶茶']],
      ['面包甜品', 'cupcake'],
      ['快餐简餐', 'hamburger'],
      ['日韩料理', 'sushi'],
      ['江鲜海味', 'shrimp'],
      ['烧烤夜宵', 'meat-on-bone'],
      ['素食轻食', 'green-salad'],
    ],
  ],
  [
    '酒店',
    'hotel',
    ['hotel/周末不回家/住到湖边去/含双人早餐'],
    [
      ['舒适酒店', 'hotel'],
      ['民宿客栈', 'house-with-garden'],
      ['亲子度假', 'desert-island'],
    ],
  ],
  [
    '娱乐',
    'microphone',
    ['clapper-board/今晚看什么/两张票一桶爆米花/69.9 元起'],
    [
      ['电影演出', 'clapper-board'],
      ['K歌聚会', 'microphone'],
      ['桌游密室', 'game-die'],
      ['运动健身', 'basketball'],
      ['亲子乐园', 'ferris-wheel'],
      ['户外露营', 'tent'],
      ['洗浴汗蒸', 'bathtub'],
    ],
  ],
  [
    '丽人',
    'nail-polish',
    [],
    [
      ['美发造型', 'barber-pole'],
      ['美甲美睫', 'nail-polish'],
      ['皮肤护理', 'lotion-bottle'],
    ],
  ],
  [
    '生活',
    'basket',
    [],
    [
      ['洗衣护理', 'basket', ['衣物清洗', '床品清洗']],
      ['维修安装', 'wrench'],
      ['鲜花绿植', 'bouquet'],
      ['宠物服务', 'dog-face'],
    ],
  ],
];

/**
 * The three names are copied onto each merchant of the city; middle is the origin from which a
 * merchant's offsets in metres are counted.
 */
interface City {
  province: string;
  city: string;
  region: string;
  middle: Point;
}

/** Where a phone may be. The first one has merchants with names of their own. */
const cities: City[] = [
  place('浙江省', '杭州市', '拱墅区', 120.1551, 30.2741),
  place('上海市', '上海市', '黄浦区', 121.4737, 31.2304),
  place('北京市', '北京市', '东城区', 116.4074, 39.9042),
  place('广东省', '广州市', '越秀区', 113.2644, 23.1291),
  place('四川省', '成都市', '锦江区', 104.0668, 30.5728),
  place('湖北省', '仙桃市', '', 113.4543, 30.3627),
];

/**
 * This has to stay a function declaration: it is hoisted, so cities above can call it while the
 * module loads. A const would not be set yet, and loading would throw.
 */
function place(province: string, city: string, region: string, lng: number, lat: number): City {
  return { province, city, region, middle: { lng, lat } };
}

/**
 * part must name a category directly below a main one, because its fid is taken as the main
 * category. Negative east and north mean west and south.
 */
type Row = [
  id: number,
  name: string,
  icon: string,
  part: string,
  describe: string,
  street: string,
  /** From the city's middle, in metres. */
  east: number,
  north: number,
  details: string,
];

/**
 * Ids must stay below 200, where the branches begin: a later merchant with the same id would
 * replace the earlier one in the map. The id also decides which member owns the shop.
 */
const named: Row[] = [
  [
    ...row(1, '巷口面馆', 'steaming-bowl', '面食点心', '片儿川现炒浇头，汤头每天五点起熬'),
    ...at('中山北路 62 号', 90, 88),
    '开了十九年的小面馆。面条每天早上手擀，汤头用筒骨和老母鸡熬足六个钟头。每天 6:30 至 20:30。',
  ],
  [
    ...row(2, '青禾理发', 'barber-pole', '美发造型', '老师傅剪头，不推销不办卡'),
    ...at('体育场路 218 号', -210, 160),
    '剪一次大约四十分钟，先洗后剪。周二休息，其余每天 9:00 至 20:00。',
  ],
  [
    ...row(101, '青团记 · 河坊街老店', 'dango', '面食点心', '手工青团、定胜糕，当天做当天卖完'),
    ...at('环城北路 41 号', 610, 540),
    '艾草是清明前采的，一锅一锅现蒸。下午四点以后口味不全，请早。',
  ],
  [
    ...row(102, '半山手冲咖啡', 'hot-beverage', '咖啡茶饮', '自家烘豆，二楼靠窗看得见运河'),
    ...at('朝晖路 97 号', -240, 252),
    '每周二烘豆，每周四上新。带自己的杯子来，减三元。',
  ],
  [
    ...row(103, '老墙门杭帮菜', 'pot-of-food', '米饭小炒', '东坡肉炖足三个钟头，一桌四人正好'),
    ...at('武林路 305 号', -820, -310),
    '三层老墙门，十二张桌。周末请提前一天订位，自带酒水不收服务费。',
  ],
  [
    ...row(104, '小满洗衣', 'basket', '洗衣护理', '上门取送，羽绒服和窗帘都能洗'),
    ...at('文晖路 152 号', 330, 1180),
    '早上取，第二天晚上送回。洗坏照价赔，扣子掉了免费补。',
  ],
  [
    ...row(105, '运河小渔馆', 'fish', '江鲜海味', '鲜鱼现杀，鱼头豆腐汤管添'),
    ...at('丽水路 58 号', -690, 1054),
    '老板每天三点去码头挑鱼。想吃什么鱼，上午打个电话留着。',
  ],
  [
    ...row(106, '麦田烘焙', 'bread', '面包甜品', '下午四点出炉第二批吐司'),
    ...at('建国北路 266 号', 1420, -1000),
    '天然酵种，低温发酵一夜。不用香精，也不放隔夜。',
  ],
  [
    ...row(107, '九宫格老火锅', 'oden', '火锅串串', '牛油锅底现炒，毛肚当天到'),
    ...at('凤起路 388 号', 900, -1750),
    '微辣就很辣。不能吃辣的朋友可以点番茄锅。',
  ],
  [
    ...row(108, '阿木汉堡', 'hamburger', '快餐简餐', '牛肉饼现绞现煎，中午十分钟出餐'),
    ...at('延安路 511 号', -1300, -1800),
    '工作日 11:00 至 14:00 有午市套餐。',
  ],
  [
    ...row(109, '山本寿司屋', 'sushi', '日韩料理', '八个座位的板前寿司，晚市请预订'),
    ...at('庆春路 120 号', 2000, -1400),
    '午市 11:30 开始，晚市分两场。对海鲜过敏请提前说。',
  ],
  [
    ...row(110, '炭火小院', 'meat-on-bone', '烧烤夜宵', '果木炭慢烤，营业到凌晨两点'),
    ...at('沈半路 77 号', -900, 2700),
    '院子里可以带狗。下雨天有棚。',
  ],
  [
    ...row(111, '青蔬轻食', 'green-salad', '素食轻食', '每天四种谷物、九种时蔬，自己搭'),
    ...at('莫干山路 142 号', -2500, 1900),
    '每碗都标了热量。酱汁另放。',
  ],
  [
    ...row(112, '外婆的馄饨摊', 'dumpling', '面食点心', '鲜肉小馄饨，皮薄得透光'),
    ...at('长庆街 18 号', 760, -3300),
    '只卖早饭和夜宵，卖完就收摊。',
  ],
  [
    ...row(113, '茶铺子', 'bubble-tea', '咖啡茶饮', '龙井鲜奶茶，不加奶精'),
    ...at('湖墅南路 301 号', -1600, 3600),
    '可以只要三分糖，也可以不要糖。',
  ],
  [
    ...row(120, '湖边小住', 'hotel', '舒适酒店', '推窗见湖，步行三分钟到断桥'),
    ...at('北山街 36 号', -2200, -1500),
    '共二十六间房，房间里有手冲壶和当地的茶。下午两点入住，中午十二点退房。',
  ],
  [
    ...row(121, '竹里人家', 'house-with-garden', '民宿客栈', '山脚下六间房，早上有现磨豆浆'),
    ...at('梅家坞 112 号', -6800, -5200),
    '院子里种着竹子和一棵老柿树。自驾可以停到门口。',
  ],
  [
    ...row(130, '星光影城', 'clapper-board', '电影演出', '七个厅，周二全天半价'),
    ...at('中山北路 632 号', 420, 980),
    '提前十五分钟到就来得及，停车三小时免费。',
  ],
  [
    ...row(131, '麦霸练歌房', 'microphone', 'K歌聚会', '下午场三小时，含小食'),
    ...at('凤起路 201 号', -510, -1620),
    '一共十八间房，最大的能坐二十人。',
  ],
  [
    ...row(132, '桌边一局', 'game-die', '桌游密室', '三百多款桌游，店员会教'),
    ...at('天目山路 7 号', -1900, 240),
    '新手也不用怕，店员会陪第一局。',
  ],
  [
    ...row(140, '指尖', 'nail-polish', '美甲美睫', '一个人的小店，做一位约一位'),
    ...at('孩儿巷 98 号', -700, -900),
    '一小时左右做好，不满意当场改。',
  ],
  [
    ...row(150, '一枝花店', 'bouquet', '鲜花绿植', '每周三到新花，包月送到家'),
    ...at('杭大路 33 号', -1700, -300),
    '看着当天的花搭，不做假花篮。',
  ],
];

/**
 * as const keeps the result a tuple of five, so the spreads in named can be checked against Row
 * place by place. An ordinary array type would lose the length and the order.
 */
function row(id: number, name: string, icon: string, part: string, describe: string) {
  return [id, name, icon, part, describe] as const;
}
function at(street: string, east: number, north: number) {
  return [street, east, north] as const;
}

/** Houses that are in every city. */
const chains: [name: string, icon: string, part: string, describe: string][] = [
  ['老街面馆', 'steaming-bowl', '面食点心', '一碗热汤面，从早卖到晚'],
  ['小院家常菜', 'cooked-rice', '米饭小炒', '三菜一汤，像回家吃饭'],
  ['日出咖啡', 'hot-beverage', '咖啡茶饮', '早上七点开门，拿铁十五元'],
  ['麦香面包房', 'croissant', '面包甜品', '可颂每两小时出一炉'],
  ['安睡酒店', 'hotel', '舒适酒店', '出门就是地铁口'],
  ['光影电影院', 'clapper-board', '电影演出', '周二全天半价'],
  ['快剪十五分', 'barber-pole', '美发造型', '不推销，剪完就走'],
  ['净衣坊', 'basket', '洗衣护理', '今天送洗，明天来取'],
];

/** A group of what an offer holds: "主食:片儿川*1=26|卤蛋*1=3" */
type Contents = string;

/**
 * integral is the number of red packets that may go against price; placeAllianceOrder accepts
 * either none or exactly this many. Offer 1002 thus costs 49, or 41 with 8 red packets.
 */
type OfferRow = [
  id: number,
  merchant: number,
  title: string,
  describe: string,
  icon: string,
  price: number,
  marketPrice: number,
  integral: number,
  contents: Contents[],
];

/**
 * Where contents carry prices, each is the total of its line, and together they make marketPrice:
 * two coffees for 50 and a cake for 18 give the 68 of offer 1002. Ids stay below 2000, as
 * generated offers take 2000 plus the merchant's id.
 */
const offered: OfferRow[] = [
  [
    1001,
    101,
    '手工青团礼盒 8 只',
    '豆沙四只，蛋黄肉松四只',
    'dango',
    36,
    48,
    0,
    ['礼盒:豆沙青团*4=20|蛋黄肉松青团*4=28'],
  ],
  [
    1002,
    102,
    '双人手冲套餐',
    '两杯手冲，一份当日蛋糕',
    'hot-beverage',
    49,
    68,
    8,
    ['饮品:手冲咖啡（豆子任选）*2=50', '点心:当日蛋糕*1=18'],
  ],
  [
    1003,
    103,
    '四人桌餐：东坡肉、龙井虾仁、片儿川',
    '六菜一汤，米饭管饱',
    'pot-of-food',
    268,
    368,
    30,
    ['热菜:东坡肉*4=72|龙井虾仁*1=128|西湖醋鱼*1=88|清炒时蔬*1=28', '主食:片儿川*1=32|米饭*4=20'],
  ],
  [1004, 104, '羽绒服清洗一件', '上门取送，烘干蓬松', 'coat', 88, 108, 0, []],
  [
    1005,
    103,
    '双人下午茶',
    '桂花糕、定胜糕和一壶九曲红梅',
    'shortcake',
    128,
    168,
    12,
    ['点心:桂花糕*2=36|定胜糕*4=32', '茶:九曲红梅*1=100'],
  ],
  [1006, 104, '床品四件套清洗', '高温除螨，单独一缸', 'bed', 45, 60, 5, []],
  [
    1011,
    1,
    '招牌片儿川',
    '雪菜、笋片、里脊，现炒浇头',
    'steaming-bowl',
    32,
    38,
    6,
    ['面:片儿川（大碗）*1=32', '小菜:脆萝卜*1=3|卤蛋*1=3'],
  ],
  [
    1012,
    1,
    '虾爆鳝面',
    '鳝片先爆后烩，河虾当天现剥',
    'shrimp',
    58,
    68,
    10,
    ['面:虾爆鳝面*1=65', '小菜:脆萝卜*1=3'],
  ],
  [1013, 1, '鲜肉煎饺 12 只', '底脆皮薄，配一碟米醋', 'dumpling', 24, 30, 4, ['点心:鲜肉煎饺*12=30']],
  [
    1014,
    1,
    '双人早餐',
    '两碗小馄饨，一笼小笼',
    'teacup-without-handle',
    29.9,
    42,
    0,
    ['早餐:鲜肉小馄饨*2=24|小笼包*1=18'],
  ],
  [1021, 2, '男士剪发一次', '洗、剪、吹，老师傅亲自剪', 'barber-pole', 48, 68, 8, []],
  [
    1051,
    105,
    '鱼头豆腐双人餐',
    '三斤左右的鱼头，汤可以添',
    'fish',
    118,
    158,
    18,
    ['热菜:鱼头豆腐汤*1=98|油爆河虾*1=48', '主食:米饭*2=12'],
  ],
  [1061, 106, '牛奶吐司一条', '下午四点现烤，可以切片', 'bread', 19.8, 26, 3, ['面包:牛奶吐司*1=26']],
  [
    1071,
    107,
    '四人火锅套餐',
    '牛油锅底，十二样菜',
    'oden',
    299,
    426,
    40,
    ['锅底:牛油锅*1=68', '荤菜:鲜毛肚*1=78|肥牛*2=116|虾滑*1=58', '素菜:时蔬拼盘*2=56|豆皮*1=18|红薯粉*2=32'],
  ],
  [
    1201,
    120,
    '湖景大床房一晚',
    '含双人早餐，可免费取消',
    'bed',
    468,
    688,
    68,
    [
      '房间:湖景大床房，28 平方米|1.8 米大床，可住两位成人',
      '早餐:免费双人早餐，7:00 至 10:00',
      '服务:免费停车|免费取消（入住前一天 18:00 以前）',
    ],
  ],
  [
    1202,
    120,
    '亲子家庭房一晚',
    '大床加小床，送一张儿童门票',
    'teddy-bear',
    598,
    828,
    0,
    ['房间:家庭房，36 平方米|1.8 米大床和 1.2 米小床', '早餐:三人早餐，儿童免费'],
  ],
  [
    1211,
    121,
    '竹林小屋一晚',
    '早上有现磨豆浆和烧饼',
    'house-with-garden',
    328,
    458,
    30,
    ['房间:竹林小屋，22 平方米', '早餐:免费双人早餐'],
  ],
  [
    1301,
    130,
    '双人电影票套餐',
    '2D、3D 通用，含一桶爆米花',
    'clapper-board',
    69.9,
    118,
    10,
    ['套餐:电影票（2D/3D）*2=90|大桶爆米花*1=28', '更多信息:节假日通用，首映场除外。\n凭券码在自助机取票。'],
  ],
  [
    1311,
    131,
    '下午欢唱三小时',
    '中包，六人以内，含小食',
    'microphone',
    128,
    238,
    20,
    ['欢唱:中包三小时*1=180', '小食:果盘*1=38|爆米花*1=20'],
  ],
  [
    1321,
    132,
    '桌游畅玩一下午',
    '每人一杯饮料，店员教规则',
    'game-die',
    39,
    58,
    0,
    ['畅玩:13:00 至 18:00 不限时*1=40|饮料*1=18'],
  ],
  [1401, 140, '纯色美甲', '修形、护理、上色，含卸甲', 'nail-polish', 88, 138, 10, []],
  [1501, 150, '每周一花', '四周四束，每周三送到', 'bouquet', 99, 156, 12, []],
];

/** What a merchant offers who has nothing of his own in the list above, by the main category. */
const usual: Record<string, [type: number, title: string, describe: string, contents: Contents[]]> = {
  美食: [1, '招牌双人套餐', '店里点得最多的几样', ['套餐:招牌主食*2=56|小菜*2=16|饮料*2=16']],
  酒店: [2, '标准大床房一晚', '含双人早餐', ['房间:大床房，25 平方米', '早餐:免费双人早餐']],
  娱乐: [3, '双人畅玩套票', '周末也能用', ['套票:入场券*2=80|饮料*2=24']],
  丽人: [101, '基础护理一次', '约一小时', []],
  生活: [101, '上门服务一次', '两公里内免费上门', []],
};

/**
 * A main category that is missing here, such as 丽人, gets type 101 in createOffers. The types in
 * usual repeat these numbers, so the two tables must agree.
 */
const kinds: Record<string, number> = { 美食: 1, 酒店: 2, 娱乐: 3 };

export function createAlliance(files: string): Alliance {
  // Encoding keeps Chinese text and spaces valid in a path. It also turns a comma inside a part
  // into %2C, so commas can separate the URLs in rotaryImage, images and rotationChart.
  const drawn = (kind: string, ...parts: string[]) =>
    `${files}/${kind}/${parts.map(encodeURIComponent).join('/')}.svg`;
  const categories = createCategories(drawn);
  const byName = (name: string) => categories.find((category) => category.name === name);

  const merchants = new Map<number, AllianceMerchant>();
  // An unknown part does not throw: all three category ids become 0, mainOf finds no name, and the
  // merchant gets no generated offer.
  const open = ([id, name, icon, part, describe, street, east, north, details]: Row, city: City) => {
    const category = byName(part);
    // middle is taken out so that the spread below adds just province, city and region.
    const { middle, ...region } = city;
    // Odd ids belong to member 4, even ones to member 5. A degree of longitude shrinks with the
    // cosine of the latitude: at 30.2741 it is about 96,140 metres, so 90 metres east add about
    // 0.00094 to anglex. Without the cosine, merchants would lie too close to the middle from east
    // to west.
    merchants.set(id, {
      id,
      userId: 4 + (id % 2 ? 0 : 1),
      alliancesName: name,
      alliancesDescribe: describe,
      logo: drawn('logos', icon),
      rotaryImage: [
        drawn('tiles', '375x170', icon, '', ''),
        drawn('goods', icon, '3'),
        drawn('goods', icon, '4'),
      ].join(),
      ...region,
      detailedAddress: street,
      anglex: middle.lng + east / (111_320 * Math.cos((middle.lat * Math.PI) / 180)),
      angley: middle.lat + north / 110_574,
      contactsPhone: `0571-8700${1000 + id}`,
      details: `<p><br></p><p>${details}</p>`,
      mainCategor: category?.fid ?? 0,
      oneCategor: category?.id ?? 0,
      twoCategor: categories.find(({ fid }) => fid === category?.id)?.id ?? 0,
    });
  };
  // The list of cities must not be empty. The first city takes all the named merchants and no
  // branches of the chains; the others get the branches alone.
  const [first, ...others] = cities as [City, ...City[]];
  for (const one of named) open(one, first);
  for (const [number, city] of others.entries())
    for (const [place, [name, icon, part, describe]] of chains.entries()) {
      // slice drops the 市 at the end, so 上海市 gives 老街面馆 · 上海店. This name is also the key for the
      // scattered numbers below, and later for the price of the branch's offer.
      const branch = `${name} · ${city.city.slice(0, -1)}店`;
      // Taking off half the limit lets a branch lie on either side of the middle. The added n
      // gives north a key of its own, as the two calls would otherwise be identical.
      const [east, north] = [scatter(branch, 2600) - 1300, scatter(`${branch}n`, 2600) - 1300];
      const street = `人民路 ${12 + scatter(branch, 400)} 号`;
      const about = '每天 9:00 至 21:00。红包可以抵现金，结账时告诉店员就好。';
      // Each city has a block of twenty ids: 上海市 uses 200 to 207 and 北京市 220 to 227. With more
      // than twenty chains a block would run into the next one and merchants would be overwritten.
      open([200 + number * 20 + place, branch, icon, part, describe, street, east, north, about], city);
    }
  return { categories, merchants, offers: createOffers(merchants, categories, drawn) };
}

type Draw = (kind: string, ...parts: string[]) => string;

function createCategories(drawn: Draw): Category[] {
  const categories: Category[] = [];
  const add = (fid: number, name: string, image: string, rotationChart = '', state = 1) => {
    // Counting from 1 leaves 0 free to mean that there is no category above.
    const id = categories.length + 1;
    categories.push({ id, fid, name, image, state, rotationChart });
    return id;
  };
  for (const [name, icon, banners, parts] of tree) {
    const charts = banners.map((banner) => drawn('banners', ...banner.split('/')));
    const main = add(0, name, drawn('icons', icon), charts.join());
    for (const [name, icon, smaller = []] of parts) {
      const part = add(main, name, drawn('icons', icon));
      // Smaller parts have no icon of their own and take that of the part above: 杭帮菜 shows
      // cooked-rice.
      for (const name of smaller) add(part, name, drawn('icons', icon));
    }
  }
  // One that the alliance is still preparing.
  add(0, '汽车', drawn('icons', 'wrench'), '', 2);
  return categories;
}

function createOffers(
  merchants: Map<number, AllianceMerchant>,
  categories: Category[],
  drawn: Draw,
): Map<number, Offer> {
  const offers = new Map<number, Offer>();
  // Both passes build their offers here. Type 101 describes itself in content; the other types
  // leave that empty and get the common notes after their contents.
  const add = (
    [id, merchantId, title, describe, icon, price, marketPrice, integral, contents]: OfferRow,
    type: number,
  ) => {
    const merchant = merchants.get(merchantId);
    // A row whose merchant does not exist is dropped without an error.
    if (!merchant) return;
    offers.set(id, {
      id,
      productType: type,
      coverImage: drawn('goods', icon),
      title,
      describe,
      price,
      integral,
      alliancesId: merchant.id,
      alliancesName: merchant.alliancesName,
      alliancesBusiness: merchant,
      halfYearSales: 40 + scatter(title, 900),
      images: [drawn('goods', icon, '4'), drawn('goods', icon, '3'), drawn('goods', icon, '2')].join(),
      content:
        type === 101 ? `<p>${describe}。</p><p>到店出示订单即可使用，上门服务请提前一天预约。</p>` : '',
      marketPrice,
      alliancesProductMains: [...contents.flatMap(detailsOf), ...(type === 101 ? [] : notes)],
    });
  };
  const mainOf = ({ mainCategor }: AllianceMerchant) =>
    categories.find(({ id }) => id === mainCategor)?.name ?? '';
  for (const one of offered) {
    const merchant = merchants.get(one[1]);
    if (merchant) add(one, kinds[mainOf(merchant)] ?? 101);
  }
  // This must be gathered between the two passes. Before the first it would be empty, and
  // merchants with offers of their own would get a usual one besides.
  const busy = new Set([...offers.values()].map(({ alliancesId }) => alliancesId));
  for (const merchant of merchants.values()) {
    const own = usual[mainOf(merchant)];
    if (busy.has(merchant.id) || !own) continue;
    const [type, title, describe, contents] = own;
    // The merchant does not keep the name of its icon, so it is read back from the logo's URL: a
    // path ending in /logos/oden.svg gives oden.
    const icon = /([\w-]+)\.svg$/.exec(merchant.logo)?.[1] ?? '';
    const price = 48 + scatter(merchant.alliancesName, 60);
    add([2000 + merchant.id, merchant.id, title, describe, icon, price, price + 28, 8, contents], type);
  }
  return offers;
}

/** "主食:片儿川*1=26|米饭" are two lines of the group "主食". */
function detailsOf(contents: Contents): Detail[] {
  // The capturing group makes split return the title and everything after the first colon, so
  // later colons survive: 畅玩:13:00 至 18:00 has the title 畅玩. The s flag lets the dot cross line
  // breaks; without it the second line of 更多信息 would be lost.
  const [typeTitle = '', lines = ''] = contents.split(/:(.*)/s);
  return lines.split('|').map((line) => {
    // Splits at * or = before a digit or dot and then goes by position: 豆沙青团*4=20 gives the name,
    // 4 and 20. A price therefore needs a number before it, as 米饭=5 would mean five pieces without
    // a price. A bare name gets zeros and isPrice 0.
    const [typeContent = '', number, price] = line.split(/[*=](?=[\d.]+)/);
    return {
      mainType: 1,
      typeTitle,
      typeContent,
      typeNumber: Number(number ?? 0),
      typePrice: Number(price ?? 0),
      isPrice: price ? 1 : 0,
    };
  });
}

/**
 * mainType 2 sets these apart from the contents of an offer, which detailsOf marks with 1.
 */
const note = (typeTitle: string, typeContent: string): Detail => ({
  ...{ mainType: 2, typeTitle, typeContent },
  ...{ typeNumber: 0, typePrice: 0, isPrice: 0 },
});

/**
 * The spread in createOffers copies references, so the offers share these objects, and a change to
 * one would show in all offers that carry the notes.
 */
const notes = [
  note('有效期', '购买后 90 天内'),
  note('使用时间', '每天营业时间内\n法定节假日通用'),
  note('使用规则', '无需预约，高峰时段可能需要等位'),
  note('使用规则', '每张订单限用一次，不与店内其他优惠同享'),
  note('使用规则', '未使用可随时申请退款'),
];
