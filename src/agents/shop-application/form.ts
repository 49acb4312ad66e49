/** A question of the form. What answers it goes to the mall under `name`. */
export interface Field {
  label: string;
  name: string;
  type: 'text' | 'selectText' | 'select' | 'file' | 'files' | 'radio' | 'checkbox';
  /** It has to be answered before the member goes on. */
  require?: true;
  /** Takes several pictures. */
  multiple?: true;
  /** It is asked only where another answer calls for it. */
  box?: Box;
  /** The keyboard that fits the answer. */
  keyboard?: 'tel' | 'numeric';
}

/** What belongs together shares a card. */
export interface Step {
  groupname: string;
  cards: Field[][];
}

export interface ShopForm {
  title: string;
  /** 1: a person's shop, 2: a company's. */
  merchantType: '1' | '2';
  /** The dictionary with what a shop can promise its customers. */
  promises: number;
  form_data: Step[];
}

/** The member's answers, by the names of their fields. */
export type Answers = Record<string, string>;

/** The answer that opens each box. */
const boxes = {
  notthreebox: ['isThreeinone', '1'],
  threebox: ['isThreeinone', '0'],
  qualifybox: ['qualifyCertificate', '1'],
  brandbox: ['trademarkType', '2'],
} as const;
type Box = keyof typeof boxes;

export function isAsked({ box }: Field, answers: Answers): boolean {
  if (!box) return true;
  const [name, opening] = boxes[box];
  return answers[name] === opening;
}

export const optionsOf = ({ name }: Field): [value: string, text: string][] =>
  name === 'trademarkType'
    ? [
        ['1', '自有商标'],
        ['2', '授权商标'],
      ]
    : [
        ['1', '是'],
        ['0', '否'],
      ];

/** A licence that doesn't run out says so in place of its last day. */
export const forEver = '长期';

export const regionFields = ['merchantProvinceCode', 'merchantCityCode', 'merchantRegionCode'] as const;

/** What a field sends, each with what the member reads as long as it is empty. */
export function promptsOf({ type, name, label }: Field): [name: string, prompt: string][] {
  if (type === 'text') return [[name, `请输入${label}`]];
  if (type === 'selectText') return [[name, `请选择${label}`]];
  if (type === 'file') return [[name, `请上传${label}`]];
  if (type === 'files')
    return [
      [`${name}front`, `请上传${label}正面图`],
      [`${name}back`, `请上传${label}反面图`],
    ];
  if (type === 'select')
    return [
      [regionFields[0], '请选择省份'],
      [regionFields[1], '请选择城市'],
      [regionFields[2], '请选择地区'],
    ];
  return [];
}

const fieldsOf = ({ cards }: Step) => cards.flat();

/** What the member is asked for before he can leave a step: first what everybody answers, then what his case calls for. */
export function check_input(step: Step, answers: Answers): string | undefined {
  const asked = fieldsOf(step).filter((field) => field.require && isAsked(field, answers));
  const inTurn = [...asked.filter(({ box }) => !box), ...asked.filter(({ box }) => box)];
  return inTurn.flatMap(promptsOf).find(([name]) => !answers[name]?.trim())?.[1];
}

/** The fields of a form that hold pictures, by the names under which these are sent. */
export const pictureFields = ({ form_data }: ShopForm): { name: string; multiple?: true }[] =>
  form_data
    .flatMap(fieldsOf)
    .filter(({ type }) => type === 'file' || type === 'files')
    .flatMap((field) => promptsOf(field).map(([name]) => ({ name, multiple: field.multiple })));

/** All others, with what they hold at the beginning. */
export const textFields = ({ form_data }: ShopForm): [name: string, first: string][] =>
  form_data.flatMap(fieldsOf).flatMap((field): [string, string][] => {
    if (field.type === 'radio' || field.type === 'checkbox') return [[field.name, '1']];
    if (field.type === 'file' || field.type === 'files') return [];
    return promptsOf(field).map(([name]) => [name, '']);
  });

/** The numbers of his and his partners' IDs. */
export const idNumbers = ['proxyCard', 'manageCard'];

/** Where the shop lies: the map is asked for its point once the member has left this step. */
export const addressStep = ({ form_data }: ShopForm): number =>
  form_data.findIndex((step) => fieldsOf(step).some(({ name }) => name === 'merchantAddress'));

const text = (label: string, name: string, more?: Partial<Field>): Field => ({
  label,
  name,
  type: 'text',
  require: true,
  ...more,
});
const picture = (label: string, name: string, more?: Partial<Field>): Field => ({
  ...text(label, name, more),
  type: 'file',
});
const idCard = (label: string, name: string): Field => ({ ...text(label, name), type: 'files' });
const option = (label: string, name: string, more?: Partial<Field>): Field => ({
  label,
  name,
  type: 'radio',
  ...more,
});
/** Several pictures of a licence that some goods need. */
const licences = (label: string, name: string): Field => ({
  label,
  name,
  type: 'file',
  multiple: true,
  box: 'qualifybox',
});

const shop: Field[][] = [
  [
    text('店铺名称', 'merchantName'),
    picture('店铺LOGO', 'merchantLogo'),
    picture('店铺门店主图', 'merchantImage'),
  ],
  [
    text('店铺联系人', 'merchantContacts'),
    text('店铺联系电话', 'merchantPhone', { keyboard: 'tel' }),
    { ...text('发布栏目', 'merchantColumn'), type: 'selectText' },
  ],
  [
    { ...text('所在城市', 'code'), type: 'select' },
    text('店铺地址', 'merchantAddress'),
    text('最大配送距离(米)', 'angleOther', { keyboard: 'numeric' }),
    { ...text('商户保证', 'merchantAttributeId'), type: 'selectText' },
  ],
];

export const individual: ShopForm = {
  title: '个人开店',
  merchantType: '1',
  promises: 1,
  form_data: [
    { groupname: '店铺信息', cards: shop },
    {
      groupname: '开店人基本信息',
      cards: [
        [idCard('身份证件像', 'manageCard')],
        [text('开店人姓名', 'manageName'), text('身份证件号', 'manageCard')],
      ],
    },
  ],
};

const old = { box: 'threebox' } as const;

export const enterprise: ShopForm = {
  title: '企业开店',
  merchantType: '2',
  promises: 11,
  form_data: [
    {
      groupname: '企业法定代表人基本信息',
      cards: [
        [text('代表人手机号', 'proxyPhone', { keyboard: 'tel' }), idCard('代表人身份证件像', 'proxyCard')],
        [text('代表人姓名', 'proxyName'), text('代表人身份证件号', 'proxyCard')],
      ],
    },
    {
      groupname: '店铺管理人基本信息',
      cards: [
        [idCard('身份证件像', 'manageCard')],
        [text('管理人姓名', 'manageName'), text('管理人身份证件号', 'manageCard')],
      ],
    },
    { groupname: '店铺基本信息', cards: shop },
    {
      groupname: '入驻企业信息',
      cards: [
        [
          picture('营业执照', 'businessLicense'),
          option('是否三合一证件', 'isThreeinone', { require: true }),
          text('公司名称', 'companyname'),
          text('统一社会信用代码', 'unifiedCreditcode', { box: 'notthreebox' }),
          text('营业执照注册号', 'businessLicenseNumber', old),
          text('营业期限', 'businessLicenseDeadline', old),
          text('组织机构代码', 'organicCodeNumber', old),
          text('纳税人识别码', 'taxRegCertifyNumber', old),
          text('组织机构代码证有效期', 'organicCodeDeadline', old),
          picture('组织机构代码证', 'organicCode', old),
          picture('税务登记证明', 'taxRegCertify', old),
        ],
        [picture('开户许可证或基本账户存款凭证:', 'openingPermit', { multiple: true })],
        [
          { label: '资质证件类', name: 'qualifyCertificate', type: 'checkbox', require: true },
          licences('生产许可证', 'productLicense'),
          licences('检测报告', 'testReport'),
          licences('食品经营许可证', 'food_businessLicense'),
          licences('授权书', 'autoCertificate'),
          licences('批发许可证', 'wholesaleLicense'),
        ],
      ],
    },
    {
      groupname: '商标信息上传',
      cards: [
        [
          option('商标类型', 'trademarkType'),
          text('商标注册号', 'trademarkNumber', { require: undefined }),
          picture('商标注册证明', 'trademarkCertificate', { require: undefined }),
          picture('品牌授权证明', 'brandCertificate', { require: undefined, box: 'brandbox' }),
        ],
      ],
    },
  ],
};

export const enterpriseTypes = [
  '旗舰店: 经营1个自有品牌或者1级授权品牌旗舰店',
  '专卖店: 经营1个自有品牌或者授权销售专卖店（不超过2级）',
  '专营店: 经营1个或多个自有/他人品牌的专营店',
  '普通店: 普通企业店铺',
];
