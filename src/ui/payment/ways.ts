import { askList, askSome, isApp, isForAgents, isWxBrowser, payAppWeChatId, phoneUser, stored } from 'shell';
import { findPermissions } from '../permissions';
import { permittedWays } from '../rights';
import { offeredWays, usualWay, type Way, type WayPrice } from './way-rules';

export { balanceCode, type Way, wayOfOrder } from './way-rules';

export interface Ways {
  /** Those that the shopper can choose from, in the mall's order. There may be none. */
  offered: Way[];
  /** The one to begin with. For an order that is placed already, `wayOfOrder(offered, advance_pay)` tells another. */
  first?: Way;
  /** What every product costs in every way. Empty in the agents' mall, which prices by grade. */
  prices: WayPrice[];
}

/**
 * Finds the ways in which `products`, the ids of the goods, can be paid; offline only where `offline` says that they
 * may be. Some goods can't be paid in every way, or cost more in one than in another. With `pricesByGrade`, as agents
 * buy, that is not so, and not asked. Rejects with a `Refusal` when the mall doesn't tell one of the lists, or names no
 * way at all; it can be asked again.
 */
export async function findWays({
  products,
  offline = false,
  pricesByGrade = isForAgents,
}: {
  products: number[];
  offline?: boolean;
  pricesByGrade?: boolean;
}): Promise<Ways> {
  const star_id = phoneUser.value?.user_star;
  const [ways, permissions, prices] = await Promise.all([
    askSome<Way>('common/find_pay_list'),
    findPermissions(),
    pricesByGrade ? [] : askList<WayPrice>('common/find_product_pay', { id: products.join(','), star_id }),
  ]);
  const weChat = ways.filter(({ dict_code, app_id }) => Number(dict_code) === 2 && app_id).pop();
  if (weChat) stored.set('payAppId', weChat.app_id);

  const setting = isApp() ? 'app' : isWxBrowser() ? 'wechat' : 'browser';
  const permitted = permittedWays(permissions);
  const offered = offeredWays({ ways, permitted, prices, setting, payAppWeChatId, offline });
  return { offered, first: usualWay(offered, prices), prices };
}
