/** Goods that a member can put into his cloud store, as lists show them. */
export interface CloudProduct {
  id: number;
  productCoverImage: string;
  productName: string;
  productRemarks: string;
  /** The mall's price, and the red packets that one piece consumes of it. */
  productShopMoney: number;
  productIntegral: number;
  /** How many pieces the mall can supply. */
  productStock: number;
}

/** What a cloud store holds of a product. */
export interface StockEntry {
  product: CloudProduct;
  productNumber: number;
}

/** Goods on their way into a cloud store, or out of it. */
export interface CloudOrder {
  orderNumber: string;
  productCoverImage: string;
  productName: string;
  /** The price of one piece, how many there are, and the red packets that all of them consume. */
  productShopMoney: number;
  productNumber: number;
  totalIntegral: number;
  /** One of `states`. */
  state: number;
}

export const states = { unpaid: 1, awaitsMall: 2, done: 3, cancelled: 4 } as const;

/** What the mall is told about an order: into the own cloud store, out of one to an address, or into another. */
export const kinds = { purchase: 1, toAddress: 2, toStore: 3 } as const;
