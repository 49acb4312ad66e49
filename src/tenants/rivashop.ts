/*
 * Describes the mall with the most editions of the tenants here, and switches on campaigns, push
 * messages, the app offer and the sign-in invitation. Values that differ from the common ones are
 * written after the spread, which would otherwise undo them.
 */
import { common, commonCentre, sitesOf } from './common';
import type { Tenant } from './tenant';

/**
 * Ends in '/' because 'login.html' is appended directly. Editions 1 and 5 share this origin, so an
 * address alone doesn't tell them apart.
 */
const shop = 'https://shop.rivashop.example/';

/**
 * `figures` replaces the common list rather than adding to it: 'expected', 'held' and 'tokens' are
 * shown, and 'follows' and 'favourites' remain only in `more`, which comes from `commonCentre`.
 * `keyUrl` holds the schemes apart from the hosts, so a new site needs its host added there too.
 */
export default {
  ...common,
  bucket: 'rivashop',
  operator: { brand: 'Lumvia', mall: 'Lumvia商城', company: 'Lumvia电子商务有限公司' },
  shopName: 'Zorbu',
  editions: {
    1: { homePage: 1, packDomain: shop },
    2: { homePage: 0, packDomain: 'https://health.rivashop.example/' },
    3: { homePage: 0, packDomain: 'https://e.rivashop.example/' },
    5: { homePage: 0, packDomain: shop },
    11: { homePage: 0, packDomain: 'https://agent.rivashop.example/' },
  },
  baseUrl: 'https://api.rivashop.example/mall/',
  smsUrl: 'https://sms.rivashop.example/',
  liveStreamHost: 'live.rivashop.example',
  agentDomain: 'https://agent.rivashop.example/',
  adminBaseUrl: 'https://admin.rivashop.example/',
  mydomain: 'https://files.rivashop.example',
  downurl: ['https://shop.rivashop.example/download/mall.apk', 'https://apps.example/rivashop'],
  officialAccount: 'https://wechat.example/lumvia',
  followUrl: 'https://wechat.example/lumvia',
  followCheckHost: 'shop.rivashop.example',
  loginUrl: [`${shop}login.html`, 'https://agent.rivashop.example/login.html'],
  openAppId: 'wx20270108app',
  keyUrls: sitesOf('rivashop.example'),
  allianceAdminDomain: 'https://alliance.rivashop.example/',
  keyUrl: [
    'http://',
    'https://',
    'test.rivashop.example/',
    'shop.rivashop.example/',
    'health.rivashop.example/',
    'e.rivashop.example/',
    'agent.rivashop.example/',
  ],
  contactEmail: 'privacy@rivashop.example',
  campaigns: true,
  upgradePage: { form: 'house' },
  sendsPush: true,
  offersApp: true,
  invitesToSignIn: true,
  memberCentre: {
    ...commonCentre,
    figures: ['expected', 'held', 'tokens'],
    hasCloudStore: true,
    hasGoodsBalance: true,
  },
} satisfies Tenant;
