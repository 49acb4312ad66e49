import { computed, signal } from '@preact/signals';
import {
  choiceOf,
  findUnchosen,
  fitting,
  type Specification,
  type SpecificationValue,
  specificationsOf,
  stockOf,
  unitPrice,
} from '../specifications';
import { goodDetails } from './product';

export const raiseAttributes = computed(() => specificationsOf(goodDetails.value?.product_attribute ?? []));
/** The ids of the chosen values, the newest last. */
export const chosen = signal<readonly number[]>([]);
export const raiseObj = computed(() => choiceOf(raiseAttributes.value, chosen.value));
export const unChooseArr = computed(() => findUnchosen(raiseAttributes.value, raiseObj.value));
export const goodUnitPrice = computed(() =>
  unitPrice(goodDetails.value?.product_shop_money ?? 0, raiseObj.value),
);

/** The pieces that there are of what is chosen; until all is chosen, of the whole product. */
export const stock = computed(() => {
  const { product_stock = 0, productAttributeStock = [] } = goodDetails.value ?? {};
  if (unChooseArr.value.length) return { names: '', count: product_stock };
  return stockOf(productAttributeStock, raiseObj.value);
});

/** All pictures of the product: its cover, then those of its values. */
export const goodImages = computed(() => [
  {
    id: 0,
    value: goodDetails.value?.product_name ?? '',
    image: goodDetails.value?.product_cover_image ?? '',
  },
  ...raiseAttributes.value.flatMap(({ values }) => values.filter(({ image }) => image)),
]);
/** The place in `goodImages` of the picture that shows what is chosen. */
export const shownImage = computed(() => {
  const ids = [...raiseObj.value.values()].map(({ id }) => id);
  return Math.max(0, ...goodImages.value.map(({ id }, place) => (ids.includes(id) ? place : 0)));
});

/**
 * Chooses a value in place of the specification's other ones, or takes the choice back when it was this one. Values of
 * other specifications go when there is nothing of them together with this one.
 */
export function chooseRaiseAttr({ values }: Specification, { id }: SpecificationValue): void {
  const others = chosen.value.filter((one) => values.every((value) => value.id !== one));
  const rows = goodDetails.value?.productAttributeStock ?? [];
  chosen.value = chosen.value.includes(id) ? others : fitting(raiseAttributes.value, rows, [...others, id]);
}
