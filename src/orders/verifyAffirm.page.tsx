import { $_GET, askRecord, goTo, isRefused, ready, set_header, show, toast } from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { Missing, needed } from '../ui/waiting/needed';
import { confirmUse, isUsable, stateOf, type Voucher } from './voucher';
import { VoucherHead } from './voucher-head';

const { id = '' } = $_GET;

/** Nothing for a voucher that this merchant doesn't accept. */
const voucher = needed(async () => {
  try {
    return { found: await askRecord<Voucher>('phone/productWriteUser/selectById', { id }) };
  } catch (reason) {
    if (isRefused(reason)) return { found: null };
    throw reason;
  }
});

ready(() => {
  set_header('verify_affirm', '核销界面');
  show(<Affirm />);
  voucher.ask();
});

const goHome = () => goTo('index', 'replace');

const confirmWrite = oneAtATime(async () => {
  // Whatever became of it, the page shows how the voucher stands.
  await confirmUse(id).finally(voucher.ask);
  await new Promise<void>((read) => toast('核销成功', 1000, '', read));
  goHome();
});

function Affirm() {
  const answer = voucher.answer.value;
  if (!answer) return voucher.isMissing.value ? <Missing /> : <div class="waiting-voucher" />;
  const { found } = answer;
  if (!found)
    return (
      <div class="not-here">
        <h2>显示异常</h2>
        <p>提示：二维码非此商家，请点击返回键重新扫码</p>
        <button type="button" class="button" onClick={goHome}>
          返回
        </button>
      </div>
    );
  return (
    <>
      <VoucherHead voucher={found} />
      <button
        type="button"
        class="button affirm"
        disabled={!isUsable(found) || confirmWrite.isBusy.value}
        onClick={confirmWrite}
      >
        {isUsable(found) ? '确认核销' : stateOf(found)}
      </button>
    </>
  );
}
