import { ask, noAnswer, packDomain, phoneUser, Refusal, ready, set_header, show, stored } from 'shell';
import { Awaited, needed } from '../ui/waiting/needed';

const store = stored.record('agentData');

/** The code of the member's own store, which the mall draws. */
const code = needed(async () => {
  if (!store) throw new Refusal('none', '您还没有可以收款的店铺');
  const { id, agent_log: agentLog } = store;
  const question = { id, agentLog, url: `${packDomain}offlinePay.html` };
  const picture = await ask<string | null>('phone/agent/order/agent_receiv_code', question);
  return picture || Promise.reject(noAnswer());
});

ready(() => {
  set_header('receiptCode', '二维码收款');
  if (!phoneUser.value) return;
  show(<ReceiptCode />);
  code.ask();
});

function ReceiptCode() {
  const picture = code.answer.value;
  if (!picture) return <Awaited of={code} name="收款码" />;
  return (
    <main class="receipt-code">
      <p>无需加好友，扫二维码向我付钱</p>
      <img src={picture} alt="收款码" width="240" height="240" />
      {store?.agent_name && <b>{store.agent_name}</b>}
    </main>
  );
}
