/** A category of merchants. The mall sends them as one list. */
export interface Category {
  id: number;
  /** The category that it belongs to; 0 for a main one. */
  fid: number;
  name: string;
  image: string;
  /** 1: shown. */
  state: number;
  /** Addresses of the banners of a main category, with commas between them. */
  rotationChart: string;
}

/** A merchant in a list. */
export interface ListedMerchant {
  id: number;
  logo: string;
  alliancesName: string;
  alliancesDescribe: string;
  /** Metres from where one asks; none where that is unknown. */
  distance?: number;
}

export interface Merchant extends ListedMerchant {
  /** The member whose it is. */
  userId: number;
  /** Addresses of pictures, with commas between them. */
  rotaryImage: string;
  province: string;
  city: string;
  region: string;
  detailedAddress: string;
  /** Longitude and latitude. */
  anglex: number;
  angley: number;
  contactsPhone: string;
  /** Markup of the merchant's. */
  details: string;
  mainCategor: number;
}

/** What a merchant offers, in a list. */
export interface ListedOffer {
  id: number;
  /** 1 food, 2 hotel, 3 amusement, 101 other. */
  productType: number;
  coverImage: string;
  title: string;
  describe: string;
  price: number;
  /** The red packets that it takes in place of money. */
  integral: number;
}

export interface Offer extends ListedOffer {
  alliancesId: number;
  alliancesName: string;
  alliancesBusiness: Merchant;
  halfYearSales: number;
  /** Addresses of pictures, with commas between them. */
  images: string;
  /** Markup of the merchant's. */
  content: string;
  /** What it costs without the offer. */
  marketPrice: number;
  alliancesProductMains: Detail[];
}

/** One line of what an offer holds, or of what its buyer has to know. */
export interface Detail {
  /** 1 what it holds, 2 notes for the buyer. */
  mainType: number;
  /** The title of the group in which the line stands. */
  typeTitle: string;
  typeContent: string;
  /** How many portions, and what they cost. */
  typeNumber: number;
  typePrice: number;
  /** 1: food shows both. */
  isPrice: number;
}
