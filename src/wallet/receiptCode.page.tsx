/*
 * Fetches a store's payment code in two steps, the store first and then the picture drawn for it,
 * because the second question needs the store's id and log. Until both have come, `Awaited` stands
 * in place of the picture.
 */
import { ask, noAnswer, ownSite, phoneUser, ready, set_header, show } from 'shell';
import { findStore } from '../ui/agent';
import { Awaited, needed } from '../ui/waiting/needed';

/** The code of the member's own store, which the mall draws. */
const code = needed(async () => {
  const { id, agent_log: agentLog, agent_name: name } = await findStore('您还没有可以收款的店铺');
  const question = { id, agentLog, url: `${ownSite}offlinePay.html` };
  const picture = await ask<string | null>('phone/agent/order/agent_receiv_code', question);
  // An empty answer becomes a rejection, so that it counts as a failure and not as a code without
  // a picture.
  return picture ? { picture, name } : Promise.reject(noAnswer());
});

ready(() => {
  set_header('receiptCode', '二维码收款');
  if (!phoneUser.value) return;
  show(<ReceiptCode />);
  code.ask();
});

function ReceiptCode() {
  const shown = code.answer.value;
  if (!shown) return <Awaited of={code} name="收款码" />;
  return (
    <div class="receipt-code">
      <p>无需加好友，扫二维码向我付钱</p>
      <img src={shown.picture} alt="收款码" width="240" height="240" />
      {shown.name && <b>{shown.name}</b>}
    </div>
  );
}
