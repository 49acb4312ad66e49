import { signal } from '@preact/signals';
import { ask, find_user_address, goTo, joinMissing, stored, unlessSilent } from 'shell';
import type { Address } from '../../account/addresses';
import { shownText } from '../../ui/texts/kept-text';

/** The address that is shown, and that the order names; null for none. */
export const userAddress = signal<Address | null>(null);
export const isFindingAddress = signal(false);
/** The mall did not say what the first address is, or the one that he has chosen since. */
export const isAddressMissing = signal(false);
/** He has left to choose another address, or to change this one. Without an answer the order may go to the wrong place. */
let isOutdated = false;

let question = 0;

/** Fetches the address that the shopper has chosen, or his default one. Only the latest counts. */
export async function getUserAddress(): Promise<void> {
  question += 1;
  const asked = question;
  isFindingAddress.value = true;
  isAddressMissing.value = false;
  try {
    const address = await findAddress();
    if (asked !== question) return;
    userAddress.value = address;
    isOutdated = false;
  } catch (reason) {
    if (asked !== question) return;
    if (userAddress.value && !isOutdated) throw reason;
    // The page says it in place of the address.
    isAddressMissing.value = true;
    unlessSilent(reason);
  } finally {
    if (asked === question) isFindingAddress.value = false;
  }
}

joinMissing(() => isAddressMissing.value, getUserAddress);

async function findAddress(): Promise<Address | null> {
  const known = (await findNoted('chooseGoodAddressId')) ?? (await findNoted('goodAddressId'));
  if (known) return known;
  // On another phone he may have got his first address since he signed in here, or another default one.
  await find_user_address();
  return findNoted('goodAddressId');
}

async function findNoted(key: 'chooseGoodAddressId' | 'goodAddressId'): Promise<Address | null> {
  const id = stored.text(key);
  const found = id ? await ask<Address | null>('phone/user/find_user_address_detail', { id }) : null;
  // One that was deleted is an empty record.
  return found?.id ? asRead(found) : null;
}

/** The mall keeps its texts escaped. */
const asRead = (address: Address): Address => ({
  ...address,
  id: Number(address.id),
  consignee_name: shownText(address.consignee_name),
  detailed_address: shownText(address.detailed_address),
});

export function toAddresses(): void {
  isOutdated = true;
  goTo('shoppingAddress?flag=1');
}

/** Opens the form for the address that is shown. */
export function toEditAddress(): void {
  if (userAddress.value) stored.set('tempAddressID', String(userAddress.value.id));
  toAddresses();
}
