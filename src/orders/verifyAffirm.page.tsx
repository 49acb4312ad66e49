/*
 * Shows the voucher whose `id` is in the address and lets it be used up. `voucher` holds the
 * answer or the refusal, and `Affirm` draws the ticket, the refusal or the waiting state from it.
 */
import { $_GET, askRecord, goTo, Nothing, ready, say, set_header, show, tooFast } from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { Awaited, needed } from '../ui/waiting/needed';
import { Ticket } from './ticket';
import { confirmUse, isUsable, stateOf, type Voucher } from './voucher';

const { id = '' } = $_GET;

const voucher = needed(() => askRecord<Voucher>('phone/productWriteUser/selectById', { id }));

ready(() => {
  set_header('verify_affirm', '核销界面');
  show(<Affirm />);
  voucher.ask();
});

const goHome = () => goTo('index', 'replace');

/**
 * If `confirmUse` rejects, the voucher is still asked for again, but the steps after it are
 * skipped, so no success is announced.
 */
const confirmWrite = oneAtATime(async () => {
  // Whatever became of it, the page shows how the voucher stands.
  await confirmUse(id).finally(voucher.ask);
  await say('核销成功');
  goHome();
});

function Affirm() {
  const found = voucher.answer.value;
  // It is none that this merchant accepts.
  if (!found && voucher.refusal.value && voucher.refusal.value !== tooFast)
    return (
      <Nothing picture="ticket" advice="提示：二维码非此商家，请点击返回键重新扫码" lead={['返回', goHome]}>
        显示异常
      </Nothing>
    );
  // A `tooFast` refusal ends here too, instead of being shown as a voucher of another merchant.
  if (!found) return <Awaited of={voucher} name="核销信息" />;
  return (
    <Ticket voucher={found}>
      <button
        type="button"
        class="button wide"
        disabled={!isUsable(found) || confirmWrite.isBusy.value}
        onClick={confirmWrite}
      >
        {isUsable(found) ? '确认核销' : stateOf(found)}
      </button>
    </Ticket>
  );
}
