import type { ChosenGoods, Shipment } from './agents/cloudstore/shipment';
import type { ShopApplication } from './agents/shop-application/records';
import type { StoredColumns } from './catalogue/columns';
import type { PreparedComment } from './catalogue/prepared-comment';
import type { Product } from './catalogue/records';
import type { PlacedOrders } from './checkout/placed-orders';
import type { MerchantGroup } from './checkout/temporary-order';
import type { HomeColumn } from './home/records';
import type { Ends } from './media/video-rules';
import type { AgreedDeal } from './options/agreed-deal';
import type { ConcernedLine, Order, ParcelToFollow, ReturnedGoods } from './orders/records';
import type { Counts } from './shell/bars/unread-badges';
import type { StoredPending } from './shell/member/pending';
import type { Ticket } from './shell/member/wechat-sign-in';
import type { DictionaryEntry, MallDetail, PhoneUser, ShareTexts, TabColumn } from './shell/server/records';
import type { Credentials } from './shell/server/session-headers';
import type { StoredAgent } from './ui/agent';
import type { Frame } from './ui/films/frame';
import type { TappedProduct } from './ui/goods/tapped';
import type { OpenWish } from './ui/outcome';
import type { OpenOrder } from './ui/payment/open-orders';
import type { UnpaidOrder } from './ui/payment/orders';
import type { Permission } from './ui/rights';

/**
 * Every record that pages keep on the phone, by its key: texts as they are, lists and others as JSON. Texts in the
 * form of "true" or "1" are flags. What is not among the `lasting` ones below is its member's.
 */
export interface Kept {
  /** The tenant whose pages have written all this. */
  bucket: string;
  phoneUser: PhoneUser;
  phoneCredentials: Credentials;
  /** The number of the member whose records these are; it outlives his session. */
  recordsOf: string;
  /** What a guest was doing when he had to sign in. */
  exec_fn: StoredPending;
  /** On the way to WeChat and back: to sign in, or to tie WeChat to a member. */
  wxlogin: Ticket;
  bindwx: Ticket;
  wxtest: Ticket;
  /** Who brought the visitor here. */
  userReferee: string;

  mallDetail: MallDetail;
  /** The day on which it was fetched. */
  mallDetail_date: string;
  /** The tab bar's entries as the mall has last given them, and for which edition. */
  lastFooter: { edition: number; columns: TabColumn[] };
  mall_title: string;
  logoUrl: string;
  about_us: string;
  mer_title: string;
  share_setting: ShareTexts;
  column_share_setting: ShareTexts;
  /** The numbers under which WeChat knows the mall, and its payments. */
  appid: string;
  payAppId: string;

  /** Where the shopper is or chose to be, and where the phone was found last. */
  cityName: string;
  provinceCode: string;
  cityCode: string;
  /** He has chosen it himself; else it follows the phone. */
  cityChosen: string;
  point: { lng: number; lat: number };
  /** The district in which the phone was found last: "浙江省 杭州市 西湖区". */
  province: string;

  /** The tabs of the app that have been shown, which are kept alive. */
  mainPage: string[];
  /** The next page leaves the colours of the status bar as they are. */
  setStyle: string;
  /** The next question for the member doesn't lead to the login page. */
  noJump: string;
  /** The tab of the merchant that he looked at last. */
  initialSlide: string;
  /** When the site with newer code did not answer, or had somebody else's, in ms. */
  contentSilentSince: string;
  /** How new the newest code is that the app has taken from there, in ms. It outlasts everything. */
  newestRun: string;
  /** The update that was offered last, and when. */
  newWgtVer: string;
  todayDate: string;

  /** When a visitor of the second home page has closed the offer of the app, or followed it, in ms. */
  loadDate: string;
  /** When the home page last offered the app and the advert. */
  loadbox_date: string;
  advTime: string;
  /** "1": the second form of the home page has shown today's advert. */
  show_adv: string;
  subscribe: string;

  /** Where each column of videos begins and ends, by its number, and the one that was listed last. */
  videoID: Record<string, Ends>;
  vFirstID: string;
  vLastID: string;
  /** How large the videos are that were shown, by their numbers. */
  avinfoData: Record<string, Frame>;

  /** The departments, for each edition. */
  [sortListData: `sortListData_${number}`]: StoredColumns;
  temporaryOrder: MerchantGroup[];
  /** Tells this hand-over to checkout from every other, also to the mall when its goods are ordered. */
  checkoutId: string;
  source_product: { product_name: string; product_id: number };
  /** The one whose card was tapped last, until its page begins. */
  tappedProduct: TappedProduct;
  /** The mall's rules: of the ranking, the options, rewards for reading, red packets. */
  ruleDict: DictionaryEntry[];

  /** His default address, and whether he has a payment password. */
  goodAddressId: string;
  secondPswExist: string;
  /** The address that he has chosen for his order, and the one that he wants to change before he pays. */
  chooseGoodAddressId: string;
  tempAddressID: string;
  /** The address that he has just written or changed for his order. */
  editAddressId: string;
  /** The picture of himself that he has cropped, until he saves it with his profile. */
  imgUrl: string;
  /** What has become of the goods that were handed to checkout. */
  placedOrders: PlacedOrders[];
  /** What he has typed into a form, while he signs in again. */
  [unsent: `unsent_${string}`]: Unsent;
  /** What he has written in a conversation, by its two accounts, until the mall has it in its history. */
  [unstored: `unstored_${string}`]: UnstoredMessage[];
  /** The broadcasts that were begun here, by their numbers, until the mall knows of their end. */
  onAir: string[];
  /**
   * What each member has asked for without hearing of its end, also before he signed out: see `src/ui/outcome.ts`. The
   * same of what he has ordered at a merchant's nearby or the cloud store, and of top-ups and level cards.
   */
  openWishes: Record<string, OpenWish>;
  openOrders: OpenOrder[];
  /** The mall knows which phone he has. */
  equipment: string;
  noReadData: Counts[];
  /** The notice that he has opened, and the tab of the message page on which his last message was. */
  dataId: string;
  message_index: string;
  /** He has had the red packet for joining. */
  getRebate: string;
  monthCycle: { start_month: number; end_month: number };
  /** What he searched for, and in which order he wanted it. */
  historyVal: string;
  searchkey: string;
  typeid: string;
  typeDesc: string;
  /** The day on which he was last offered to sign in for red packets, and what has become of it. */
  signInTime: string;
  signIn_show_state: string;
  signIn_state: string;
  signIninfo: string;
  /** The day for which the second form of the home page has kept them: 2027-01-08. */
  signIn_date: string;
  /** The tab of his orders that he saw last. */
  order_index: string;
  /** What the next page is about: a parcel, an order to review, goods with which something is wrong. */
  logisticsCache: ParcelToFollow;
  evaluateGood: Order | PreparedComment[];
  refundOrderInfo: ConcernedLine;
  refundLogisticInfo: ReturnedGoods;
  /** The goods that he sends out of a cloud store, and to whom. */
  doi: ChosenGoods & Partial<Shipment>;
  /** The numbers of the orders whose payment has begun last, and the orders that a friend may be asked to pay. */
  payingOrders: string[];
  orderInfo: UnpaidOrder[];
  /** What his level allows, and his balances as the member centre saw them last. */
  user_permission: Permission[];
  option_stock: string;
  option_bonus: string;
  user_balance: string;
  user_contribute: string;
  /** "1": he has applied for a shop of his own; "1": it was approved. */
  is_uog: string;
  uog_state: string;
  /** The shop that he applies for is a person's ("1") or a company's ("2"), and of which kind the company's is. */
  merchant_type: string;
  enterprise_type: string;
  /** As an agent he runs a retail store ("1") or a region ("0"), and which store. */
  is_retail_store: string;
  agentData: StoredAgent;
  /** He has left for WeChat to name his account there: when, in ms, and how long the history was. */
  payoutErrand: { since: number; length: number };
  /** "answerPart2": he is solving a problem of the quiz, to which a reload leads back. */
  answerPart: string;
  /** The part of the options market that he was in: "index", "message" or "mine". */
  tTab: string;
  /** The deal that he has agreed to there, until it is done. */
  marketDeal: AgreedDeal;
  /** The conversation that he opens next as a shop's service: who talks to the shop, and the shop. */
  socketUser: ChatMember;
  socketMerchant: ChatShop;
  /** "1": he has read messages since the service's list was drawn. */
  update_websocket: string;
  /** "1": his centre shows his balances, "0": it masks them. */
  seeKey: string;
}

/**
 * What stays when another member signs in: the shop's and the phone's own records, the session itself, and what somebody
 * was doing when he had to sign in. All else goes, also what nobody has thought of.
 */
export const lasting: (keyof Kept)[] = [
  'bucket',
  'phoneUser',
  'phoneCredentials',
  'exec_fn',
  'wxlogin',
  'userReferee',
  'mallDetail',
  'mallDetail_date',
  'lastFooter',
  'mall_title',
  'logoUrl',
  'about_us',
  'mer_title',
  'share_setting',
  'column_share_setting',
  'appid',
  'payAppId',
  'cityName',
  'provinceCode',
  'cityCode',
  'cityChosen',
  'point',
  'province',
  'mainPage',
  'setStyle',
  'noJump',
  'contentSilentSince',
  'newestRun',
  'newWgtVer',
  'todayDate',
  'loadDate',
  'loadbox_date',
  'advTime',
  'temporaryOrder',
  'checkoutId',
  'openWishes',
  'openOrders',
  'onAir',
  'source_product',
  'ruleDict',
  'videoID',
  'vFirstID',
  'vLastID',
  'avinfoData',
];

/** A form that its member could not send, with its fields by name. */
export interface Unsent {
  /** In ms. */
  since: number;
  texts: Record<string, unknown>;
}

export interface UnstoredMessage {
  message: string;
  /** The mark by which the mall keeps it once. */
  idempotency_key: string;
}

export type ChatMember = Pick<PhoneUser, 'user_id' | 'user_account' | 'user_name' | 'user_head'>;

export interface ChatShop {
  merchant_id: number;
  merchant_account: string;
  merchant_name: string;
  merchant_logo: string;
}

/** What one tab of a browser, or one web view of the app, keeps for itself. Here, too, most is its member's. */
export interface Passing {
  recordsOf: string;
  /** The numbers of his cards and IDs among what he has typed into a form. */
  [unsent: `unsent_${string}`]: Unsent;
  /** What the buyer has said and chosen at checkout, of one hand-over: messages by merchant, how the goods reach him. */
  userMessage: { of: string; texts: Record<string, string> };
  distributionMode: { of: string; mode: 1 | 2 | 3 };
  /** The numbers of the orders whose payment has begun last in this tab. */
  payingOrders: string[];
  /** For the login page, or another form on the way to being a member: how far back the guest's own page lies. */
  detour: string;
  /** "1": the guest has not signed in through WeChat when he was sent there, and gets the login page from then on. */
  weChatFailed: string;
  /** The alliance's home as the shopper has come to it with a position in its address, and that position. */
  allianceIndexUrl: string;
  pointMini: { lng: string; lat: string };
  /** What he has applied for a shop with, on the way into the form that changes it. */
  phoneMerchant: ShopApplication;
  /** "1": his last answer in the quiz was right, "0": it was wrong. */
  answer_flag: string;
  /** The slide of his balances that the member saw last. */
  bar_index: string;
  /** The entries of the tab bar, and the columns of the home page. */
  footerData: TabColumn[];
  homeColumns: HomeColumn[];
  /** Who talks to the shop, with whom, and about which product. */
  socketUser: ChatMember;
  socketMerchant: ChatShop;
  socketGoodDetails: Product;
}

export const lastingInTab: (keyof Passing)[] = [
  'detour',
  'weChatFailed',
  'allianceIndexUrl',
  'pointMini',
  'footerData',
  'homeColumns',
];
