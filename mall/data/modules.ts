/*
 * Builds the page layouts of the mall in memory: lists of modules for the columns of the home page
 * and for the numbered pages. It first indexes products by the icon in their cover, so that the
 * layouts can name goods by icon and still get real ids and covers. Small helpers turn icons,
 * texts and addresses into items, and one of them turns those into JSON text under the next id.
 * The helpers share the index and the id counter, so the index has to be filled before a layout is
 * built.
 */
import type { Product } from './products';

/** A part of a page as the mall's page builder keeps it. */
export interface PageModule {
  /**
   * Unique across columns and pages, since both draw on one counter.
   */
  id: number;
  mould_id: number;
  /**
   * Empty unless a topic page fills it with several texts joined by ##.
   */
  title: string;
  /** JSON text, of a shape that depends on `mould_id`. */
  content: string;
}

export interface Arrangements {
  /** By column of the home page. */
  columns: Map<number, PageModule[]>;
  /** By page: 1 the member centre and the draw page, 2 the sign-in page, from 3 on the topics. */
  pages: Map<number, PageModule[]>;
}

/**
 * Flat values only, so an item goes into JSON text and back unchanged. Anything nested has to be
 * put in as JSON text itself.
 */
type Item = Record<string, string | number>;

/** What the operator has arranged: every kind of module stands somewhere. */
export function createModules(files: string, products: Iterable<Product>): Arrangements {
  // Goes through the products just once, so a one-shot iterator such as a map's values() will do.
  const byIcon = new Map<string, Product>();
  for (const product of products) {
    // Takes the name between /goods/ and .svg: a cover ending in /goods/honey-pot.svg gives
    // honey-pot. A cover of another form gives an empty name, which no layout asks for.
    const icon = /\/goods\/(.+)\.svg/.exec(product.product_cover_image)?.[1] ?? '';
    // The first product with an icon wins, so the order of the products decides which one a layout
    // shows. Those with is_autarky set are passed over and can't be reached by icon.
    if (!product.is_autarky && !byIcon.has(icon)) byIcon.set(icon, product);
  }
  // Raised before use, so the first module gets 9001. Ids follow the order in which the layouts
  // below are written: a module put in early shifts the ids after it.
  let id = 9000;

  // The content becomes text here and now, so changing an item afterwards has no effect on the
  // module. Keys whose value is undefined are dropped from it.
  const module = (mould_id: number, content: unknown, title = ''): PageModule => {
    id += 1;
    return { id, mould_id, title, content: JSON.stringify(content) };
  };
  // Each part is encoded on its own, so a slash or a Chinese text in it stays within one path
  // segment. Empty parts still count: a tile without title and line ends in handbag//.svg, which
  // keeps the other parts in their places.
  const drawn = (kind: string, ...parts: string[]) =>
    `${files}/${kind}/${parts.map(encodeURIComponent).join('/')}.svg`;
  // Without a view the path has no further segment: goods('headphone') ends in
  // goods/headphone.svg, and goods('headphone', '2') in goods/headphone/2.svg.
  const goods = (icon: string, view = '') => drawn('goods', icon, ...(view ? [view] : []));
  // The icon must be one that the index has. A miss doesn't throw here but ends up in the address.
  const page = (icon: string) => `goodDetails/${byIcon.get(icon)?.id}`;
  // shelf(104, 4) gives 1044/104/4, and shelf(101) gives 1010/101/0. The place has to be a single
  // digit: 10 in department 101 would make 1020, the number of department 102 itself.
  const shelf = (department: number, place = 0) =>
    `sortProductListShow/${department * 10 + place}/${department}/${place}`;
  /** A poster of a size in pixels, with its text in it. */
  const poster = (
    size: string,
    icon: string,
    title: string,
    line: string,
    url: string,
    more?: Item,
  ): Item => ({
    pic: drawn('tiles', size, icon, title, line),
    title,
    url,
    ...more,
  });
  // To give extras but keep the product's own page as the link, pass undefined for the url, which
  // brings in the default. The extras are spread last and so replace what is set before them, as
  // the hiking boot does with its picture.
  const item = (icon: string, title: string, subtitle = '', url = page(icon), more?: Item): Item => ({
    pic: goods(icon),
    title,
    subtitle,
    url,
    ...more,
  });

  // Makes the content for a list of products from icon names separated by single spaces; their
  // order is the order shown in the list. The products are JSON text inside content that becomes
  // JSON text again, so a reader has to parse twice.
  const chosen = (icons: string, ratio = '1', view = '') => {
    const entries = icons.split(' ').map((icon) => {
      // The cast hides a missing product from the type checker. An icon that no indexed product
      // has would throw here and stop the whole build, so a product that leaves the catalogue must
      // leave the layouts too.
      const { id, product_cover_image } = byIcon.get(icon) as Product;
      // A view changes coverImage only: for headphone with view 2 it is goods/headphone/2.svg,
      // while product_cover_image stays the product's own.
      return { id, product_cover_image, coverImage: view ? goods(icon, view) : product_cover_image };
    });
    return [{ ratio, chooseProduct: JSON.stringify(entries) }];
  };
  const strip = (icons: string) => module(6, chosen(icons));
  // A view left out arrives as undefined and falls back to the empty default, so the product's own
  // cover is used.
  const listFlow = (ratio: string, icons: string, view?: string) => module(14, chosen(icons, ratio, view));
  const waterfall = (icons: string, ratio?: string) => module(15, chosen(icons, ratio));
  // Content is a list of lists even for one text, the shape that the other modules of kind 19
  // below have as well.
  const heading = (title: string, url = '#') =>
    module(19, [[{ title, url, textalign: 'left', display: 'text' }]]);
  const centred = (title: string) =>
    module(19, [[{ title, url: '#', textalign: 'center', display: 'text' }]]);
  // Each item gets a list of its own, so three posters become [[a], [b], [c]]. The adverts below
  // put theirs into one list, [[a, b]]; the two shapes aren't interchangeable.
  const slides = (...items: Item[]) =>
    module(
      16,
      items.map((one) => [one]),
    );
  const icons = (...entries: [icon: string, title: string, url: string][]) =>
    module(
      17,
      entries.map(([icon, title, url]) => [{ pic: drawn('icons', icon), title, url }]),
    );
  const adverts = (...items: Item[]) => module(20, [items]);
  // Article ids go in as one text in the given order: 307 and 305 become '307,305'.
  const news = (...ids: number[]) => module(30, [{ chooseArticleID: ids.join(',') }]);
  // As with chosen products, the articles are JSON text within JSON text. The titles are copied in
  // by hand and don't follow a change to the article.
  const ticker = (articles: [id: number, title: string][]) =>
    module(18, [
      { chooseLogo: '', chooseArticle: JSON.stringify(articles.map(([id, title]) => ({ id, title }))) },
    ]);
  // Has no items, but its content is still valid JSON, an empty list.
  const spacer = () => module(21, []);

  // The keys are column numbers, and each list runs from the top of the page down. All of it is
  // evaluated at once, so a bad icon in one column fails every column. Where one item leads to two
  // goods, as the sunglasses and the umbrella do, both addresses stand in its url with a semicolon
  // between them.
  const columns: Record<number, PageModule[]> = {
    229: [
      adverts(poster('375x110', 'convenience-store', '楼下就有，半小时到', '满 30 元免运费', 'nearshops')),
    ],
    230: [
      slides(
        poster('351x138', 'honey-pot', '山里的第一口·当季土蜂蜜', '会员价再享 9 折', page('honey-pot')),
        poster(
          '351x138',
          'strawberry',
          '清早摘下·当天发出',
          '丹东奶油草莓，限时 39.9 元',
          page('strawberry'),
        ),
        poster(
          '351x138',
          'dragon',
          '端午安康·好礼成双',
          '节令好物，满 199 减 30',
          'pubIndex.html?p=duanwu&id=5',
        ),
      ),
      icons(
        ['red-apple', '水果生鲜', shelf(101)],
        ['cooked-rice', '粮油干货', shelf(102)],
        ['lipstick', '美妆护肤', shelf(103)],
        ['handbag', '箱包配饰', shelf(104, 4)],
        ['teddy-bear', '母婴玩具', shelf(105)],
      ),
      icons(
        ['convenience-store', '附近商家', 'alliance/index.html'],
        ['ticket', '领券中心', 'coupon'],
        ['wrapped-gift', '签到有礼', 'pubIndex.html?p=signIn'],
      ),
      ticker([
        [309, '会员日来了：每月 18 日全场满 199 减 30'],
        [302, '草莓为什么要清早摘'],
        [304, '给爸妈挑血压计，记住这四条'],
      ]),
      heading('限时抢购', 'flashsale'),
      strip('strawberry soap scarf umbrella peanuts'),
      spacer(),
      module(7, [
        [
          item('teapot', '明前茶到了', '新会员立减 15', undefined, { subpic: goods('chestnut') }),
          item('running-shoe', '春日跑步'),
          item('bouquet', '每周一花'),
        ],
      ]),
      heading('会员都在买', shelf(102)),
      waterfall('cooked-rice bed watermelon coat handbag egg'),
      heading('慢慢挑，好好用', shelf(107, 2)),
      listFlow('2', 'shallow-pan-of-food potted-plant headphone', '2'),
      heading('送给爸妈'),
      waterfall('stethoscope herb hot-beverage jar', '2'),
    ],
    231: [
      adverts(poster('375x150', 'shrimp', '今晚吃点鲜的', '冷链直达，坏果包赔', shelf(101, 3))),
      module(25, [
        [{ title: '当季水果', url: shelf(101, 1), signType: 1 }],
        [{ title: '时令蔬菜', url: shelf(101, 2), signType: 0 }],
        [{ title: '肉禽水产', url: shelf(101, 3), signType: 2 }],
        [{ title: '粮油调味', url: shelf(102, 4) }],
        [{ title: '山货零食', url: shelf(102, 2) }],
        [{ title: '茶酒冲饮', url: shelf(102, 3) }],
        [{ title: '番茄牛腩怎么炖', url: 'mallInforDetail/305', signType: 1 }],
      ]),
      heading('正在抢', 'flashsale'),
      module(24, chosen('strawberry peanuts grapes')),
      module(11, [
        [
          item('mango', '芒果季', '', undefined, { textalign: 'center' }),
          item('cherries', '大樱桃', '', undefined, { textalign: 'center' }),
          item('tangerine', '蜜橘', '', undefined, { showtitle: '0' }),
        ],
      ]),
      centred('厨房里的好搭档'),
      waterfall('tomato brown-mushroom cut-of-meat olive', '2'),
    ],
    232: [
      slides(poster('351x138', 'potted-plant', '把春天搬回家', '满两盆包邮', shelf(107, 1))),
      module(8, [
        [
          item('bed', '换季床品', '第一晚就软', undefined, {
            subpic: goods('couch-and-lamp'),
            subpic1: goods('basket'),
          }),
          item('shallow-pan-of-food', '一口好锅', '小火慢炖', undefined, {
            subpic: goods('kitchen-knife'),
            subpic1: goods('chopsticks'),
          }),
        ],
      ]),
      module(26, [
        [
          poster('176x188', 'tulip', '花开十天', '花苞期发货', page('tulip')),
          poster('176x94', 'cactus', '懒人绿植', '忘了浇水也行', page('cactus')),
          poster('88x94', 'broom', '清洁', '', page('broom')),
          poster('88x94', 'basket', '收纳', '', page('basket')),
        ],
      ]),
      heading('编辑部在用', shelf(107)),
      listFlow('1', 'shallow-pan-of-food couch-and-lamp basket'),
      news(307, 305),
    ],
    233: [
      module(12, [
        [
          item('lotion-bottle', '换季维稳', '泛红退散', undefined, { subpic: goods('droplet') }),
          item('lipstick', '口红自由', '四色任选', undefined, { subpic: goods('nail-polish') }),
        ],
      ]),
      module(27, [
        [{ title: '面部护肤', pic: drawn('icons', 'lotion-bottle'), url: shelf(103, 1) }],
        [{ title: '彩妆香氛', pic: drawn('icons', 'lipstick'), url: shelf(103, 2) }],
        [{ title: '洗护个护', pic: drawn('icons', 'bubbles'), url: shelf(103, 3) }],
        [{ title: '限时', pic: drawn('icons', 'alarm-clock'), url: 'flashsale' }],
      ]),
      module(13, [
        [
          item('rose', '纯露', '湿敷很舒服'),
          item('soap', '洁面', '不紧绷'),
          item('candle', '香薰', '静一静'),
          item('bubbles', '沐浴', '冲水快'),
        ],
      ]),
      module(19, [
        [
          {
            display: 'image',
            pic: drawn('tiles', '375x44', 'sparkles', '这一季的主角', ''),
            title: '这一季的主角',
            url: '#',
          },
        ],
      ]),
      listFlow('3', 'lipstick droplet'),
    ],
    234: [
      module(5, [
        [
          poster('176x180', 'dress', '有风的日子', '亚麻收腰连衣裙', page('dress')),
          poster('176x90', 't-shirt', '一件好 T 恤', '260 克重磅棉', page('t-shirt')),
          poster('176x90', 'running-shoe', '走，去跑步', '单只 220 克', page('running-shoe')),
        ],
      ]),
      module(10, [
        [
          { title: '包里乾坤', pic: drawn('tiles', '160x80', 'handbag', '', ''), url: page('handbag') },
          {
            title: '晴天｜雨天',
            pic: drawn('tiles', '160x80', 'umbrella', '', ''),
            url: `${page('sunglasses')};${page('umbrella')}`,
          },
        ],
      ]),
      module(9, [
        [
          {
            title: '女装上新',
            pic: drawn('tiles', '330x110', 'womans-clothes', '轻、垂、透气', '重磅真丝'),
            url: shelf(104, 1),
          },
          {
            title: '出门装备',
            pic: drawn('tiles', '330x110', 'luggage', '说走就走', '静音万向轮'),
            url: shelf(104, 4),
          },
          item('hiking-boot', '脚下的路', '防水、耐磨', shelf(104, 3), {
            pic: drawn('tiles', '160x80', 'hiking-boot', '', ''),
            subpic: drawn('tiles', '160x80', 'womans-sandal', '', ''),
          }),
        ],
      ]),
      module(29, [
        [
          poster('171x64', 'ticket', '满 199 减 30', '服饰通用', 'coupon'),
          poster('171x64', 'coin', '红包抵现', '每天签到领', 'pubIndex.html?p=signIn'),
        ],
      ]),
      module(28, [
        [
          poster('171x96', 'scarf', '围巾专场', '限时 89 元起', page('scarf')),
          poster('171x96', 'necktie', '体面一点', '真丝提花', page('necktie')),
        ],
      ]),
      heading('衣橱常青款', shelf(104)),
      listFlow('1', 'coat jeans t-shirt'),
    ],
    235: [
      slides(
        poster('351x138', 'headphone', '地铁里·也能听见前奏', '头戴降噪耳机，直降 30', page('headphone')),
        poster('351x138', 'camera', '开机就能拍', '入门无反相机', page('camera')),
      ),
      module(22, [
        [
          item('battery', '充电宝', '能上飞机'),
          item('keyboard', '键盘', '像下小雨'),
          item('watch', '手表', '轻轻一震'),
          item('light-bulb', '灯泡', '一句话开'),
        ],
      ]),
      heading('整点秒杀', 'flashsale'),
      module(31, chosen('strawberry radio flashlight mirror')),
      spacer(),
    ],
    236: [
      adverts(
        poster('375x110', 'ticket', '好券天天领', '可与红包叠加', 'coupon'),
        poster('375x80', 'game-die', '去小程序里抽一张', '每天三次', 'coupon', {
          toMiniPro: 1,
          inputMargin: '0,20',
        }),
      ),
    ],
    237: [
      module(19, [
        [
          {
            display: 'image',
            ratio: '2',
            inputMargin: '20,20',
            pic: drawn('tiles', '375x120', 'party-popper', '本周活动', '附近门店一起参加'),
            title: '本周活动',
            url: 'pubIndex.html?p=duanwu&id=3',
          },
        ],
      ]),
    ],
  };

  // The same content as a strip on the home page, but under kind 1 instead of 6.
  const pageStrip = (icons: string) => module(1, chosen(icons));
  // Keys 3 and 5 are the ids that the links to pubIndex.html in columns 237 and 230 carry, so
  // renumber both sides together. The two topics spread an advert and then set the title; the
  // other way round, the advert's empty title would win. That outer title belongs to the module,
  // while the one inside the poster's extras replaces the item's title and leaves the text drawn
  // in the picture as it was.
  const pages: Record<number, PageModule[]> = {
    1: [heading('为您挑的', shelf(102)), waterfall('honey-pot t-shirt baby-bottle olive')],
    2: [heading('红包这样花', 'flashsale'), pageStrip('umbrella soap grapes egg peanuts')],
    3: [
      {
        ...adverts(
          poster('375x230', 'party-popper', '会员日·满 199 减 30', '每月 18 日零点开始', 'coupon', {
            title: '会员日banner#fde9df',
          }),
        ),
        title: '会员日##会员日：满 199 减 30##每月 18 日，全场满 199 减 30##优惠券可与红包叠加，记得叫上家人',
      },
      centred('先抢这几样'),
      module(24, chosen('strawberry scarf umbrella')),
      centred('满减凑单'),
      waterfall('peanuts egg toothbrush salt'),
    ],
    5: [
      {
        ...adverts(
          poster('375x230', 'dragon', '端午安康·好礼成双', '粽叶飘香，节令好物已备齐', 'coupon', {
            title: '端午banner#e4f1dc',
          }),
        ),
        title: `端午##端午好物##端午安康：节令好物满 199 减 30##米、茶、鲜果，一次备齐##${drawn('goods', 'rice-ball')}`,
      },
      pageStrip('cooked-rice teapot egg watermelon honey-pot'),
      centred('一桌团圆饭'),
      listFlow('2', 'crab cut-of-meat shrimp'),
      centred('带回家的礼'),
      waterfall('teapot honey-pot herb jar'),
      centred('节日里读一读'),
      news(301, 306),
    ],
  };

  // Object.entries hands the keys over as text. Without Number, a lookup such as get(230) would
  // find nothing, since a Map tells 230 from '230'.
  const byNumber = (lists: Record<number, PageModule[]>) =>
    new Map(Object.entries(lists).map(([number, list]) => [Number(number), list]));
  return { columns: byNumber(columns), pages: byNumber(pages) };
}
