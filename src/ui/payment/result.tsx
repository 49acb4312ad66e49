import './result.css';
import { type Signal, signal } from '@preact/signals';
import { assetFolder, getUserInfo, Refusal, type UserRecord, unlessSilent } from 'shell';

/** What the mall says of a payment. `unknown`: it says nothing, or there is none. */
type PaymentState = 'asking' | 'paid' | 'unpaid' | 'unknown';

interface PaymentCheck {
  state: Signal<PaymentState>;
  /** Asks the mall until it has the money, or for as long as that may take. */
  check(): Promise<void>;
}

/** The payment services tell the mall by a way of their own, which can take a while. */
const patience = 30_000;
const pause = 2000;

/** Finds out what has become of a payment. Without `find` nobody can tell. `paid` follows once the mall has the money. */
export function paymentCheck(
  find?: () => Promise<boolean>,
  paid?: (member: UserRecord) => unknown,
): PaymentCheck {
  const state = signal<PaymentState>('asking');
  let isChecking = false;

  async function check(): Promise<void> {
    if (isChecking || state.value === 'paid') return;
    isChecking = true;
    state.value = find ? 'asking' : 'unknown';
    const end = Date.now() + patience;
    while (state.value === 'asking') {
      const found = await ask();
      if (found === 'paid' || Date.now() + pause > end) state.value = found;
      else await new Promise((resolve) => setTimeout(resolve, pause));
    }
    isChecking = false;
    // Balance and red packets are others now.
    if (state.value === 'paid') getUserInfo().then(paid).catch(unlessSilent);
  }

  async function ask(): Promise<PaymentState> {
    try {
      return (await find?.()) ? 'paid' : 'unpaid';
    } catch (reason) {
      if (reason instanceof Refusal) return 'unknown';
      throw reason;
    }
  }

  // He may have paid in another app meanwhile.
  document.addEventListener('visibilitychange', () => document.hidden || check());
  return { state, check };
}

const texts: Record<PaymentState, [title: string, tip: string]> = {
  asking: ['正在确认支付结果', '请稍候，不要重复付款'],
  paid: ['恭喜您，支付成功！', '您的订单正在快马加鞭的向您赶来！'],
  unpaid: ['还没有收到您的付款', '如果您已经付款，请稍后在订单中查看；没有付款的订单可以在那里继续支付'],
  unknown: ['暂时无法确认支付结果', '请在订单中查看，不要重复付款'],
};

/** The head of a page on which a payment ends. `canAsk`: there is something to ask about. */
export function PaymentResult({
  of: { state, check },
  canAsk,
  toOrders,
}: {
  of: PaymentCheck;
  canAsk: boolean;
  toOrders: (state: PaymentState) => void;
}) {
  const now = state.value;
  const [title, tip] = texts[now];
  return (
    <section class={`payment-result ${now}`}>
      <div role="status">
        <svg class="sign" viewBox="0 0 48 48" aria-hidden="true">
          <circle cx="24" cy="24" r="22" />
          <path d={now === 'paid' ? 'M15 24.500l6.500 6.500L34 18' : 'M24 14v11l7 4'} />
        </svg>
        <h1>{title}</h1>
        <p>{tip}</p>
      </div>
      <button type="button" class="button" onClick={() => toOrders(now)}>
        查看订单
      </button>
      {canAsk && (now === 'unpaid' || now === 'unknown') && (
        <button type="button" class="again" onClick={check}>
          重新查询
        </button>
      )}
    </section>
  );
}

/** The code with which one follows the operator in WeChat. The build draws it for each tenant. */
export const OfficialAccount = () => (
  <section class="official-account">
    <img src={`${assetFolder}official-account.svg`} alt="公众号二维码" width={96} height={96} />
    <p>识别图中二维码进入公众号</p>
  </section>
);
