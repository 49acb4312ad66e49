import { isMobileNumber } from '../../../src/ui/forms/phone-number';
import { type Answers, refuse } from '../../answer';
import { addressesKnownTo, writers } from '../../data/customers';
import type { Address } from '../../data/members';
import { hasCloudStore } from '../../data/permissions';
import type { Mall, Member } from '../../mall';

const most = 20;

export const answers: Answers = {
  'phone/user/find_user_address'({ mall, params, member }) {
    const own = member();
    const type = Number(params.type ?? 1);
    return addressesKnownTo(mall, own, ownerOf(mall, params, own)).filter((address) => address.type === type);
  },

  'phone/user/add_user_address'({ mall, params, member }) {
    const own = member();
    const owner = ownerOf(mall, params, own);
    const type = Number(params.type ?? 1);
    const { isdefault, ...place } = { ...readAddress(params), type };
    const ofType = owner.addresses.filter((address) => address.type === type);
    // A browser whose connection breaks may send the same again by itself.
    let address = addressesKnownTo(mall, own, owner).find((one) => isSame(one, place));
    if (!address) {
      // What others have written down takes none of the room that a member has for his own.
      const written = ofType.filter((one) => (writers(mall).get(one) ?? owner) === own);
      if (written.length >= most) refuse(`最多保存${most}个收货地址`);
      const ids = [...mall.members.values()].flatMap(({ addresses }) => addresses.map(({ id }) => id));
      address = { id: Math.max(0, ...ids) + 1, ...place, isdefault: 2 };
      owner.addresses.push(address);
      if (owner !== own) writers(mall).set(address, own);
    }
    // Where somebody's parcels go he says himself. As long as he has not, the member who has brought him may.
    const isOpen = owner.user_referee === own.user_account && ofType.every((one) => one.isdefault !== 1);
    if (isdefault === 1 && (owner === own || isOpen)) makeDefault(owner, address);
    return address;
  },

  /** With the number and `isdefault` alone it makes an address the default one. */
  'phone/user/update_user_address'({ mall, params, member }) {
    const own = member();
    const address = addressOf(own, params.id) ?? refuse('收货地址不存在');
    if (params.consignee_name === undefined) address.isdefault = Number(params.isdefault);
    else {
      Object.assign(address, readAddress(params));
      writers(mall).delete(address);
    }
    if (address.isdefault === 1) makeDefault(own, address);
  },

  'phone/user/delete_user_address'({ params, member }) {
    const own = member();
    const address = addressOf(own, params.id) ?? refuse('收货地址不存在');
    own.addresses = own.addresses.filter((other) => other !== address);
  },

  /** One that is gone is an empty record. */
  'phone/user/find_user_address_detail': ({ params, member }) => addressOf(member(), params.id) ?? {},
};

/** Whoever may use the cloud store sends goods to his customers, and writes down where they live. */
function ownerOf(mall: Mall, { userId }: Record<string, string>, own: Member): Member {
  if (!userId || Number(userId) === own.id) return own;
  const customer = hasCloudStore(own) && mall.members.get(Number(userId));
  return customer || refuse('客户不存在');
}

const isSame = (address: Address, other: Omit<Address, 'id' | 'isdefault'>) =>
  Object.entries(other).every(([name, value]) => address[name as keyof Address] === value);

const addressOf = ({ addresses }: Member, id?: string) =>
  addresses.find((address) => address.id === Number(id));

/** Each kind of address has a default of its own. */
function makeDefault({ addresses }: Member, chosen: Address): void {
  for (const address of addresses) {
    if (address.type === chosen.type) address.isdefault = address === chosen ? 1 : 2;
  }
}

/** The texts stay escaped, as the forms send them. */
function readAddress(params: Record<string, string>): Omit<Address, 'id' | 'type'> {
  const text = (name: string) => params[name]?.trim() || refuse('收货信息不完整');
  if (!isMobileNumber(params.phone ?? '')) refuse('手机号码格式不正确');
  return {
    consignee_name: text('consignee_name'),
    phone: text('phone'),
    province: text('province'),
    city: text('city'),
    region: text('region'),
    province_code: text('province_code'),
    city_code: text('city_code'),
    region_code: text('region_code'),
    detailed_address: text('detailed_address'),
    postalcode: params.postalcode ?? '',
    isdefault: Number(params.isdefault) === 1 ? 1 : 2,
  };
}
