/** A line of an order, as lists of orders show it. */
export interface OrderLine {
  product_id: number;
  product_name: string;
  product_cover_image: string;
  /** The chosen specification in words. */
  product_attribute: string;
  product_number: number;
  /** Which of the member's discounts the product takes; 1 without it. */
  discount_type?: string | number;
}

/** What lists and details of orders have in common. One order is one purchase from one merchant. */
interface OrderFacts {
  id: number;
  order_number: string;
  user_id: number;
  merchant_id: number;
  merchant_name: string;
  /** 1 placed and not sent yet, 2 sent, 3 returned, 4 completed, 5 closed. */
  order_state: number;
  /** 1 unpaid, 2 paid. */
  order_transaction_state: number;
  /** 0: the goods are not reviewed yet. */
  order_evaluate_state: number;
  /** 1: handed over by a store. */
  is_yourself: number;
  /** 1 by courier, 2 collected at the store, 3 brought by the store. */
  distributionMode?: number;
  /** That store. */
  agent_name?: string;
  agent_address?: string;
  /** The payment way that was chosen when the order was placed; 7 offline. */
  advance_pay: number;
  /** What is to be paid, freight included, and the red packets that went into it. */
  total_amount: number;
  total_integral: number;
  logistics_number: string;
  logistics_name: string;
  logistics_code: string;
}

export interface Order extends OrderFacts {
  order_product: OrderLine[];
}

export interface DetailLine extends OrderLine {
  /** The money and the red packets that were paid for the whole line. */
  product_actual_money: number;
  product_integral: number;
  /** 1: goods of a nearby shop of the mall's own. */
  is_autarky: number;
  /** The kinds of after-sale service that the goods allow, such as "1,2,3"; 3 is an exchange, "0" stands for none. */
  after_sale_type: string;
  /** 1: a refund may be asked for. */
  returnable: number;
  /** -1 none, 0 refused, 1 applied for, 2 in progress, 3 awaiting the merchant, 4 done. */
  order_back_state: number;
  service_number: string;
  /** The order that it is part of, and what the merchant earns with the whole line. */
  order_number?: string;
  profit?: number;
}

/** A line for which its buyer wants after-sale service, on its way to the pages that ask for it. */
export interface ConcernedLine extends DetailLine {
  order_number: string;
  consignee_name: string;
  phone: string;
}

/** A parcel, on its way to the page that follows it. */
export interface ParcelToFollow {
  logisticsNum: string;
  logisticsName: string;
  /** The courier's code; the mall can do without. */
  logisticsCode?: string;
  productImg: string;
}

export interface OrderDetail extends OrderFacts {
  address_map: {
    consignee_name: string;
    phone: string;
    province: string;
    city: string;
    region: string;
    detailed_address: string;
  };
  product_list: DetailLine[];
  /** When it was placed, paid, sent and completed, in ms; 0 for what is still to come. */
  order_time: number;
  order_completion_time: number;
  logistics_time: number;
  order_end_time: number;
}

/** Goods with which something is wrong, as the list of the member's cases shows them. */
export interface AfterSaleEntry {
  service_number: string;
  merchant_id: number;
  merchant_name: string;
  product_image: string;
  product_name: string;
  product_attribute: string;
  product_number: number;
  /** 1 return and refund, 2 refund only, 3 exchange. */
  order_back_type: number;
  order_back_state: number;
}

/** A case of after-sale service: one line of an order with which something is wrong. */
export interface ServiceRecord
  extends Pick<OrderLine, 'product_name' | 'product_attribute' | 'product_cover_image' | 'product_number'> {
  /** 1 return and refund, 2 refund only, 3 exchange. */
  order_back_type: number;
  /** 0 refused, 1 applied for, 2 in progress, 3 awaiting the merchant, 4 done. */
  order_back_state: number;
  /** Where the merchant wants the goods to be sent. */
  merchant_contacts: string;
  merchant_phone: string;
  merchant_province_name: string;
  merchant_city_name: string;
  merchant_region_name: string;
  merchant_address: string;
  /** What the merchant says to the request. */
  admin_reason: string;
  /** The member's parcel, and the merchant's when he sends other goods; empty until there is one. */
  logistics_number: string;
  logistics_name: string;
  logistics_number_touser: string;
  logistics_name_touser: string;
  user_reason: string;
  /** The money and the red packets that come back. */
  back_money: number;
  back_integral: number;
  create_time: number;
}

/** A case on its way to the page where the member says how he has sent the goods back. */
export type ReturnedGoods = Pick<
  ServiceRecord,
  'product_name' | 'product_attribute' | 'product_cover_image' | 'product_number'
> &
  Partial<Pick<ServiceRecord, 'logistics_number' | 'logistics_name'>>;
