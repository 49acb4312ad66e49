/*
 * Lets a member choose which after-sale service to ask for. An order that is not completed offers
 * two kinds of refund, a completed one only an exchange, if the goods allow it. The choice travels
 * to the refund page in two ways: the goods through the `refundOrderInfo` entry, the kind through
 * the address. The same entry also serves as a flag: once it is gone while this page still
 * remembers its goods, the page steps back by itself.
 */
import { $_GET, back, goTo, Nothing, ready, set_header, show, stored, whenShown } from 'shell';
import { toOrders } from '../ui/payment/orders';
import { remembered } from '../ui/remembered';
import { ConcernedGoods, NoGoods } from './after-sale/goods';
import type { ConcernedLine } from './records';
import { allowsExchange } from './states';

/** Which service the goods may have depends on whether their order is completed. */
const isCompleted = $_GET.aftersale === '1';

const refunds = [
  { kind: 2, name: '仅退款', hint: '未收到货（包含未签收），或卖家协商同意前提下' },
  { kind: 1, name: '退货退款', hint: '已收到货，需要退还已收到的货物' },
];
const exchanges = [{ kind: 3, name: '申请换货', hint: '已收到货，需要换货的产品' }];

/** The goods as their order has handed them over. In another tab, others may have been chosen since. */
const goods = remembered<ConcernedLine | null>('goods', stored.record('refundOrderInfo')).value;

/** Once the request is sent there is nothing left to choose here for whoever comes back. */
const isOver = () => goods && !stored.record('refundOrderInfo');

ready(() => {
  set_header('refundChoose', '申请售后', true, undefined, isback);
  if (isOver()) back();
  else show(<Choice />);
});
// `goods` stays as it was at loading, but `isOver` reads the entry afresh at each call and so
// notices a request that was sent in the meantime.
whenShown(() => isOver() && back());

function isback(): void {
  stored.remove('refundOrderInfo');
  back();
}

function toRefundPage(line: ConcernedLine, kind: number): void {
  // Written again because the refund page reads this entry when it loads, and another choice may
  // have replaced it.
  stored.set('refundOrderInfo', line);
  goTo(`refund?order_back_type=${kind}`);
}

function Choice() {
  if (!goods) return <NoGoods lead={() => toOrders('all')} />;
  // The filter ignores the entry it looks at, so it keeps all exchanges or none: goods with "1,2"
  // leave an empty list, and the notice below appears instead.
  const services = isCompleted ? exchanges.filter(() => allowsExchange(goods)) : refunds;
  return (
    <>
      <ConcernedGoods of={goods} />
      {services.length ? (
        <ul class="services">
          {services.map(({ kind, name, hint }) => (
            <li key={kind}>
              <button type="button" class="go" onClick={() => toRefundPage(goods, kind)}>
                <Icon kind={kind} />
                <span>
                  <b>{name}</b>
                  <small>{hint}</small>
                </span>
              </button>
            </li>
          ))}
        </ul>
      ) : (
        <Nothing picture="package" lead={['返回订单', isback]}>
          该商品不支持换货
        </Nothing>
      )}
    </>
  );
}

/**
 * The keys are the `kind` numbers of the services above; a new kind needs its own shape here, or
 * its icon stays blank.
 */
const shapes: Record<number, string> = {
  1: 'M4 8.500 12 4l8 4.500v7L12 20l-8-4.500zM4 8.500l8 4.500 8-4.500M12 13v7',
  2: 'M12 3.500a8.500 8.500 0 1 0 .01 0M8.500 8l3.500 4.500L15.500 8M12 12.500V17M9 13h6',
  3: 'M5 9h13l-3.500-3.500M19 15H6l3.500 3.500',
};

const Icon = ({ kind }: { kind: number }) => (
  <svg viewBox="0 0 24 24" aria-hidden="true">
    <path d={shapes[kind]} />
  </svg>
);
