import { askRecord, whole } from 'shell';
import type { Merchant, Offer } from './records';

/** A merchant or an offer as the pages need it, also where the mall leaves something empty. */

const merchant: Partial<Merchant> = {
  alliancesName: '',
  alliancesDescribe: '',
  logo: '',
  rotaryImage: '',
  province: '',
  city: '',
  region: '',
  detailedAddress: '',
  anglex: 0,
  angley: 0,
  contactsPhone: '',
  details: '',
};

const offer: Partial<Offer> = {
  productType: 0,
  alliancesName: '',
  alliancesBusiness: merchant as Merchant,
  coverImage: '',
  title: '',
  describe: '',
  halfYearSales: 0,
  images: '',
  content: '',
  price: Number.NaN,
  marketPrice: 0,
  integral: 0,
  alliancesProductMains: [
    { mainType: 0, typeTitle: '', typeContent: '', typeNumber: 0, typePrice: Number.NaN, isPrice: 0 },
  ],
};

export const findMerchant = async (id: string): Promise<Merchant> =>
  whole(merchant, await askRecord<Merchant>('alliancesBusiness/getById', { id }));

export const findOffer = async (id: string): Promise<Offer> =>
  whole(offer, await askRecord<Offer>('alliancesProduct/getById', { id }));

export const addressOf = ({ province, city, region, detailedAddress }: Merchant) =>
  // Some cities are provinces by themselves.
  [province, city === province ? '' : city, region, detailedAddress].join('');

/** How a merchant, or what he offers, is called where it is shared. */
export const sharedTitle = (name: string, { region, detailedAddress }: Merchant) =>
  `${name}(${region}${detailedAddress})`;
