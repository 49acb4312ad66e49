/*
 * Shows one voucher with its code for scanning and the merchants that accept it. `voucher` is
 * asked for first, and its answer decides whether `code` is asked for at all. `Detail` draws from
 * both. Showing the page again, or confirming on it, asks for the voucher anew, so the code gives
 * way to a disabled button once the state is no longer 0.
 */
import { $_GET, ask, askRecord, back, phoneUser, ready, say, set_header, show, whenShown } from 'shell';
import { storeAddress } from '../checkout/stores';
import { actionsheet, openMapApp } from '../ui/maps/map-apps';
import { oneAtATime } from '../ui/one-at-a-time';
import { confirm } from '../ui/over/dialog';
import { LineIcon } from '../ui/pictures/line-icon';
import { Picture } from '../ui/pictures/picture';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { confirmingSite } from './shared';
import { Ticket } from './ticket';
import { confirmUse, isUsable, merchantsOf, stateOf, type Voucher, type VoucherMerchant } from './voucher';

const { id = '' } = $_GET;

/**
 * Refers to `code`, which is declared further down, so it may run only after the whole script has
 * been evaluated; `ready` makes the first call. The code is fetched once: later calls find its
 * answer and leave it, and a voucher in state 1 or 2 never requests one.
 */
const voucher = needed(async () => {
  const found = await askRecord<Voucher>('phone/productWriteUser/selectById', { id });
  if (isUsable(found) && !code.answer.value) code.ask();
  return found;
});

/** The picture that the merchant scans. It leads him to the page on which he confirms. */
const code = needed(() =>
  ask<string>('phone/productWriteUser/getWriteQrCode', {
    url: `${confirmingSite}verify_affirm.html?id=${id}`,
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

/**
 * Declining the dialog ends this before anything is sent. A rejected `confirmUse` skips the
 * message and `back`, so the visitor stays on the page with the voucher asked for again.
 */
const confirmWrite = oneAtATime(async () => {
  if (!(await confirm('是否要确认核销？确认核销后不能更改'))) return;
  // Whatever became of it, the page shows how the voucher stands.
  await confirmUse(id).finally(voucher.ask);
  await say('核销成功');
  back();
});

function Detail() {
  const found = voucher.answer.value;
  if (!found) return <Awaited of={voucher} name="核销信息" />;
  return (
    <>
      <Ticket voucher={found} more={found.specialDescript}>
        {isUsable(found) ? (
          <Code isForOne={!found.userGradeIds} />
        ) : (
          <button type="button" class="button wide" disabled>
            {stateOf(found)}
          </button>
        )}
      </Ticket>
      <section class="voucher-merchants">
        <h3>商家信息</h3>
        <ul>
          {merchantsOf(found).map((merchant) => (
            <Merchant key={merchant.id} merchant={merchant} />
          ))}
        </ul>
      </section>
    </>
  );
}

/**
 * `isForOne` is true when `userGradeIds` is empty or null. A voucher for several merchants gets
 * the code without the button.
 */
const Code = ({ isForOne }: { isForOne: boolean }) => (
  <>
    <h3>核销二维码</h3>
    {code.isMissing.value ? (
      <Missing of={code} />
    ) : (
      <div class="code">
        {code.answer.value && <img src={code.answer.value} alt="核销二维码，请商家扫描" />}
      </div>
    )}
    {isForOne && (
      // It can't be taken back, and the merchant's staff press it, so the code comes first.
      <button
        type="button"
        class="button soft wide confirm"
        disabled={confirmWrite.isBusy}
        onClick={confirmWrite}
      >
        确认核销
      </button>
    )}
  </>
);

function Merchant({ merchant }: { merchant: VoucherMerchant }) {
  const address = storeAddress(merchant);
  // `angley` goes before `anglex` here, the reverse of their order in `VoucherMerchant`.
  const guide = () => actionsheet(openMapApp(merchant.angley, merchant.anglex, address));
  return (
    <li>
      <button type="button" aria-label={`导航到${merchant.agentName}，${address}`} onClick={guide}>
        <Picture src={merchant.agentLog} width={44} height={44} />
        <span>
          {merchant.agentName}
          <small>{address}</small>
        </span>
        <LineIcon path="M20 4 4 11l7 2 2 7z" />
      </button>
    </li>
  );
}
