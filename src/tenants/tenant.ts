/** An operator's mall as a build knows it. Every address is absolute; those of sites and services end in '/'. */
export interface Tenant {
  bucket: string;
  /** By edition number: the column tab that the home page shows first, and the public origin of the pages. */
  editions: Record<number, Edition>;

  /** The mall server: its endpoints are `baseUrl` + `<module>/<action>.shtml`. */
  baseUrl: string;
  /** The service that sends SMS codes, and the number under which it knows the mall. */
  smsUrl: string;
  config_id: number;
  /** The host that takes in the pictures of broadcasts and passes them on. */
  liveStreamHost: string;
  /** The agent site, or empty. */
  agentDomain: string;
  /** The operator's back office, where the tenant has one. */
  adminBaseUrl?: string;
  /** The public origin of the object store, without a '/' at its end. */
  mydomain: string;
  /** The Android package and the App Store page, where the tenant has them. */
  downurl?: [android: string, ios: string];
  /** What the code of the operator's WeChat account says: whoever scans it can follow him there. */
  officialAccount: string;
  /** The page that leads visitors to that account, and the host of the live shop, where WeChat is asked who follows it. */
  followUrl?: string;
  followCheckHost?: string;
  /** The login page of the shop site, then that of the agent site. */
  loginUrl: string[];

  /**
   * The site that pages inside the app may take newer code from, without a '/' at its end. Only a package that lies there
   * itself, by its edition's `packDomain`, asks for any.
   */
  contentOrigin: string;
  /**
   * Browsers fetch the site's files anew for every page. A package that says so also takes away the worker with which
   * an earlier one has kept them there.
   */
  keepsNoFiles?: true;
  /** The operator's own site for each edition: "//" and the host. */
  keyUrls: Record<number, string>;
  /** The host under which the app serves the pages of its package. */
  localKey: string;
  /** The merchant alliance's back office. */
  allianceAdminDomain: string;
  /** The hosts of the object store (upload, management, delivery) and of the map service. */
  vendorUrlFragments: [string, string, string, string];
  /** The map service that names places. */
  mapService: string;
  /** Its pictures of the ground, with {z}, {x} and {y} for zoom, column and row. */
  mapTiles: string;
  /** The block explorer of the token chain, and the number under which it knows the tenant's token. */
  tokenExplorer: string;
  tokenId: number;
  /** Where Apple's maps open. */
  appleMaps: string;
  /** WeChat's page that asks a member whether the mall may know him. */
  weChatAuthorisation: string;
  /** The script by which pages share and scan in WeChat's browser, under the address that WeChat names. */
  weChatScript: string;
  /** The number under which WeChat knows the tenant's app, where there is one. */
  openAppId?: string;
  /** On iOS the login page offers WeChat from this instant on, in ms. */
  otherLoginsFrom: number;
  /** Its own colours: a class of `theme.css`. */
  theme?: 'molta';
  /** The home page's lists of what is near have headings. */
  headsNearby: boolean;
  /** The merchants that members look for most in the options market. */
  marketSearches: [string, string, string, string];
  /** In the search box the mall speaks under this name. */
  shopName: string;
  /** Stands where somebody pays a sum of his own. */
  slogan: string;
  /** The name that people know; and, as the user agreement names them, the mall and the company that has made it. */
  operator: { brand: string; mall: string; company: string };
  /** Counts as the referee of those who join or bind a phone and name none. Without it they have to name one. */
  bindReferee?: string;
  /** What the current address loses to become an address of the site. */
  keyUrl: string[];
  /** The first host label of the edition sites 1, 2 and 3. */
  shopBase: [string, string, string];

  /** The mall runs the house's campaigns. `src/pages.ts` says which pages guests see only then. */
  campaigns?: boolean;
  /** The page on which visitors pick the product that raises their level. */
  upgradePage: UpgradePage;
  /** The app gets push messages. */
  sendsPush?: true;
  /** The home page offers visitors of the site the app, and once a day invites members to sign in for red packets. */
  offersApp?: true;
  invitesToSignIn?: true;
  /** Who joins in the app ties his WeChat account to the new one at once. */
  joinsByWeChat?: true;
  /** The main mall takes payments in the WeChat browser through its gateway; else WeChat takes them itself. */
  hasGateway: boolean;
  memberCentre: MemberCentre;

  /** The codes of WeChat's payment inside the app and of the payment way that the mall recommends. */
  payAppWeChatId: number;
  payRecommendId: number;
  /** Customer service, under its name in WeChat. */
  serviceWeChat: string;
  /** The titles of the operator's other sites, by edition, for when they are shown within the shop. */
  siteTitles: Record<number, string>;
  /** Fetches WeChat's articles, which let nobody frame them: the host, which is given the whole address as a path. */
  articleRelay: string;
  /** Where the privacy page sends questions. */
  contactEmail: string;
  /** The article that explains to merchants how to join the alliance. */
  settlementArticle: string;
  /** Goes with a shared topic that brings no picture of its own. */
  topicSharePicture: string;
}

export interface Edition {
  homePage: number;
  packDomain: string;
}

export interface UpgradePage {
  /** How it is laid out: see `src/promotions/upgrade.ts`. */
  form: 'house' | 'plain' | 'titled' | 'names';
  /** The operator's own pictures, from top to bottom, below `mydomain`. Without them it shows the package's. */
  pictures?: string[];
}

/** What the member centre shows of him, and how it calls it. */
export interface MemberCentre {
  /** The numbers in sight, and those that come with 更多服务. */
  figures: FigureName[];
  more: FigureName[];
  /** Those whom he has brought. */
  fans: '粉丝' | '团队';
  /** The ranking for levels of which the mall doesn't say which one they see. */
  ranking: 'day' | 'month';
  /** Where the mall tells what he has in tokens. */
  tokenAccount: 'phone/monoUser/getOne' | 'phone/monoUser/getOneOne';
  hasCloudStore?: true;
  hasGoodsBalance?: true;
}

export type FigureName = 'expected' | 'held' | 'tokens' | 'trail' | 'follows' | 'favourites' | 'fans';
