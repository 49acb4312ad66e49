import { phoneUser, ready, set_header, show, whenShown } from 'shell';
import { refreshBalances } from '../ui/balances/figures';
import { DealList, dealRecords } from './deal-list';

const deals = dealRecords();
const heads = ['交易时间', '商家名称', '价格/数量', '交易金额'];

ready(() => {
  set_header('transOrder', '订单');
  if (!phoneUser.value) return;
  show(
    <div class="still-screen">
      <DealList of={deals} heads={heads} empty="暂无订单信息" />
    </div>,
  );
  // A deal has moved cash, and often options: other pages read what the phone keeps of them.
  refreshBalances();
  whenShown(deals.reload);
});
