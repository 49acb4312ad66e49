import type { StoredColumns } from './catalogue/columns';
import type { Product } from './catalogue/records';
import type { MerchantGroup } from './checkout/temporary-order';
import type { HomeColumn } from './home/records';
import type { Counts } from './shell/bars/unread-badges';
import type { StoredPending } from './shell/member/pending';
import type { Ticket } from './shell/member/wechat-sign-in';
import type { MallDetail, PhoneUser, ShareTexts, TabColumn } from './shell/server/records';
import type { Credentials } from './shell/server/stamp';

/**
 * Every record that pages keep on the phone, by its key: texts as they are, lists and others as JSON. Texts in the
 * form of "true" or "1" are flags.
 */
export interface Kept extends PersonalRecords {
  /** The tenant whose pages have written all this. */
  bucket: string;
  phoneUser: PhoneUser;
  phoneCredentials: Credentials;
  /** The number of the member whose `personalRecords` these are; it outlives his session. */
  recordsOf: string;
  /** What a guest was doing when he had to sign in. */
  exec_fn: StoredPending;
  /** On the way to WeChat and back: to sign in, or to tie WeChat to a member. */
  wxlogin: Ticket;
  bindwx: Ticket;
  /** Who brought the visitor here. */
  userReferee: string;

  mallDetail: MallDetail;
  /** The day on which it was fetched. */
  mallDetail_date: string;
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

  /** The tabs of the app that have been shown, which are kept alive. */
  mainPage: string[];
  /** The next page leaves the colours of the status bar as they are. */
  setStyle: string;
  /** The next question for the member doesn't lead to the login page. */
  noJump: string;
  allianceIndexUrl: string;
  pointMini: string;
  /** When the site with newer code did not answer, in ms. */
  contentSilentSince: string;
  /** The update that was offered last, and when. */
  newWgtVer: string;
  todayDate: string;

  /** When the home page last offered the app, the advert and the daily sign-in. */
  loadDate: string;
  loadbox_date: string;
  advTime: string;
  signInTime: string;
  subscribe: string;

  /** The departments, for each edition. */
  [sortListData: `sortListData_${number}`]: StoredColumns;
  temporaryOrder: MerchantGroup[];
  source_product: { product_name: string; product_id: number };
}

/** They tell of one member, and go when another one signs in. */
interface PersonalRecords {
  /** His default address, and whether he has a payment password. */
  goodAddressId: string;
  secondPswExist: string;
  /** The mall knows which phone he has. */
  equipment: string;
  noReadData: Counts[];
  /** The notice that he has opened. */
  dataId: string;
  /** He has had the red packet for joining. */
  getRebate: string;
  monthCycle: { start_month: number; end_month: number };
  /** What he searched for, and in which order he wanted it. */
  historyVal: string;
  searchkey: string;
  typeid: string;
  typeDesc: string;
  signIn_show_state: string;
  signIn_state: string;
  signIninfo: string;
}

export const personalRecords = Object.keys({
  goodAddressId: 1,
  secondPswExist: 1,
  equipment: 1,
  noReadData: 1,
  dataId: 1,
  getRebate: 1,
  monthCycle: 1,
  historyVal: 1,
  searchkey: 1,
  typeid: 1,
  typeDesc: 1,
  signIn_show_state: 1,
  signIn_state: 1,
  signIninfo: 1,
} satisfies Record<keyof PersonalRecords, 1>) as (keyof PersonalRecords)[];

/** What one tab of a browser, or one web view of the app, keeps for itself. */
export interface Passing {
  /** For the login page, or another form on the way to being a member: how far back the guest's own page lies. */
  detour: string;
  /** The entries of the tab bar, and the columns of the home page. */
  footerData: TabColumn[];
  homeColumns: HomeColumn[];
  /** Who talks to the shop, with whom, and about which product. */
  socketUser: Pick<PhoneUser, 'user_id' | 'user_account' | 'user_name' | 'user_head'>;
  socketMerchant: {
    merchant_id: number;
    merchant_account: string;
    merchant_name: string;
    merchant_logo: string;
  };
  socketGoodDetails: Product;
}
