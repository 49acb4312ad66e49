import { askList, isUnanswered, send } from 'shell';
import { sendOnce } from '../ui/outcome';
import { type Address, type AddressRecord, addressFields, readAddress } from './addresses';

export type WrittenAddress = Omit<Address, 'id'>;

/**
 * The member's addresses of one kind: where his orders go or, of `type` 2, where his prizes go. With `userId` they are
 * those of a customer to whom he sends goods.
 */
export function addressBook(of: { type?: number; userId?: number } = {}) {
  /** A new one that was sent without an answer. The mall may have it all the same. */
  let unanswered: WrittenAddress | undefined;

  async function find(): Promise<Address[]> {
    const question = { ...of, unixtime: Date.now() };
    return (await askList<AddressRecord>('phone/user/find_user_address', question)).map(readAddress);
  }

  async function findSame(address: WrittenAddress): Promise<Address | undefined> {
    const names = ['region_code', 'detailed_address', 'consignee_name', 'phone'] as const;
    return (await find()).find((one) => names.every((name) => one[name] === address[name]));
  }

  async function change(id: number, address: WrittenAddress): Promise<number> {
    await send('phone/user/update_user_address', { id, ...addressFields(address), ...of });
    return id;
  }

  /** Gives the number of the new address. After a lost answer it changes the one that the mall has by now. */
  async function add(address: WrittenAddress): Promise<number | undefined> {
    // A customer's address is his own to change. One that he has already needs no second.
    const his = of.userId && (await findSame(address));
    if (his) return his.id;
    const known = !of.userId && unanswered && (await findSame(unanswered));
    if (known) return change(known.id, address);
    try {
      const fields = { ...addressFields(address), ...of };
      const find = () => findSame(address);
      const path = 'phone/user/add_user_address';
      const added = await sendOnce<AddressRecord | null, Address | undefined>(path, fields, { find });
      return added?.id;
    } catch (reason) {
      if (isUnanswered(reason)) unanswered = address;
      throw reason;
    }
  }

  return { find, add, change };
}
