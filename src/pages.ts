import type { PageRow } from './shell/loader/loader';

/**
 * What is special about a page, by its key (the name of its document). A page's logic is
 * `src/<room>/<logic key>.page.tsx`. A page file that is named nowhere here is a page of its own name, with nothing
 * special about it.
 */
const differences = {
  login: { joiner: '-' },
  cart: { base: 'runtime', joiner: '-', sharedStyle: 'loader' },
  message: { base: 'runtime', joiner: '-', sharedStyle: 'loader' },
  personal: { base: 'runtime', joiner: '-', cache: 't', sharedStyle: 'loader' },
  sort: { base: 'runtime', joiner: '-', sharedStyle: 'loader' },
  goodDetails: { base: 'runtime', cache: 't', sharedStyle: 'loader' },
  paymentSuccess: { base: 'runtime', sharedStyle: 'loader' },
  rotaryDraw: { base: 'runtime', sharedStyle: 'loader' },
  liveList: { base: 'runtime' },
  livePlayback: { base: 'runtime' },
  livePlayer: { base: 'runtime' },
  livePusher: { base: 'runtime' },
  index: { base: 'home', cache: 't', sharedStyle: 'loader' },
  activity: { base: 'runtime+com', cache: 'calendar', sharedStyle: 'loader' },
  videoList: { base: 'runtime+com', sharedStyle: 'loader' },
  answer: { base: 'runtime+com' },
  esProblem: { base: 'runtime+com' },
  order: { base: 'runtime+com' },
  videoDetail: { base: 'runtime+com' },
  pubIndex: { base: 'generic', cache: 't', sharedStyle: 'loader' },
  integral: { logic: 'cash1', style: 'cash' },
  binding: { logic: 'alipay_binding' },
  verify: { logic: 'verification' },
  verify_affirm: { logic: 'verifyAffirm' },
  ratio_history: { logic: 'ratioHstory' },
  exchange_details: { logic: 'exchangeDetails' },
  agant_self_order: { logic: 'agentSelfOrder' },
  generationPay: { style: 'donePayment' },
  order1: { style: 'order' },
  orderDetail: { style: 'order_detail' },
  agentOrder: { style: 'order' },
  stock: { style: 'cash' },
  websocket: { style: 'service' },

  map: { cache: 'version' },
  nearshops: { cache: 'version' },
  rule: { cache: 'version' },
  snap1: { cache: 'version' },
  test: { cache: 'version' },
  transfer: { cache: 'version' },
  wx: { cache: 'version' },
  modifyPsw_list: { cache: 'version', style: 'bindInfo' },

  'alliance/index': { logic: 'mindex' },
  'alliance/goodsDetails': {},
  'alliance/offlinePay': {},
  'alliance/sort': {},
  'alliance/store': {},
  'alliance/classify': { cache: 'version' },
  'alliance/location': { cache: 'version' },
  'alliance/payResult': { cache: 'version' },
  'alliance/transfer': { base: 'content' },
} satisfies Record<string, Partial<PageRow>>;

/** Screens without a document of their own: the generic page opens them by its parameter `p`. */
export const genericKeys = (
  'purse moneybag cloudstore signIn trainReg duanwu perBonus vipList vipGood transaction transHangSale transOrder ' +
  'transPayment transRecord transSearch transStore transStoreDetail transTransfer agreement seckill'
).split(' ');

/** Pages with nothing special about them that are still to be built. Built ones are found by their files. */
const toBeBuilt = (
  'act817 addStock agentCount agentCountDetail agentProfit applyAuthorize buycount cash ' +
  'compass enterprise exchange ' +
  'individ inventory inventory_detail mallInforDetail ' +
  'mallInformation noviceBaike opentype ' +
  'receiptCode regionOrder selfMade ' +
  'snap wallet ' +
  'walletGroup websocketList withdrawal'
).split(' ');

/** Every page by its key. `built` names the page files there are, the alliance's with their folder. */
export function pageRows(built: string[]): Record<string, PageRow> {
  const special = Object.entries<Partial<PageRow>>(differences).map(
    ([key, own]) => [key, row(key, own)] as const,
  );
  const named = new Set([...genericKeys, ...special.map(([, { folder, logic }]) => folder + logic)]);
  const plain = new Set([...toBeBuilt, ...built.filter((key) => !named.has(key))]);
  return Object.fromEntries([...[...plain].map((key) => [key, row(key, {})] as const), ...special]);
}

function row(key: string, differences: Partial<PageRow>): PageRow {
  const folder = key.startsWith('alliance/') ? 'alliance/' : '';
  const logic = differences.logic ?? key.slice(folder.length);
  return {
    folder,
    logic,
    style: logic,
    base: 'package',
    joiner: '_',
    cache: 'time',
    sharedStyle: 'head',
    ...differences,
  };
}
