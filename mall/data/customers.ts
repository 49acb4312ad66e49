import { type Mall, type Member, partOf } from '../mall';
import type { Address } from './members';

/** Who has written down an address for somebody else, as long as that one has not changed it. */
export const writers = partOf(() => new WeakMap<Address, Member>());

/** What a seller may know of where somebody lives: his own customers' addresses, and those he has written down. */
export function addressesKnownTo(mall: Mall, seller: Member, customer: Member): Address[] {
  const isHis = customer === seller || customer.user_referee === seller.user_account;
  return customer.addresses.filter((address) => isHis || writers(mall).get(address) === seller);
}
