/*
 * Describes a mall with a shop and an agent site, its own default referee and its own upgrade
 * pictures; SMS and broadcasts go through hosts of another domain.
 */
import { common, sitesOf } from './common';
import type { Tenant } from './tenant';

const shop = 'https://shop.quenta.example/';
const agents = 'https://agent.quenta.example/';

/**
 * The spread comes first so that `headsNearby: false` beats the common `true`. The picture paths
 * run from '/campaigns/upgrade-1.svg' to 5 and start with '/', since `mydomain` ends without one.
 */
export default {
  ...common,
  bucket: 'quenta',
  operator: { brand: 'Quenta', mall: 'Quenta商城', company: 'Quenta电子商务有限公司' },
  shopName: 'Quentara',
  editions: { 1: { homePage: 1, packDomain: shop }, 11: { homePage: 0, packDomain: agents } },
  baseUrl: 'https://api.quenta.example/mall/',
  smsUrl: 'https://sms.rivashop.example/',
  liveStreamHost: 'live.rivashop.example',
  agentDomain: agents,
  mydomain: 'https://files.quenta.example',
  officialAccount: 'https://wechat.example/quentara',
  loginUrl: [`${shop}login.html`, `${agents}login.html`],
  bindReferee: '13600010004',
  keyUrls: sitesOf('quenta.example'),
  allianceAdminDomain: 'https://alliance.quenta.example/',
  keyUrl: ['http://', 'https://', 'shop.quenta.example/', 'agent.quenta.example/'],
  contactEmail: 'privacy@rivashop.example',
  headsNearby: false,
  upgradePage: {
    form: 'names',
    pictures: [1, 2, 3, 4, 5].map((place) => `/campaigns/upgrade-${place}.svg`),
  },
} satisfies Tenant;
