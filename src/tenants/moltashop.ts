/*
 * Describes a mall with a single edition, which replaces more of the common settings than its site
 * addresses, among them the app's host, the token number and the member centre.
 */
import { common, commonCentre } from './common';
import type { Tenant } from './tenant';

const shop = 'https://shop.moltashop.example/';

/**
 * `keyUrls` is written out because `sitesOf` would add editions 2, 3 and 21. `memberCentre`
 * spreads `commonCentre` first: `more` shrinks from four figures to two, while `figures`, `fans`
 * and `ranking` stay as they are there.
 */
export default {
  ...common,
  bucket: 'moltashop',
  operator: { brand: 'Moltara', mall: 'Moltara', company: 'Moltara电子商务有限公司' },
  shopName: 'Moltara',
  editions: { 1: { homePage: 0, packDomain: shop } },
  baseUrl: 'https://api.moltashop.example/mall/',
  smsUrl: 'https://sms.moltashop.example/',
  liveStreamHost: 'live.moltashop.example',
  agentDomain: '',
  adminBaseUrl: 'https://admin.moltashop.example/',
  mydomain: 'https://files.moltashop.example',
  downurl: ['https://shop.moltashop.example/download/mall.apk', 'https://apps.example/moltashop'],
  officialAccount: 'https://wechat.example/moltara',
  loginUrl: [`${shop}login.html`],
  keyUrls: { 1: '//shop.moltashop.example' },
  localKey: 'molta-APP',
  openAppId: 'wx20270108molta',
  serviceWeChat: 'moltara-service',
  otherLoginsFrom: Date.parse('2021-03-05T23:00+08:00'),
  allianceAdminDomain: 'https://alliance.moltashop.example/',
  keyUrl: ['http://', 'https://', 'shop.moltashop.example/'],
  tokenId: 10067,
  contactEmail: 'privacy@moltashop.example',
  theme: 'molta',
  campaigns: true,
  joinsByWeChat: true,
  memberCentre: {
    ...commonCentre,
    more: ['trail', 'fans'],
    tokenAccount: 'phone/monoUser/getOneOne',
  },
} satisfies Tenant;
