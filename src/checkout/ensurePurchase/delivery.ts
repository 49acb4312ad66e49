import { computed, effect, signal } from '@preact/signals';
import { $_GET, askRecord, asList, isForAgents, mapService, passing, send, toast } from 'shell';
import { pointOf } from '../../platform/geocode';
import { cityName, regionText } from '../../ui/forms/regions';
import { remembered } from '../../ui/remembered';
import { needed } from '../../ui/waiting/needed';
import { stockName } from '../order-items';
import { deliveringStore, type FoundStore, holdingStores, type PickupStore } from '../stores';
import { userAddress } from './address';
import { checkoutId, is_autarky, lines, orderData } from './goods';
import { latest } from './latest';

/** How the goods reach the shopper. */
export const modes = { express: 1, pickUp: 2, home: 3 } as const;
type Mode = (typeof modes)[keyof typeof modes];
export const modeNames: Record<Mode, string> = { 1: '快递配送', 2: '到店自取', 3: '送货上门' };

/** A nearby shop hands out its own goods. */
export const ownsStore = is_autarky && !isForAgents;
const shop = Number($_GET.mid) || orderData.value[0]?.merchant_id;

export const shopStore = needed(async () => {
  const { userOperatGrade: store } = await askRecord<{ userOperatGrade?: PickupStore }>(
    'common/find_merchant',
    { id: shop },
  );
  return store?.id ? [store] : [];
});

/** Which stores around the address have all these goods. */
const storeQuestion = computed(() => {
  const address = userAddress.value;
  if (!address || is_autarky || isForAgents) return '';
  const shopOrder = lines.value.map((line) => ({
    productId: line.product_id,
    number: line.product_number,
    attributeNames: stockName(line),
  }));
  return JSON.stringify({
    agentProvinceCode: address.province_code,
    agentCityCode: address.city_code,
    agentRegionCode: address.region_code,
    shopOrder: JSON.stringify(shopOrder),
  });
});
const found = latest(storeQuestion, async (question) =>
  holdingStores(asList<FoundStore>(await send('productshow/find_agent_list', JSON.parse(question)))),
);

/** The stores that can hand these goods over. */
export const operatGrade = computed<PickupStore[]>(
  () => (ownsStore ? shopStore.answer.value : found.answer.value) ?? [],
);

/** The mall did not say which stores there are. */
export const areStoresMissing = found.isMissing;

const kept = passing.record('distributionMode');
const chosenMode = signal<Mode | 0>(kept?.of === checkoutId ? kept.mode : 0);

export const modesOffered = computed<Mode[]>(() => {
  if (ownsStore) return [modes.pickUp, modes.home];
  // As long as nobody knows, a choice stays: goods that are to be collected would else go out by courier.
  const isUnknown = chosenMode.value !== 0 && (found.isAsking.value || areStoresMissing.value);
  return isUnknown || operatGrade.value.length ? [modes.pickUp, modes.home, modes.express] : [modes.express];
});

/** The chosen one, as long as the goods can reach the shopper in it. */
export const distributionMode = computed<Mode>(
  () =>
    modesOffered.value.find((mode) => mode === chosenMode.value) ??
    (ownsStore ? modes.pickUp : modes.express),
);

/** Where the address lies. It matters only where a store may bring the goods. */
const placeQuestion = computed(() => {
  const address = userAddress.value;
  if (!address || !operatGrade.value.length) return '';
  const whole = regionText(address).replace(/ /g, '') + address.detailed_address;
  return JSON.stringify({ address: whole, city: cityName(address.city, address.province) });
});
const place = latest(placeQuestion, (question) =>
  pointOf(mapService, JSON.parse(question)).catch(() => null),
);

/** The one that brings the goods: the nearest that delivers as far as the address. */
const nearestStore = computed(() => deliveringStore(operatGrade.value, place.answer.value));

export const chosenStore = remembered('store', 0);

/** The one in which the shopper collects them. */
export const collectingStore = computed<PickupStore | undefined>(() => {
  const stores = operatGrade.value;
  return (
    stores.find(({ id }) => id === chosenStore.value) ??
    stores.filter(({ merchantIds }) => String(merchantIds) === $_GET.mid).pop() ??
    stores[0]
  );
});

export function chooseStore({ id }: PickupStore): void {
  chosenStore.value = id;
}

/** The store that hands the goods over in the chosen mode. */
export const servingStore = computed(() => {
  if (distributionMode.value === modes.express) return undefined;
  return distributionMode.value === modes.pickUp ? collectingStore.value : nearestStore.value;
});

/** The stores, or whether they are near enough, are not known yet. */
export const isFindingStores = computed(
  () =>
    found.isAsking.value ||
    (ownsStore && !shopStore.answer.value && !shopStore.isMissing.value) ||
    (distributionMode.value === modes.home && place.isAsking.value),
);

/** Why the goods can't go out in the chosen mode. */
export const deliveryFault = computed(() => {
  if (distributionMode.value === modes.express || servingStore.value || isFindingStores.value) return '';
  if (distributionMode.value === modes.pickUp || !operatGrade.value.length)
    return '暂时没有可以提供服务的门店，请稍后再试!';
  if (!userAddress.value) return '';
  return place.answer.value
    ? '您选择的地址超出配送距离，请重新选择地址或选择到店自取!'
    : '您选择地址没有解析到结果!';
});

export function chooseMode(mode: Mode): void {
  chosenMode.value = mode;
  passing.set('distributionMode', { of: checkoutId, mode });
  if (mode === modes.home) place.again();
}

// Whoever wants it brought learns at once that it is too far, also when he has changed the address.
effect(() => {
  if (distributionMode.value !== modes.home || !deliveryFault.value) return;
  toast(place.answer.value ? '您选择的地址超出配送距离，请重新选择！' : deliveryFault.value, 1000);
});
