/** An option that is on the market: the platform's own, with the number 0, or a merchant's. */
export interface Option {
  merchantId: number;
  merchantName: string;
}

/** A merchant whose options are on the market. */
export interface OptionMerchant {
  id: number;
  merchantName: string;
  /** How many of its options there are in all, and how many it has left. */
  allOption?: number;
  residOption?: number;
}

/** What one option has cost at an instant, in ms. */
export interface PriceRecord {
  showTime: number;
  money: number;
}

/** What a member has of a merchant's options. */
export interface Holding {
  id: number;
  merchantId: number;
  userOption: number;
  merchant: OptionMerchant;
  merchantOptionMoneys: PriceRecord[];
}

/** 1: somebody wants to buy. 2: he wants to sell. */
export type Side = 1 | 2;

/** An order that stands in the market until others have dealt with all of it, or its owner takes it back. */
export interface MarketOrder {
  id: number;
  userId: number;
  userName: string;
  userHead: string;
  merchantId: number;
  merchant?: OptionMerchant | null;
  type: Side;
  /** Yuan for one option. */
  unitPrice: number;
  totalOptionNumber: number;
  remainOptionNumber: number;
  /** The least that others can deal with at once. */
  minOptionNumber: number;
  /** 1 open, 2 taken back, 3 completed. */
  state: 1 | 2 | 3;
}

/** Something that has moved a member's options. */
export interface OptionRecord {
  id: number;
  /** 11 bought from the merchant, 12 refunded, 21 came from a member, 22 went to one, 103 bought and 104 sold here. */
  optionType: number;
  /** Below 0 for what went. */
  option: number;
  createTime: number;
  merchantId: number;
  merchant?: OptionMerchant | null;
  /** The order that was dealt with. */
  userOptionOrder?: Pick<MarketOrder, 'id' | 'unitPrice'> | null;
  /** The other member of a transfer. */
  toorsoUserAccount?: string;
}
