import { computed, signal } from '@preact/signals';
import { $_GET, passing, Refusal, replaceable, stored } from 'shell';
import { inform } from '../../ui/over/dialog';
import { remembered } from '../../ui/remembered';
import { find_isxg } from '../cart-requests';
import { stockName } from '../order-items';
import { type MerchantGroup, readGoods } from '../temporary-order';

/** What the page was opened with. Who comes back to it finds the same goods, whatever he buys in another tab. */
const handOver = remembered('handOver', {
  id: stored.text('checkoutId') ?? '',
  groups: stored.list('temporaryOrder') ?? [],
});
/** What is noted about another hand-over is not about these goods. */
export const checkoutId = handOver.value.id;

const handedOver = readGoods(handOver.value.groups);

/** The goods, by merchant. There are none where the hand-over could not be used. */
export const orderData = signal<MerchantGroup[]>(handedOver.groups);
/** Why there are none. */
export const fault = handedOver.fault;

export const lines = computed(() => orderData.value.flatMap(({ product_list }) => product_list));
export const productIds = lines.value.map(({ product_id }) => product_id);
export const shoppingCartRecordId = lines.value.flatMap(({ id }) => id ?? []);
/** Goods of a nearby shop of the mall's own. */
export const is_autarky = Number(lines.value[0]?.is_autarky) === 1;

/** Only what is bought at once can become more or less here. */
export const hasStepper = !$_GET.cart && lines.value.length === 1;

const first = () => lines.value[0];
const number = () => first()?.product_number ?? 1;

/** The number that the mall has allowed. */
let taken = number();
/** The mall is still judging the number that is shown. */
export const isChecking = signal(false);

/** Each tap counts at once. When the mall refuses a number, the last one that it has allowed comes back. */
export async function changeNumber(wanted: number): Promise<void> {
  const { product_limit } = first() ?? {};
  if (wanted < 1) return;
  if (wanted > number() && Number(product_limit) && wanted > Number(product_limit))
    return inform(`此产品最多限购${product_limit}件!`);
  setNumber(wanted);
  if (isChecking.value) return;
  isChecking.value = true;
  try {
    while (taken !== number()) await take(number());
  } finally {
    isChecking.value = false;
    handOver.value = { id: checkoutId, groups: orderData.value };
    // Another page may have handed over other goods meanwhile.
    if ((stored.text('checkoutId') ?? '') === checkoutId) stored.set('temporaryOrder', orderData.value);
  }
}

async function take(asked: number): Promise<void> {
  const [group] = orderData.value;
  const line = first();
  try {
    if (asked > taken && group && line)
      await find_isxg(group, { ...line, product_attribute_names: stockName(line) }, asked);
    taken = asked;
  } catch (reason) {
    // The shopper may have thought better of it meanwhile.
    if (reason instanceof Refusal && asked !== number()) return;
    setNumber(taken);
    throw reason;
  }
}

function setNumber(product_number: number): void {
  const [group, ...groups] = orderData.value;
  const [line, ...others] = group?.product_list ?? [];
  if (!group || !line) return;
  orderData.value = [{ ...group, product_list: [{ ...line, product_number }, ...others] }, ...groups];
}

const kept = passing.record('userMessage');
/** What the buyer writes to each merchant, by the merchant's number. */
export const userMessage = signal<Record<string, string>>(kept?.of === checkoutId ? kept.texts : {});

export function setUserMessage(merchant: number, text: string): void {
  userMessage.value = { ...userMessage.value, [merchant]: text };
  passing.set('userMessage', { of: checkoutId, texts: userMessage.value });
}

/** Notes nothing any more of what was chosen for these goods. */
export const forgetChoices = () => passing.remove('userMessage', 'distributionMode');

const leave = replaceable.back;
/** Goes back to where the goods were chosen, without a question. */
export function giveUp(): void {
  forgetChoices();
  leave();
}
