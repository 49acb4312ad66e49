import compiled from 'tenant';
import { local } from '../tenants/local';
import type { Tenant } from '../tenants/tenant';

/** Written in by the build: the edition, and whether the pages run against the mall server on this machine. */
declare const EDITION: number;
declare const LOCAL: boolean;

const tenant: Tenant = LOCAL ? local(compiled) : compiled;
const edition = tenant.editions[EDITION];
if (!edition) throw new Error(`${tenant.bucket} has no edition ${EDITION}`);

export const paySourceMall = EDITION;
/** The agents' own site, where they buy at the prices of their grade. */
export const isForAgents = paySourceMall === 11;
export const { homePage } = edition;
export const {
  bucket,
  baseUrl,
  smsUrl,
  liveStreamHost,
  agentDomain,
  adminBaseUrl,
  mydomain,
  downurl,
  followUrl,
  followCheckHost,
  loginUrl,
  keyUrl,
  keyUrls,
  localKey,
  allianceAdminDomain,
  vendorUrlFragments,
  mapService,
  mapTiles,
  tokenExplorer,
  tokenId,
  appleMaps,
  weChatAuthorisation,
  weChatScript,
  openAppId,
  otherLoginsFrom,
  bindReferee,
  shopBase,
  config_id,
  payAppWeChatId,
  payRecommendId,
  serviceWeChat,
  siteTitles,
  articleRelay,
  contactEmail,
  operator,
  slogan,
  upgradePage,
  settlementArticle,
  topicSharePicture,
  sendsPush,
  offersApp,
  invitesToSignIn,
  joinsByWeChat,
  hasGateway,
  theme,
  headsNearby,
  marketSearches,
  shopName,
  memberCentre,
} = tenant;

/** The sockets stand beside the mall server, as safe as that. */
export const socketUrl = baseUrl.replace(/^http/, 'ws');

/** On a test server, which serves the API under this path, the pages lie in `dist/`. */
const onTestServer = paySourceMall === 1 && baseUrl.includes('brevashop');
export const packDomain = onTestServer ? `http://${location.host}/dist/` : edition.packDomain;
/** The public origin of the pages of another edition, where the operator has it. */
export const siteOf = (edition: number): string | undefined => tenant.editions[edition]?.packDomain;
/** This edition's, as codes and messages name it. On a test server `packDomain` follows the page. */
export const ownSite = siteOf(paySourceMall) ?? packDomain;
