/*
 * Answers the pages of the cloud store: the goods to stock up on, what another member's store
 * holds, and the member's own orders there. Both lists of goods and the order list check the
 * member's right first, then filter, and hand the rows to paged last. Saving, cancelling and
 * paying pass straight on to the cloud store's data.
 */
import type { CloudProduct } from '../../../src/agents/cloudstore/records';
import { type Answers, refuse } from '../../answer';
import {
  cancelCloudOrder,
  checkRight,
  cloudOrdersOf,
  isForCloudStores,
  payCloudOrder,
  saveCloudOrder,
  stockOf,
} from '../../data/cloud-store';
import { addressOf } from '../../data/orders';
import type { Product } from '../../data/products';
import { numberedPage } from '../../lists';

/** A list in the form in which the cloud store gets its lists. */
const paged = <Row>(rows: Row[], params: Record<string, string>) => ({
  records: numberedPage(rows, params),
  total: rows.length,
});

/**
 * Renames the fields of a product to those that the cloud store's pages read. Both the goods and
 * the stock of a store go through it.
 */
const listed = (product: Product): CloudProduct => ({
  id: product.id,
  productCoverImage: product.product_cover_image,
  productName: product.product_name,
  productRemarks: product.product_remarks,
  productShopMoney: product.product_shop_money,
  productIntegral: product.product_integral,
  productStock: product.product_stock,
});

export const answers: Answers = {
  'phone/product/yuncang_product'({ mall, params, member }) {
    checkRight(member());
    // Mapped before the search, which therefore reads productName. An empty name is part of every
    // name, so without a search all goods stay. The total counts what the search leaves, not the
    // page.
    const goods = [...mall.products.values()].filter(isForCloudStores).map(listed);
    const { productName = '' } = params;
    return paged(
      goods.filter((product) => product.productName.includes(productName)),
      params,
    );
  },

  /** Members with a cloud store buy from each other's, so they see what is there. */
  'yuncang/page'({ mall, params, member }) {
    checkRight(member());
    const owner = mall.members.get(Number(params.userId)) ?? refuse('云仓不存在');
    const stock = stockOf(mall, owner);
    return paged(
      stock.map(({ product, productNumber }) => ({ product: listed(product), productNumber })),
      params,
    );
  },

  'phone/yuncangOrder/page'({ mall, params, member }) {
    const own = member();
    checkRight(own);
    const { state, keyword = '' } = params;
    // Without a state orders of every state match. The keyword may be in the order number, the
    // product's name or any part of the receiver's address.
    const found = cloudOrdersOf(mall, own).filter((order) => {
      const receiver = Object.values(addressOf(order.address)).join(' ');
      const texts = [order.orderNumber, order.productName, receiver];
      return (!state || order.state === Number(state)) && texts.some((text) => text.includes(keyword));
    });
    // Leaves out the fields named here and sends the rest. It has to follow the search, which
    // still needs the address.
    const rows = found.map(({ payer, buyer, address, product, line, due, kind, seller, ...order }) => order);
    return paged(rows, params);
  },

  'phone/yuncangOrder/save'({ mall, params, member }) {
    saveCloudOrder(mall, member(), params);
  },

  'phone/yuncangOrder/cancelYuncangOrder'({ mall, params, member }) {
    cancelCloudOrder(mall, member(), params.orderNumber);
  },

  'phone/yuncang/buyToYuncang'({ mall, params, member }) {
    payCloudOrder(mall, member(), params);
  },
};
