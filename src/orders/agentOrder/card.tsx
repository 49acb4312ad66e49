/*
 * Renders one order of an agents' list as a card. The codes of the order decide what appears:
 * `isPayable` whether there is a tick, `agentActionsOf` which buttons. The card holds no state;
 * ticking and acting go back to the list through `tick` and `act`.
 */
import { goTo } from 'shell';
import { Tick } from '../../ui/forms/tick';
import { type AgentAction, agentActionLabels, agentActionsOf, isPayable } from '../agents';
import { Goods } from '../order/card';
import { Actions, MerchantName, Sum } from '../order-card';
import type { Order } from '../records';
import { isOver, stateLabel } from '../states';

/**
 * Offered actions that are not listed here, cancelling and following the parcel, get the grey
 * button.
 */
const mainActions: AgentAction[] = ['enSureGoods', 'affirmOrder'];

/** An order in a list of agents' orders, with a tick for those that can be paid together. */
export function AgentOrderCard({
  order,
  isOfNext,
  isTicked,
  tick,
  act,
}: {
  order: Order;
  /** It is from an agent below the member. */
  isOfNext: boolean;
  /**
   * Has no effect on an order that is not payable, as no tick is drawn for it.
   */
  isTicked: boolean;
  tick: () => void;
  act: (action: AgentAction) => unknown;
}) {
  const { order_number, merchant_id, merchant_name, total_amount } = order;
  return (
    <li class="order-card">
      <header>
        {isPayable(order) && <Tick isTicked={isTicked} toggle={tick} label={`选择订单 ${order_number}`} />}
        <MerchantName name={merchant_name} open={() => goTo(`store?id=${merchant_id}`)} />
        <b class={isOver(order) ? 'over' : ''}>{stateLabel(order)}</b>
      </header>
      <Goods of={order} />
      <Sum order_number={order_number} amount={total_amount} />
      <Actions
        labels={agentActionLabels}
        offered={agentActionsOf(order, isOfNext)}
        main={mainActions}
        act={act}
      />
    </li>
  );
}
