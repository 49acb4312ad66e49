/** The member as the mall server sends him. It sends more; these are the fields that the client knows. */
export interface UserRecord {
  id: number;
  user_account: string;
  user_phone: string;
  user_name: string;
  user_head: string;
  star: number;
  star_level: number;
  star_name: string;
  unionid: string;
  is_wechat: number;
  consecut_check_days: number;
  signdate: number;
  clientid: string;
  discount: string;
  compass: number;
  user_balance: number;
  user_integral: number;
  user_contribute: number;
  live_currency: number;
  option_stock: number;
  option_bonus: number;
  goods_balance: number;
  /** His chances in the prize draws. */
  prizes_number?: number;
  /** Sent with a sign-in only. */
  token?: string;
}

/** The signed-in member as the phone keeps him. */
export type PhoneUser = Partial<
  Omit<UserRecord, 'id' | 'star' | 'star_level' | 'star_name' | 'token'> & {
    user_star: number;
    user_star_level: number;
    user_star_name: string;
  }
> & { user_id: number; user_account: string };

export interface MallDetail {
  title: string;
  logo: string;
  about_us: string;
  is_show_paynumber: number;
  default_referee: string;
  kfrx: string;
}

export interface ShareTexts {
  share_title: string;
  share_describe: string;
  share_logo: string;
}

/** An entry of the tab bar. */
export interface TabEntry {
  column_state: number;
  column_url: string;
  column_name: string;
  image: string;
  selected_img: string;
}

/** A column that the operator set up; those of type 3 are the entries of the tab bar. */
export interface TabColumn extends TabEntry, ShareTexts {}

/** A way to pay, as the mall lists it. */
export interface PaymentWay {
  /** 1 balance, 2 WeChat, 4 WeChat inside the app, 7 offline. */
  dict_code: number;
  /** The words in it tell how a payment is carried out. */
  title: string;
  /** For WeChat, the number under which it knows the mall. */
  app_id: string;
  is_default: number;
  payment_logo: string;
}

export interface DictionaryEntry {
  id: number;
  code: string;
  name: string;
  comment: string;
}

/** The newest package of pages that the mall offers to the app. */
export interface PackageVersion {
  /** 1: an update is published for this system. */
  android_change: number;
  android_varsion: string;
  android_path: string;
  ios_change: number;
  ios_varsion: string;
  ios_path: string;
  topic_notes: string;
}

/** A panel of the operator's design that rewards the member: for a sign-in on a campaign's day, or for a share. */
export interface SignPanel {
  /** 1: it is on. */
  is_sign: number;
  /** Its picture before the member takes the reward, and after. */
  signbg_front: string;
  signbg_back: string;
  /** Styles of the panel; for a share those of its close button and of the reward button too, with "*" between them. */
  sign_style: string;
  /** 1: a page to lead on to, always or between the two times. `midpic` is the button for it. */
  ismidurl: number;
  midurl: string;
  midpic?: string;
  mid_start_time: number;
  mid_end_time: number;
}
