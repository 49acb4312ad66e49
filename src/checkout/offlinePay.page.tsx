/*
 * Takes an amount typed on the page's own keys and pays it to the payee named in the address. Type
 * 2 is a business of the alliance, paid with the member's password; anything else is an agent's
 * store, paid through WeChat. The payee's record is fetched on arrival, and both ways start in
 * confirmAmount. A payment that was interrupted for signing in is picked up again with its amount.
 */
import { signal } from '@preact/signals';
import {
  $_GET,
  askRecord,
  asMember,
  back,
  decoded,
  isWxBrowser,
  ready,
  say,
  set_header,
  show,
  slogan,
  takePending,
  toast,
} from 'shell';
import { oneAtATime } from '../ui/one-at-a-time';
import { sendOnce } from '../ui/outcome';
import { AmountKey } from '../ui/payment/amount-key';
import { lookAtBalance } from '../ui/payment/balance';
import { mallAppId, payThroughWeChat } from '../ui/payment/leave-for';
import { hasPayPassword, payWithPassword } from '../ui/payment/password-sheet';
import { HeadPicture } from '../ui/pictures/head-picture';
import { arrival, Missing, needed } from '../ui/waiting/needed';

const id = decoded($_GET.id);
const isBusiness = $_GET.type === '2';
/** A store gets its money through WeChat, and only there. */
const canPay = isBusiness || isWxBrowser();
/** As it is typed. */
const amount = signal('');

interface Payee {
  name: string;
  picture: string;
}

/** An agent's store. */
interface Agent {
  agent_name: string;
  agent_log: string;
}

/** A business of the alliance, and the member whose it is. */
interface Business {
  id: number;
  userId: number;
  alliancesName: string;
  logo: string;
}

/**
 * Both are declared, but just the one chosen as payee is asked, so the other has no answer.
 */
const alliances = needed(() => askRecord<Business>('alliancesBusiness/getById', { id }));
const agent = needed(() => askRecord<Agent>('productshow/find_user_operat_grade', { id }));
const payee = isBusiness ? alliances : agent;

ready(() => {
  set_header('offlinePay', '付款');
  show(<Payment />);
  payee.ask();
  // What asMember was given in confirmAmount comes back here under the same name, with the amount
  // as its argument.
  const pending = takePending();
  if (pending?.name !== 'pay') return;
  amount.value = pending.argument ?? '';
  // Goes on once the payee has arrived, as the payment to a business needs the ids in its record.
  arrival<unknown>(payee).then(() => confirmAmount());
});

const confirmAmount = oneAtATime(async () => {
  // Read once, so that keys pressed later don't change the sum under way.
  const money = amount.value;
  // Catches an empty text and "0.", which are 0, and a lone ".", which is NaN.
  if (!Number(money)) return toast('请输入金额', 1000);
  // The amount goes along as the argument, so that it outlasts a sign-in.
  if (isBusiness) await asMember({ name: 'pay', argument: money }, () => payBusiness(money));
  else await payAgent(money);
});

async function payAgent(money: string): Promise<void> {
  const passage = { appid: await mallAppId(), none: '暂不支持微信支付，请稍后再试', how: 'replace' } as const;
  payThroughWeChat('agentpay/agentPayment', { agentId: id, money }, passage);
}

async function payBusiness(money: string): Promise<void> {
  // The keys work before the record is there, so it is asked for here if need be and read
  // afterwards.
  if (!alliances.answer.value) await alliances.ask();
  const business = alliances.answer.value;
  if (!business || !(await hasPayPassword())) return;
  const submit = (password: string) =>
    sendOnce(
      'phone/user/payment_to_alliances',
      { alliancesId: business.id, alliancesUserId: business.userId, money, password },
      { wish: true, look: lookAtBalance },
    );
  // The password sheet calls submit with what was typed. A rejection clears the amount before it
  // is passed on, so that a second payment has to be typed anew.
  const isPaid = await payWithPassword({ submit, amount: money, title: '请输入二级密码' }).catch((reason) => {
    // The money may have gone.
    amount.value = '';
    throw reason;
  });
  // Ended without a payment and without an error: the amount stays as it was typed.
  if (!isPaid) return;
  amount.value = '';
  await say('付款成功');
  back();
}

function Payment() {
  return (
    <div class="typed-payment">
      <section class="payee">
        <PayeeRow />
      </section>
      {canPay ? (
        <>
          <section class="amount">
            <span>金额 (元)</span>
            <output class={amount.value.length > 9 ? 'long' : ''} aria-label="金额">
              {amount.value}
            </output>
          </section>
          <Keys />
        </>
      ) : (
        <p class="elsewhere">该店铺使用微信收款，请用微信扫描店铺的收款码付款</p>
      )}
    </div>
  );
}

/**
 * The row offers to ask again when the record is missing. Until it arrives, the picture stands
 * there without a name.
 */
function PayeeRow() {
  const known = payeeOf();
  if (!known && payee.isMissing.value) return <Missing of={payee} />;
  return (
    <>
      <HeadPicture src={known?.picture} size={48} />
      {known && <h2>{known.name}</h2>}
    </>
  );
}

/**
 * Brings the two kinds of record, with their different field names, to one shape for the row.
 */
function payeeOf(): Payee | undefined {
  const [business, store] = [alliances.answer.value, agent.answer.value];
  if (business) return { name: business.alliancesName, picture: business.logo };
  return store ? { name: store.agent_name, picture: store.agent_log } : undefined;
}

/**
 * The keys write into the shared amount signal. The button is off while confirmAmount is at work.
 */
const Keys = () => (
  <section class="keys">
    <p>{slogan}</p>
    {[...'1234567890.'].map((key) => (
      <AmountKey key={key} name={key} amount={amount} />
    ))}
    <AmountKey name="delete" amount={amount} />
    <button
      type="button"
      class="button"
      disabled={confirmAmount.isBusy.value}
      onClick={() => confirmAmount()}
    >
      确认
      <br />
      支付
    </button>
  </section>
);
