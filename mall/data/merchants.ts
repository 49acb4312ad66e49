/** A shop that one can walk into: it hands out the mall's goods and sells its own. */
export interface Store {
  id: number;
  /** The merchant that the shop is in the mall, and the member who owns it. */
  merchantIds: string;
  userId: number;
  agentName: string;
  agentDesc: string;
  agentLog: string;
  agentAdmin: string;
  agentPhone: string;
  province: string;
  city: string;
  region: string;
  province_code: string;
  city_code: string;
  region_code: string;
  agentDetailedAddress: string;
  /** Longitude, latitude, and how far it delivers, in metres. */
  anglex: number;
  angley: number;
  angleOther: number;
  paySourceMall: number;
}

export interface Merchant {
  id: number;
  merchant_name: string;
  merchant_logo: string;
  merchant_image: string;
  /** Its account in the service chat. */
  service_account: string;
  follow_count_all: number;
  /**
   * Set for the nearby shops only. The other merchants carry the key with undefined, so test the
   * value and not whether the key exists.
   */
  store?: Store;
}

/**
 * The place in this list plus one becomes the merchant's id, so 秦岭山货铺 is 2 and 安康堂 is 8, the
 * numbers that market.ts gives to the same names. A new row belongs at the end: put in earlier, it
 * would shift the ids after it.
 */
const inTheMall: [name: string, icon: string, followers: number][] = [
  ['商城自营', 'shopping-bags', 128600],
  ['秦岭山货铺', 'honey-pot', 23840],
  ['山海鲜生', 'shrimp', 45210],
  ['禾谷粮仓', 'sheaf-of-rice', 18760],
  ['素颜研究所', 'lotion-bottle', 36980],
  ['行李记', 'luggage', 15430],
  ['小满母婴', 'teddy-bear', 27650],
  ['安康堂', 'herb', 9870],
  ['青苔植物', 'potted-plant', 21340],
  ['拾光数码', 'headphone', 33120],
  ['云上织造', 'coat', 12290],
];

type StoreRow = [
  name: string,
  owner: number,
  admin: string,
  region: string,
  code: string,
  street: string,
  place: [number, number],
];

/**
 * Owners are member ids; 4 and 5 match by name the fourth and fifth rows of members.ts. The place
 * is longitude first, then latitude.
 */
const nearby: StoreRow[] = [
  ['近邻优选 · 文三路店', 4, '陈立秋', '西湖区', '330106', '文三路 398 号', [120.1302, 30.2776]],
  ['近邻优选 · 湖滨店', 5, '周谷雨', '上城区', '330102', '延安路 245 号', [120.1637, 30.2539]],
  ['近邻优选 · 滨江店', 110, '陆小寒', '滨江区', '330108', '江南大道 588 号', [120.2112, 30.2084]],
  ['近邻优选 · 拱宸桥店', 111, '姚谷雨', '拱墅区', '330105', '丽水路 96 号', [120.1389, 30.3201]],
  ['近邻优选 · 良渚店', 112, '沈惊蛰', '余杭区', '330110', '玉鸟路 10 号', [120.0317, 30.3712]],
];

/**
 * Nearby shops count from here and take 21 to 25, while the list above takes 1 to 11. That list
 * must stay shorter than this number, or the map would keep just the later of two merchants with
 * one id.
 */
const firstNearby = 21;

export function createMerchants(files: string): Map<number, Merchant> {
  // Pads the id to four digits for the chat account: 1 gives kf0001 and 21 gives kf0021.
  const merchant = (id: number, name: string, icon: string, followers: number, store?: Store) => ({
    id,
    merchant_name: name,
    merchant_logo: `${files}/logos/${icon}.svg`,
    merchant_image: `${files}/banners/${icon}.svg`,
    service_account: `kf${String(id).padStart(4, '0')}`,
    follow_count_all: followers,
    store,
  });
  const mall = inTheMall.map((row, place) => merchant(place + 1, ...row));
  const stores = nearby.map(([name, userId, admin, region, regionCode, street, [anglex, angley]], place) => {
    // A shop has two numbers: the first is store 1 but merchant 21, and merchantIds holds the
    // latter as text.
    const id = firstNearby + place;
    const store: Store = {
      id: place + 1,
      merchantIds: String(id),
      userId,
      agentName: name,
      agentDesc: '自营好物，半小时送上门',
      agentLog: `${files}/logos/convenience-store.svg`,
      agentAdmin: admin,
      agentPhone: `0571-8800${1010 + place * 11}`,
      province: '浙江省',
      city: '杭州市',
      region,
      province_code: '330000',
      city_code: '330100',
      region_code: regionCode,
      agentDetailedAddress: street,
      anglex,
      angley,
      angleOther: 5000,
      paySourceMall: 21,
    };
    return merchant(id, name, 'convenience-store', 860 + place * 137, store);
  });
  return new Map([...mall, ...stores].map((one) => [one.id, one]));
}
