import { computed, signal } from '@preact/signals';
import { asList, joinMissing, Refusal, send, tell, toast, unlessSilent, wordsInPlace } from 'shell';
import { remembered } from '../ui/remembered';
import { areTicked, type CartGroup, type CartLine, chosenGroups, linesOf, sumOf, toggled } from './cart';

/** The cart as the mall keeps it, with the numbers that the shopper has set since. None until it has come. */
export const shopData = signal<CartGroup[] | null>(null);
export const hasFailed = signal(false);
/** The mall's own words, where it has refused to show the cart. */
export const refusal = signal('');

/** The ticked lines by their id. Who comes back from checkout finds his ticks. */
const tickedIds = remembered<number[]>('ticked', []);
const ticked = computed(() => new Set(tickedIds.value));

export const lines = computed(() => linesOf(shopData.value ?? []));
export const temporaryCheckedArr = computed(() => chosenGroups(shopData.value ?? [], ticked.value));
export const sum = computed(() => sumOf(linesOf(temporaryCheckedArr.value)));

export const isTicked = (some: readonly CartLine[]) => areTicked(some, ticked.value);
export function tick(some: readonly CartLine[]): void {
  tickedIds.value = [...toggled(some, ticked.value)];
}

/** The numbers that are on their way to the mall, by line. */
const saving = new Map<number, Promise<void>>();
/** Ends when the mall has judged every number. */
export const numbersSaved = () => Promise.all(saving.values());

let question = 0;
/** Counts what the mall has changed in the cart for this page: an answer from before it is out of date. */
let changes = 0;

/** Loads the cart anew. Lines that are still in it keep their ticks. */
export async function getCart(): Promise<void> {
  question += 1;
  const asked = question;
  hasFailed.value = false;
  try {
    const groups = await findCart();
    if (asked !== question) return;
    shopData.value = groups;
    tickedIds.value = tickedIds.value.filter((id) => lines.value.some((line) => line.id === id));
  } catch (reason) {
    if (asked !== question) return;
    if (shopData.value) throw reason;
    hasFailed.value = true;
    refusal.value = wordsInPlace(reason);
    // The page says it in place of the cart.
    if (!refusal.value) unlessSilent(reason);
  }
}
joinMissing(() => hasFailed.value, getCart);

/** The same behind the shopper's back, where the mall may know more than the page. */
export const renewCart = () => getCart().catch(unlessSilent);

async function findCart(): Promise<CartGroup[]> {
  await numbersSaved();
  const before = changes;
  const groups = asList<CartGroup>(await send('phone/user/find_shop_car'));
  if (saving.size || before !== changes) return findCart();
  return groups.map((group) => ({
    ...group,
    // Whatever was put here is bought as goods of the mall.
    product_list: group.product_list.map((line) => ({ ...line, is_autarky: 0 })),
  }));
}

/** Begins anew, with nothing ticked. */
export function cart_init(): void {
  tickedIds.value = [];
  renewCart();
}

const numberOf = (id: number) => lines.value.find((line) => line.id === id)?.product_number;

function setNumber(id: number, product_number: number): void {
  shopData.value = (shopData.value ?? []).map((group) => ({
    ...group,
    product_list: group.product_list.map((line) => (line.id === id ? { ...line, product_number } : line)),
  }));
}

/** Each tap on a stepper counts at once. The mall learns of one number after another, and at last of the last one. */
export function changeData(id: number, product_number: number): void {
  const taken = Number(numberOf(id));
  setNumber(id, product_number);
  if (!saving.has(id))
    saving.set(
      id,
      save(id, taken).finally(() => saving.delete(id)),
    );
}

/** Ends when the mall has taken the number shown, or has refused it, and the last one that it took is there again. */
async function save(id: number, taken: number): Promise<void> {
  /** Without an answer the mall may have taken a number all the same. */
  let isCertain = true;
  for (;;) {
    const product_number = numberOf(id);
    if (product_number === undefined || (isCertain && product_number === taken)) return;
    try {
      const id_number = JSON.stringify([{ id, product_number }]);
      await send('phone/user/update_shop_car', { id_number });
      changes += 1;
      taken = product_number;
      isCertain = true;
    } catch (reason) {
      if (!(reason instanceof Refusal)) throw reason;
      isCertain &&= Boolean(reason.status);
      // The shopper has thought better of it meanwhile.
      if (numberOf(id) !== product_number) continue;
      setNumber(id, taken);
      tell(reason);
      if (!isCertain) renewCart();
      return;
    }
  }
}

/** The lines that are being deleted. */
export const leaving = signal<ReadonlySet<number>>(new Set());

export async function deleteLine({ id }: CartLine): Promise<void> {
  if (leaving.value.has(id)) return;
  leaving.value = new Set([...leaving.value, id]);
  try {
    await saving.get(id);
    await send('phone/user/delete_shop_car', { id });
    changes += 1;
    toast('删除成功!', 1000);
    removeLine(id);
  } catch (reason) {
    if (reason instanceof Refusal && !reason.status) renewCart();
    throw reason;
  } finally {
    leaving.value = new Set([...leaving.value].filter((other) => other !== id));
  }
}

function removeLine(id: number): void {
  const groups = shopData.value ?? [];
  const isWholeGroup = (group?: CartGroup) => group?.product_list.every((line) => line.id === id);
  // With the last merchant's goods the cart begins anew.
  const isLastGroup = isWholeGroup(groups[groups.length - 1]);
  shopData.value = groups
    .filter((group) => !isWholeGroup(group))
    .map((group) => ({ ...group, product_list: group.product_list.filter((line) => line.id !== id) }));
  tickedIds.value = tickedIds.value.filter((ticked) => ticked !== id);
  if (isLastGroup) cart_init();
}
