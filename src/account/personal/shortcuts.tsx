import { goTo, memberCentre, phoneUser, stored } from 'shell';
import { matters } from '../../ui/rights';
import { All, Card, Outline, type Shortcut, Shortcuts } from './card';
import { agentType, type Counts } from './figures';
import { customersOrders, type OrderShortcut } from './layout';
import {
  agent,
  customersCounts,
  hasCustomers,
  layout,
  orderCounts,
  permissions,
  rights,
  tools,
} from './state';
import { toolActions } from './tool-actions';

/** Opens an order list on the tab that was asked for, not on the one that was seen last. */
function toOrder(key: number, ofCustomers?: boolean): void {
  stored.remove('order_index');
  goTo(layout.orderList(key, ofCustomers));
}

const orderShortcuts = (orders: OrderShortcut[], counts: Counts | null, ofCustomers?: boolean): Shortcut[] =>
  orders.map(([title, key, icon], place) => ({
    title,
    icon: <Outline of={icon} />,
    count: counts?.[place],
    opens: () => toOrder(key, ofCustomers),
  }));

export const Orders = () => (
  <Card title="我的订单" all={<All text="查看全部" open={() => toOrder(0)} />}>
    <Shortcuts of={orderShortcuts(layout.orders, orderCounts.answer.value)} columns={layout.orders.length} />
  </Card>
);

export function CustomersOrders() {
  if (!hasCustomers.value) return null;
  return (
    <Card title="下级订单" all={<All text="查看更多订单" open={() => toOrder(0, true)} />}>
      <Shortcuts of={orderShortcuts(customersOrders, customersCounts.answer.value, true)} columns={3} />
    </Card>
  );
}

export function Agent() {
  const record = agent.answer.value;
  if (!record?.operatGrade) return null;
  const { grade_name, is_retail_store } = record.operatGrade;
  const shortcuts: Shortcut[] = [
    { title: grade_name, icon: 'bar-chart', opens: `agentCount?agentType=${agentType(record)}` },
    { title: '订单详情', icon: 'clipboard', opens: 'agentCountDetail' },
    { title: '库存量', icon: 'package', opens: `inventory?is_retail_store=${Number(is_retail_store)}` },
  ];
  return (
    <Card title={grade_name}>
      <Shortcuts of={shortcuts} columns={3} />
    </Card>
  );
}

const earnings: Shortcut[] = [
  { title: '区域订单', icon: 'round-pushpin', opens: 'regionOrder' },
  { title: '代理收益', icon: 'money-bag', opens: 'agentProfit' },
  { title: '店家扫码', icon: 'camera', opens: 'snap' },
  { title: '收款码', icon: 'credit-card', opens: 'receiptCode' },
  { title: '自取订单', icon: 'shopping-bags', opens: 'agant_self_order' },
];

export const Earnings = () => (
  <Card title="代理商收益">
    <Shortcuts of={earnings} columns={5} />
  </Card>
);

/** What the mall doesn't list it allows here, unlike the tools. */
const isOpen = (code: number) => Boolean(permissions.answer.value) && rights.value.get(code) !== false;

const coupons: Shortcut[] = [
  { title: '未使用', icon: 'ticket', opens: 'userCoupon?tab=0' },
  { title: '已使用', icon: 'receipt', opens: 'userCoupon?tab=1' },
  { title: '已过期', icon: 'hourglass-done', opens: 'userCoupon?tab=2' },
];

export function Coupons() {
  // Nearly every level has them, and they would push down the wallet if they came later.
  const areAwaited = !permissions.answer.value && !permissions.isMissing.value;
  if (!areAwaited && !isOpen(matters.coupons)) return null;
  return (
    <Card title="我的优惠券" all={<All text="领券中心" open={() => goTo('coupon')} />}>
      <Shortcuts of={coupons} columns={3} />
    </Card>
  );
}

export function CloudStore() {
  if (!memberCentre.hasCloudStore || !isOpen(matters.cloudStore)) return null;
  const page = (type: string) => `pubIndex?p=cloudstore&type=${type}&f=1`;
  const shortcuts: Shortcut[] = [
    { title: '我的云仓', icon: 'package', opens: page('mine') },
    { title: '我要进货', icon: 'inbox-tray', opens: page('purchase') },
    {
      title: '零售出仓',
      icon: 'outbox-tray',
      opens: `${page('retail')}&userId=${phoneUser.value?.user_id}`,
    },
    { title: '订单管理', icon: 'clipboard', opens: page('order') },
  ];
  return (
    <Card title="我的云仓">
      <Shortcuts of={shortcuts} />
    </Card>
  );
}

export function GoodsBalance() {
  if (!memberCentre.hasGoodsBalance || !rights.value.get(matters.goodsBalance)) return null;
  return (
    <section class="centre-card row">
      <All text="充值货款" open={() => goTo('pubIndex?p=moneybag&com=1')} />
    </section>
  );
}

export function Tools() {
  if (!tools.value) return permissions.isMissing.value ? null : <WaitingTools />;
  const shortcuts = tools.value.map(({ title, icon, opens }) => ({
    title,
    icon,
    opens: typeof opens === 'string' ? opens : toolActions[opens.action],
  }));
  return (
    <Card title="必备工具">
      <Shortcuts of={shortcuts} />
    </Card>
  );
}

const WaitingTools = () => (
  <Card title="必备工具">
    <i class="awaited-tiles" role="status" aria-label="正在加载" />
  </Card>
);
