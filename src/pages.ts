import { upgradeForms } from './promotions/upgrade';
import type { Outline, PageRow } from './shell/loader/loader';
import type { Actions } from './shell/navigation/actions';
import type { Tenant } from './tenants/tenant';

/** What the shell has to know of a page, also of one that it leads to. */
export interface ShellRow {
  /** Has no document of its own: the generic page `pubIndex` shows it, and finds it by the parameter `p`. */
  screen?: boolean;
  /** Open to guests. Any other page sends them to sign in. */
  notLoginPage?: boolean;
  /**
   * Shared in WeChat by its own address with these parameters, without which it would show something else. Pages that
   * mean nothing to others lead to the home page instead, and so do those that are closed to guests.
   */
  shareSelfPage?: string[];
  /** Sets the share menus itself, once it knows what it shows. */
  sharesByItself?: boolean;
  /** The tab bar leads there. In the app its web view stays alive, and is asked for this when it is shown again. */
  tab?: true | keyof Actions;
  /** Back leads a visitor there who has come from nowhere in the shop. Else it is home. */
  parent?: string;
  /** The colour of the phone's status bar, or the name of one of the theme's. Else it is white. */
  statusBar?: string;
  /** The transparent web view of the page that lies over a live picture. It closes what is below it, too. */
  overlay?: string;
  /** Another site hands a member's session over in the page's address, which nobody else may learn. */
  takesSession?: boolean;
  /** One of the forms through which a guest becomes a member, or gets his password back. */
  signsIn?: boolean;
}

/** What the build has to know of a page's document. */
export interface DocumentRow extends PageRow, Pick<ShellRow, 'takesSession'> {
  /** The form of what it shows. It is drawn in outlines until that is there, `cards` where nothing else is said. */
  outline:
    | Outline
    | 'home'
    | 'centre'
    | 'product'
    | 'sections'
    | 'side-menu'
    | 'balance'
    | 'talk'
    | 'festival'
    | 'topic'
    | 'sign-in'
    | 'level-cards'
    | 'nine-cells'
    | 'tabs-amount'
    | 'picture';
  /** Begins without a title bar. */
  isBare?: boolean;
}

/** What of a tenant's mall decides what is special about a page. */
type Mall = Pick<Tenant, 'campaigns' | 'upgradePage'>;

interface Row extends Partial<DocumentRow>, Omit<ShellRow, 'notLoginPage' | 'statusBar'> {
  /** `'campaigns'`: only in malls that run them. */
  notLoginPage?: true | 'campaigns';
  statusBar?: string | ((mall: Mall) => string | undefined);
}

/** A wheel of fortune. */
const wheel: Row = {
  outline: 'festival',
  isBare: true,
  screen: true,
  notLoginPage: true,
  shareSelfPage: [],
  statusBar: '#c9241a',
};

/**
 * Every page by its key, the name of its document, with all that is special about it: one row a line, sorted. Its logic
 * is `src/<room>/<logic key>.page.tsx`.
 */
const pages: Record<string, Row> = {
  aboutUs: { outline: 'text', notLoginPage: true },
  act817: {
    outline: 'festival',
    isBare: true,
    notLoginPage: true,
    shareSelfPage: [],
    // Below a title bar it begins white.
    statusBar: ({ upgradePage: { form } }) => (upgradeForms[form].title ? undefined : '#af002b'),
  },
  activity: { isBare: true, base: 'runtime+com', cache: 'calendar', sharedStyle: 'loader' },
  addStock: {},
  agant_self_order: { logic: 'agentSelfOrder' },
  agentCount: {},
  agentCountDetail: {},
  agentOrder: { style: 'order' },
  agentProfit: {},
  agreement: { outline: 'text', screen: true, notLoginPage: 'campaigns', shareSelfPage: [] },
  'alliance/classify': { outline: 'rows', cache: 'version', notLoginPage: true },
  'alliance/goodsDetails': { outline: 'product', notLoginPage: true },
  'alliance/index': { outline: 'home', isBare: true, logic: 'mindex', notLoginPage: true },
  'alliance/location': { outline: 'text', cache: 'version', notLoginPage: true },
  'alliance/offlinePay': { outline: 'form' },
  'alliance/payResult': { outline: 'goods-rows', cache: 'version' },
  'alliance/sort': { outline: 'side-menu', notLoginPage: true },
  'alliance/store': { outline: 'product', isBare: true, notLoginPage: true },
  'alliance/transfer': { base: 'content', takesSession: true, notLoginPage: true },
  amendUserInfo: { outline: 'form' },
  answer: { outline: 'nine-cells', base: 'runtime+com' },
  applyAuthorize: { outline: 'form' },
  bindInfo: { outline: 'rows' },
  binding: { outline: 'form', logic: 'alipay_binding' },
  buycount: { outline: 'rows' },
  cart: { base: 'runtime', joiner: '-', sharedStyle: 'loader', tab: 'cart_init' },
  cash: { outline: 'tabs-amount' },
  cash_backup: { outline: 'tabs-amount', screen: true },
  cloudstore: { outline: 'rows', screen: true },
  collect: { outline: 'rows' },
  compass: {},
  coupon: { notLoginPage: true },
  donePayment: { outline: 'detail' },
  duanwu: { outline: 'topic', isBare: true, screen: true, notLoginPage: 'campaigns' },
  ensurePurchase: { outline: 'detail' },
  enterprise: { outline: 'form' },
  esProblem: {
    outline: 'rows',
    base: 'runtime+com',
    notLoginPage: 'campaigns',
    shareSelfPage: [],
    statusBar: '#ec3e3e',
  },
  exchange: { outline: 'balance' },
  exchange_details: { outline: 'rows', logic: 'exchangeDetails' },
  fans: { outline: 'rows' },
  feedback: { outline: 'form' },
  flashsale: { outline: 'goods-rows', notLoginPage: true },
  forgetPsw: { outline: 'form', notLoginPage: true, shareSelfPage: [], signsIn: true },
  generationPay: { outline: 'form', style: 'donePayment' },
  goodCommentList: { notLoginPage: true, shareSelfPage: ['goodId'] },
  goodComments: { outline: 'form' },
  goodDetails: {
    outline: 'product',
    isBare: true,
    base: 'runtime',
    cache: 't',
    sharedStyle: 'loader',
    notLoginPage: true,
    sharesByItself: true,
  },
  index: {
    outline: 'home',
    isBare: true,
    base: 'home',
    cache: 't',
    sharedStyle: 'loader',
    notLoginPage: true,
    shareSelfPage: [],
    sharesByItself: true,
    tab: 'signIn.init',
  },
  index1: { outline: 'home', isBare: true, screen: true, notLoginPage: true, shareSelfPage: [] },
  individ: { outline: 'form' },
  integral: { outline: 'tabs-amount', logic: 'cash1', style: 'cash' },
  inventory: { outline: 'rows' },
  inventory_detail: {},
  liveList: { base: 'runtime' },
  livePlayback: { outline: 'picture', isBare: true, base: 'runtime', statusBar: '#1d120c' },
  livePlayer: {
    outline: 'picture',
    isBare: true,
    base: 'runtime',
    statusBar: '#1d120c',
    overlay: 'c_player',
  },
  livePusher: {
    outline: 'picture',
    isBare: true,
    base: 'runtime',
    statusBar: '#1d120c',
    overlay: 'c_pusher',
  },
  login: { outline: 'form', isBare: true, joiner: '-', notLoginPage: true, shareSelfPage: [], signsIn: true },
  logisticsInfo: { outline: 'detail' },
  makeAddress: { outline: 'form' },
  mallInforDetail: { outline: 'text', notLoginPage: true, parent: 'mallInformation' },
  mallInformation: { notLoginPage: true, shareSelfPage: [], sharesByItself: true },
  map: { cache: 'version' },
  message: { outline: 'rows', base: 'runtime', joiner: '-', sharedStyle: 'loader', tab: true },
  messageDetails: { outline: 'text' },
  modifyPicture: { outline: 'form' },
  modifyPsw: { outline: 'form' },
  modifyPsw_list: { outline: 'rows', cache: 'version', style: 'bindInfo' },
  moneybag: { outline: 'balance', screen: true },
  nearshops: { outline: 'rows', cache: 'version', notLoginPage: true },
  noviceBaike: { outline: 'rows', notLoginPage: true, shareSelfPage: [], statusBar: '#ec3e3e' },
  offlinePay: { outline: 'form', notLoginPage: true },
  offlineStore: { outline: 'side-menu', notLoginPage: true },
  opentype: { outline: 'rows' },
  order: { base: 'runtime+com' },
  order1: { style: 'order' },
  orderDetail: { outline: 'detail', style: 'order_detail' },
  order_detail: { outline: 'detail' },
  paymentSuccess: { outline: 'goods-grid', base: 'runtime', sharedStyle: 'loader' },
  perBonus: { outline: 'text', screen: true },
  personal: {
    outline: 'centre',
    isBare: true,
    base: 'runtime',
    joiner: '-',
    cache: 't',
    sharedStyle: 'loader',
    tab: 'personal.init',
    statusBar: '--leather-top',
  },
  pubIndex: { base: 'generic', cache: 't', sharedStyle: 'loader' },
  purse: { outline: 'balance', screen: true },
  purse2: { outline: 'balance', screen: true },
  ratio_history: { outline: 'rows', logic: 'ratioHstory' },
  receiptCode: { outline: 'code' },
  refund: { outline: 'form' },
  refundChoose: { outline: 'rows' },
  refundLogistic: { outline: 'form' },
  regionOrder: {},
  register: { outline: 'form', isBare: true, notLoginPage: true, shareSelfPage: [], signsIn: true },
  rotaryDraw: {
    outline: 'festival',
    isBare: true,
    base: 'runtime',
    sharedStyle: 'loader',
    notLoginPage: true,
    statusBar: '#c9241a',
  },
  rotaryDraw1: wheel,
  rotaryDraw2: wheel,
  rotaryDraw3: wheel,
  rule: { outline: 'text', cache: 'version', notLoginPage: 'campaigns' },
  search: { outline: 'goods-grid', notLoginPage: true, shareSelfPage: [] },
  seckill: { outline: 'goods-rows', screen: true, notLoginPage: 'campaigns', shareSelfPage: [] },
  selfMade: {},
  service: { outline: 'talk' },
  setting: { outline: 'rows' },
  shoppingAddress: { outline: 'rows' },
  signIn: {
    outline: 'sign-in',
    isBare: true,
    screen: true,
    notLoginPage: 'campaigns',
    shareSelfPage: [],
    statusBar: '--accent-deep',
  },
  snap: { notLoginPage: true },
  snap1: { cache: 'version', notLoginPage: true },
  sort: {
    outline: 'sections',
    isBare: true,
    base: 'runtime',
    joiner: '-',
    sharedStyle: 'loader',
    notLoginPage: true,
    shareSelfPage: [],
    tab: true,
  },
  sort1: { outline: 'side-menu', notLoginPage: true, shareSelfPage: [] },
  sortProductListShow: {
    outline: 'goods-grid',
    notLoginPage: true,
    shareSelfPage: ['id', 'fid', 'index'],
    sharesByItself: true,
  },
  stock: { outline: 'form' },
  store: {
    outline: 'goods-grid',
    isBare: true,
    notLoginPage: true,
    shareSelfPage: ['id'],
    statusBar: '#4f4b47',
  },
  subsidy: { screen: true, notLoginPage: 'campaigns', shareSelfPage: [] },
  teamProduct: { outline: 'form' },
  test: { cache: 'version' },
  thirdParty: { outline: 'text', isBare: true, notLoginPage: true },
  trainReg: { outline: 'festival', isBare: true, screen: true, notLoginPage: 'campaigns', shareSelfPage: [] },
  transHangSale: { outline: 'rows', screen: true },
  transOrder: { outline: 'rows', screen: true },
  transPayment: { outline: 'form', screen: true },
  transRecord: { outline: 'rows', screen: true },
  transSearch: { outline: 'rows', screen: true },
  transStore: { outline: 'rows', screen: true },
  transStoreDetail: { outline: 'detail', screen: true },
  transTransfer: { outline: 'form', screen: true },
  transaction: { outline: 'rows', screen: true },
  transfer: { cache: 'version', notLoginPage: true, takesSession: true },
  userCoupon: {},
  verify: { outline: 'rows', logic: 'verification' },
  verify_affirm: { outline: 'detail', logic: 'verifyAffirm' },
  verify_detail: { outline: 'detail' },
  videoDetail: {
    outline: 'picture',
    isBare: true,
    base: 'runtime+com',
    notLoginPage: true,
    sharesByItself: true,
    parent: 'videoList',
    statusBar: '#000000',
  },
  videoList: {
    outline: 'goods-grid',
    isBare: true,
    base: 'runtime+com',
    sharedStyle: 'loader',
    notLoginPage: true,
    sharesByItself: true,
    tab: true,
  },
  vipGood: {
    outline: 'balance',
    screen: true,
    notLoginPage: 'campaigns',
    shareSelfPage: ['id'],
    statusBar: '--leather-top',
  },
  vipList: { outline: 'level-cards', screen: true, notLoginPage: 'campaigns', shareSelfPage: [] },
  wallet: { outline: 'rows' },
  walletGroup: { outline: 'rows' },
  websocket: { outline: 'talk', style: 'service' },
  websocketList: { outline: 'rows' },
  withdrawal: { outline: 'tabs-amount' },
  wx: { cache: 'version', notLoginPage: true },
};

const rows = Object.entries(pages);

const allianceFolder = 'alliance/';
const allianceHome = 'alliance/index';

/** The keys of the screens that only the generic page shows. */
export const screens = rows.flatMap(([key, { screen }]) => (screen ? key : []));

/** What the generic page is drawn in until one of its screens is there. */
export const screenForms: Record<string, Pick<DocumentRow, 'outline' | 'isBare'>> = Object.fromEntries(
  rows.flatMap(([key, { screen, outline = 'cards', isBare }]) =>
    screen ? [[key, { outline, isBare }]] : [],
  ),
);

/** Every document by its name. */
export function documentRows(): Record<string, DocumentRow> {
  const documents = rows.filter(([, { screen }]) => !screen);
  return Object.fromEntries(documents.map(([key, row]) => [key, documentRow(key, row)]));
}

function documentRow(key: string, row: Row): DocumentRow {
  const folder = key.startsWith(allianceFolder) ? allianceFolder : '';
  const { logic = key.slice(folder.length), takesSession } = row;
  const { style = logic, base = 'package', joiner = '_', cache = 'time', sharedStyle = 'head' } = row;
  const { outline = 'cards', isBare } = row;
  return { folder, logic, style, base, joiner, cache, sharedStyle, outline, isBare, takesSession };
}

/** What the shell of a tenant's mall has to know of every page. */
export const shellRows = (mall: Mall): Record<string, ShellRow> =>
  Object.fromEntries(rows.map(([key, row]) => [key, shellRow(key, row, mall)]));

function shellRow(key: string, row: Row, mall: Mall): ShellRow {
  const { folder, logic, style, base, joiner, cache, sharedStyle, outline, isBare, ...own } = row;
  const rest = {
    ...own,
    statusBar: typeof own.statusBar === 'function' ? own.statusBar(mall) : own.statusBar,
  };
  const isOpen = row.notLoginPage === 'campaigns' ? mall.campaigns : row.notLoginPage;
  // The alliance has a home of its own.
  const parent = key.startsWith(allianceFolder) && key !== allianceHome ? allianceHome : undefined;
  return isOpen
    ? { parent, ...rest, notLoginPage: true }
    : { parent, ...rest, notLoginPage: undefined, shareSelfPage: undefined };
}
