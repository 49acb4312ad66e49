/*
 * Builds, once when the module loads, the table that tells for a page key which folder, logic,
 * style, base and other settings the page has. `special` holds only what differs from the defaults
 * and `plain` only names; `row` fills in the rest for both, so that every entry of `pageRows` is
 * complete. The keys in `genericKeys` get no row here, because these screens have no file of their
 * own and are reached through the generic page, `pubIndex`.
 */
import type { PageRow } from './loader';

/**
 * Every page by its key (the name of its file), with what is special about it. A page's logic is
 * `src/<room>/<logic key>.page.tsx`; where that file does not exist yet the page shows its loading placeholder.
 */
const special = {
  aboutUs: { style: '' },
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

/** Pages with nothing special about them. */
const plain =
  'act817 addStock agentCount agentCountDetail agentProfit amendUserInfo applyAuthorize bindInfo buycount cash ' +
  'collect compass coupon donePayment ensurePurchase enterprise exchange fans feedback flashsale forgetPsw ' +
  'goodCommentList goodComments individ inventory inventory_detail logisticsInfo makeAddress mallInforDetail ' +
  'mallInformation messageDetails modifyPicture modifyPsw noviceBaike offlinePay offlineStore opentype ' +
  'order_detail receiptCode refund refundChoose refundLogistic regionOrder register search selfMade service ' +
  'setting shoppingAddress snap sort1 sortProductListShow store teamProduct thirdParty userCoupon verify_detail wallet ' +
  'walletGroup websocketList withdrawal';

/** Screens without a page file of their own: the generic page opens them by its parameter `p`. */
export const genericKeys = (
  'purse moneybag cloudstore signIn trainReg duanwu perBonus vipList vipGood transaction transHangSale transOrder ' +
  'transPayment transRecord transSearch transStore transStoreDetail transTransfer'
).split(' ');

/**
 * Filled by the two loops below while the module loads. A key that stands in neither list has no
 * entry, so a lookup by it gives undefined.
 */
export const pageRows: Record<string, PageRow> = {};
for (const key of plain.split(' ')) pageRows[key] = row(key, {});
// Runs second, so a key that stood in both lists would end up with its special row.
for (const [key, differences] of Object.entries(special)) pageRows[key] = row(key, differences);

/**
 * Completes a row. The differences are spread last and win over the defaults, even when empty:
 * `aboutUs` keeps its style ''. The style follows the logic unless it is given as well: `verify`
 * gets 'verification' for both, while `integral` gets the logic 'cash1' with the style 'cash'.
 */
function row(key: string, differences: Partial<PageRow>): PageRow {
  const folder = key.startsWith('alliance/') ? 'alliance/' : '';
  // Without a logic of its own a page uses its key less the folder: 'alliance/store' gives the
  // folder 'alliance/' and the logic 'store', and 'cart' stays whole. 'alliance/index' names
  // 'mindex' instead.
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
