import {
  $_GET,
  agentDomain,
  ask,
  askRecord,
  back,
  phoneUser,
  ready,
  set_header,
  show,
  toast,
  whenShown,
} from 'shell';
import { storeAddress } from '../checkout/stores';
import { actionsheet, openMapApp } from '../ui/maps/map-apps';
import { oneAtATime } from '../ui/one-at-a-time';
import { confirm } from '../ui/over/dialog';
import { Picture } from '../ui/pictures/picture';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { confirmUse, isUsable, merchantsOf, stateOf, type Voucher, type VoucherMerchant } from './voucher';
import { VoucherHead } from './voucher-head';

const { id = '' } = $_GET;

const voucher = needed(async () => {
  const found = await askRecord<Voucher>('phone/productWriteUser/selectById', { id });
  if (isUsable(found) && !code.answer.value) code.ask();
  return found;
});

/** The picture that the merchant scans. It leads him to the page on which he confirms. */
const code = needed(() =>
  ask<string>('phone/productWriteUser/getWriteQrCode', {
    url: `${agentDomain}verify_affirm.html?id=${id}`,
    user_head: phoneUser.value?.user_head,
  }),
);

ready(() => {
  set_header('verify_detail', '核销界面');
  show(<Detail />);
  voucher.ask();
});
// The merchant may have confirmed meanwhile.
whenShown(voucher.ask);

const confirmWrite = oneAtATime(async () => {
  if (!(await confirm('是否要确认核销？确认核销后不能更改'))) return;
  // Whatever became of it, the page shows how the voucher stands.
  await confirmUse(id).finally(voucher.ask);
  await new Promise<void>((read) => toast('核销成功', 1000, '', read));
  back();
});

function Detail() {
  const found = voucher.answer.value;
  if (!found) return <Awaited of={voucher} name="核销信息" />;
  return (
    <>
      <VoucherHead voucher={found}>{found.specialDescript && <p>{found.specialDescript}</p>}</VoucherHead>
      {isUsable(found) ? (
        <Code isForOne={!found.userGradeIds} />
      ) : (
        <button type="button" class="over" disabled>
          {stateOf(found)}
        </button>
      )}
      <section class="voucher-merchants">
        <h2>商家信息</h2>
        <ul>
          {merchantsOf(found).map((merchant) => (
            <Merchant key={merchant.id} merchant={merchant} />
          ))}
        </ul>
      </section>
    </>
  );
}

const Code = ({ isForOne }: { isForOne: boolean }) => (
  <section class="voucher-code">
    <h2>核销二维码</h2>
    {code.isMissing.value ? (
      <Missing of={code} />
    ) : (
      <div class="code">
        {code.answer.value && <img src={code.answer.value} alt="核销二维码，请商家扫描" />}
      </div>
    )}
    {isForOne && (
      <button type="button" class="button" disabled={confirmWrite.isBusy} onClick={confirmWrite}>
        确认核销
      </button>
    )}
  </section>
);

function Merchant({ merchant }: { merchant: VoucherMerchant }) {
  const address = storeAddress(merchant);
  const guide = () => actionsheet(openMapApp(merchant.angley, merchant.anglex, address));
  return (
    <li>
      <Picture src={merchant.agentLog} width={40} height={40} />
      <div>
        <b>{merchant.agentName}</b>
        <button type="button" aria-label={`导航到 ${address}`} onClick={guide}>
          {address}
        </button>
      </div>
    </li>
  );
}
