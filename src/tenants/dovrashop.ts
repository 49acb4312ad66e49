/*
 * Describes a mall with a shop and an agent site on top of the common settings. Both origins are
 * constants because the editions and the login pages are built from them.
 */
import { common, sitesOf } from './common';
import type { Tenant } from './tenant';

const shop = 'https://shop.dovrashop.example/';
const agents = 'https://agent.dovrashop.example/';

/**
 * `common` has to come first, or it would overwrite the fields below that it also has. `satisfies`
 * rejects a missing or misspelt field.
 */
export default {
  ...common,
  bucket: 'dovrashop',
  operator: { brand: 'Dovra', mall: 'Dovra商城', company: 'Dovra电子商务有限公司' },
  shopName: 'Dovrel',
  editions: { 1: { homePage: 1, packDomain: shop }, 11: { homePage: 0, packDomain: agents } },
  baseUrl: 'https://api.dovrashop.example/mall/',
  smsUrl: 'https://sms.rivashop.example/',
  liveStreamHost: 'live.rivashop.example',
  agentDomain: agents,
  mydomain: 'https://files.dovrashop.example',
  officialAccount: 'https://wechat.example/dovrel',
  loginUrl: [`${shop}login.html`, `${agents}login.html`],
  keyUrls: sitesOf('dovrashop.example'),
  allianceAdminDomain: 'https://alliance.dovrashop.example/',
  keyUrl: ['http://', 'https://', 'shop.dovrashop.example/', 'agent.dovrashop.example/'],
  contactEmail: 'privacy@rivashop.example',
} satisfies Tenant;
