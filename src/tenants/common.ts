/*
 * Holds the settings that malls share, for a tenant object to spread before its own fields, so
 * that whatever it writes later wins. The spread is shallow: a nested object such as
 * `memberCentre` is replaced whole, so a tenant that changes a part of it has to spread
 * `commonCentre` again. `sitesOf` builds the edition addresses from a bare domain.
 */
import type { MemberCentre, UpgradePage } from './tenant';

/**
 * The annotation keeps values such as 'month' and the figure names as literal types. Inferred,
 * they would widen to `string`, and the tenants that take this over through `common` would fail
 * their `satisfies Tenant` check.
 */
export const commonCentre: MemberCentre = {
  figures: ['follows', 'favourites', 'tokens'],
  more: ['trail', 'follows', 'favourites', 'fans'],
  fans: '粉丝',
  ranking: 'month',
  tokenAccount: 'phone/monoUser/getOne',
};

/** What most malls of the house have in common. */
export const common = {
  config_id: 2,
  serviceWeChat: 'lumvia-service',
  slogan: '好东西，不贵',
  siteTitles: { 2: 'Vantaro 健康', 3: 'Ocurel 视界', 21: '附近小店' } as Record<number, string>,
  articleRelay: 'relay.rivashop.example',
  payAppWeChatId: 4,
  payRecommendId: 6,
  shopBase: ['shop', 'health', 'e'] as [string, string, string],
  contentOrigin: 'https://shop.rivashop.example',
  localKey: 'zorbu',
  vendorUrlFragments: [
    'upload.clouddepot.example',
    'manage.clouddepot.example',
    'cdn.clouddepot.example',
    'map.wayfinder.example',
  ] as [string, string, string, string],
  weChatAuthorisation: 'https://wechat.example/authorise',
  weChatScript: 'https://script.wechat.example/page.js',
  otherLoginsFrom: Date.parse('2020-11-02T23:00+08:00'),
  mapService: 'https://map.wayfinder.example/',
  mapTiles: 'https://map.wayfinder.example/tiles/{z}/{x}/{y}.png',
  tokenExplorer: 'https://explorer.tokenchain.example/graphql',
  tokenId: 10005,
  appleMaps: 'https://maps.apple.example/',
  settlementArticle: 'https://shop.rivashop.example/mallInforDetail.html?id=739',
  hasGateway: true,
  headsNearby: true,
  marketSearches: ['秦岭山货铺', '半山手冲咖啡', '青团记', '安康堂'] as [string, string, string, string],
  memberCentre: commonCentre,
  upgradePage: { form: 'plain' } as UpgradePage,
  topicSharePicture: 'https://files.rivashop.example/topic.png',
};

/** An operator's sites by edition; 21 is the nearby-shop site. */
export const sitesOf = (domain: string) => ({
  1: `//shop.${domain}`,
  2: `//health.${domain}`,
  3: `//e.${domain}`,
  21: `//near.${domain}`,
});
