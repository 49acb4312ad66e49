import type { Tenant } from './tenant';

/**
 * The same tenant against the mall server on this machine, which answers for every host of the mall:
 * `shop.localhost`, `files.localhost` and so on, all at the port that the page came from.
 */
export function local(tenant: Tenant): Tenant {
  const port = location.port ? `:${location.port}` : '';
  const host = (name: string) => `${name}.localhost${port}`;
  const site = (name: string) => `http://${host(name)}/dist/`;
  const here = `http://${location.host}/`;
  /** The phone that a developer sees has the shop in its browsers under their own names, each with its own sign-in. */
  const shop = /^(browser|wechat)\./.exec(location.host)?.[1] ?? 'shop';
  const pages = { 1: 'shop', 2: 'health', 3: 'e', 5: 'shop', 11: 'agent' } as Record<number, string>;
  const editions = Object.entries(tenant.editions).map(([number, edition]) => {
    const packDomain = site(pages[Number(number)] ?? 'shop');
    return [number, { ...edition, packDomain }] as const;
  });
  const keyUrls = Object.entries(tenant.keyUrls).map(([number, url]) => {
    return [number, `//${host(url.slice(2).split('.')[0] ?? 'shop')}`] as const;
  });
  return {
    ...tenant,
    editions: Object.fromEntries(editions),
    baseUrl: `${here}brevashop/`,
    smsUrl: `http://${host('sms')}/`,
    liveStreamHost: host('live'),
    agentDomain: tenant.agentDomain && site('agent'),
    adminBaseUrl: tenant.adminBaseUrl && `http://${host('admin')}/`,
    mydomain: `http://${host('files')}`,
    followUrl: tenant.followUrl && `${site('shop')}aboutUs.html`,
    followCheckHost: tenant.followCheckHost && host('shop'),
    loginUrl: tenant.loginUrl.map((_, place) => `${site(place ? 'agent' : shop)}login.html`),
    keyUrls: Object.fromEntries(keyUrls),
    localKey: host('app'),
    allianceAdminDomain: `http://${host('alliance')}/`,
    vendorUrlFragments: [host('upload'), host('manage'), host('files'), host('map')],
    weChatAuthorisation: `http://${host('wechat')}/authorise`,
    weChatScript: `http://${host('wechat')}/wechat.js`,
    tokenExplorer: `http://${host('explorer')}/graphql.shtml`,
    mapService: `http://${host('map')}/`,
    mapTiles: `http://${host('map')}/tile.shtml?z={z}&x={x}&y={y}`,
    keyUrl: ['http://', 'https://', `${location.host}/dist/`],
    articleRelay: host('relay'),
    settlementArticle: `${site('shop')}mallInforDetail.html?id=739`,
    topicSharePicture: `http://${host('files')}/logo.svg`,
  };
}
