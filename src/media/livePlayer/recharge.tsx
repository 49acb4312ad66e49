/*
 * Sells live coins for yuan: the member picks a preset or types a sum, and both ways lead through
 * `buy` to `dorecharge`. `buy` renews the rate and stops if the price has moved, then takes the
 * panel away with `begin`, pays, and reports with `done`. The rate is shared: the prices on the
 * buttons are drawn from the same signal that `buy` compares. `isAway` tells a panel that steps
 * aside for the password from one that the member closed.
 */
import { type Signal, useSignal } from '@preact/signals';
import { useEffect, useRef } from 'preact/hooks';
import { inYuan, isUnanswered, phoneUser, toast } from 'shell';
import { refreshBalances } from '../../ui/balances/figures';
import { Form } from '../../ui/forms/form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { sendOnce } from '../../ui/outcome';
import { Sheet } from '../../ui/over/sheet';
import { lookAtBalance } from '../../ui/payment/balance';
import { hasPayPassword, payWithPassword } from '../../ui/payment/password-sheet';
import { Awaited, type Needed } from '../../ui/waiting/needed';
import { coinsFor, leadingNumber, priceOf } from './coins';

/** In yuan. */
const presets = [1, 2, 3, 5, 10, 20];

/** Buys live coins from the member's cash. Resolves with whether he has paid. */
async function dorecharge(currency: number, rate: number): Promise<boolean> {
  // Without a pay password nothing is sent, and the false brings the panel back through `done`.
  if (!(await hasPayPassword())) return false;
  const submit = async (payPassword: string) => {
    const path = 'phone/liveCurrencyRecord/recharge';
    try {
      await sendOnce(path, { payPassword, currency }, { wish: true, look: lookAtBalance });
    } catch (reason) {
      // Without an answer the money may be gone all the same, so the balances are asked for again.
      // The reason still goes on to the caller, which must not take this for a payment.
      if (isUnanswered(reason)) refreshBalances();
      throw reason;
    }
  };
  // The sum is worked back from the coins, because the request carries coins and no yuan.
  const amount = inYuan(priceOf(currency, rate));
  if (!(await payWithPassword({ submit, amount, title: '余额支付', detail: `${currency}币` }))) return false;
  toast('充值成功', 1000);
  await refreshBalances();
  return true;
}

/** The panel makes room (`begin`) once it is known that its prices still hold, unless the member has closed it. */
const buy = oneAtATime(
  async (yuan: number, rate: Needed<number>, begin: () => boolean, done: (isPaid: boolean) => void) => {
    // Has to be read before the renewal, which may replace the answer. If 10 was on show and 12
    // comes back, this purchase stops; the next tap starts from 12 and can go through.
    const seen = rate.answer.value;
    await rate.renew();
    const proportion = rate.answer.value;
    if (rate.isMissing.value || !proportion) return toast('充值比例还没有加载出来，请稍后再试', 1000);
    if (proportion !== seen) return toast('充值比例已更新，请核对后再充值', 2000);
    if (!coinsFor(yuan, proportion)) return toast('金额太少，买不到直播币', 1000);
    if (!begin()) return;
    // Stays false if the payment throws, so that `finally` still brings the panel back.
    let isPaid = false;
    try {
      isPaid = await dorecharge(coinsFor(yuan, proportion), proportion);
    } finally {
      done(isPaid);
    }
  },
);

/** Where members choose how many live coins they buy. `closed`: the gifts are in front again. */
export function RechargePanel({
  rate,
  isOpen,
  closed,
}: {
  rate: Needed<number>;
  isOpen: Signal<boolean>;
  closed: () => void;
}) {
  const other = useSignal('');
  const isTyping = useSignal(false);
  /** The panel makes room for the password, and comes back unless something was paid. */
  const isAway = useRef(false);
  // A subscription also runs at once with the present value. `wasOpen` keeps that first run, with
  // the panel still shut, from counting as closing.
  useEffect(() => {
    let wasOpen = false;
    return isOpen.subscribe((open) => {
      if (wasOpen && !open && !isAway.current) closed();
      wasOpen = open;
    });
  }, []);

  const proportion = rate.answer.value;
  const begin = () => {
    if (!isOpen.value) return false;
    // Must come before the sheet closes: the subscription above runs during that assignment, and
    // would otherwise call `closed`.
    isAway.current = true;
    isOpen.value = false;
    return true;
  };
  const done = (isPaid: boolean) => {
    // After a payment the sheet is shut already and the subscription has nothing to notice, so
    // `closed` is called here.
    isAway.current = false;
    if (isPaid) {
      other.value = '';
      closed();
    } else isOpen.value = true;
  };
  const readyrecharge = (yuan: number) => void buy(yuan, rate, begin, done);

  return (
    <Sheet isOpen={isOpen} title="充值" class="recharge">
      <p class="rest">余额：{phoneUser.value?.live_currency ?? 0}</p>
      {proportion ? (
        <>
          <ul>
            {presets.map((yuan) => (
              <li key={yuan}>
                <button type="button" onClick={() => readyrecharge(yuan)}>
                  <b>{coinsFor(yuan, proportion)}币</b>
                  <small>{yuan.toFixed(2)}元</small>
                </button>
              </li>
            ))}
          </ul>
          <Form
            class="other"
            submit={() => (other.value ? readyrecharge(Number(other.value)) : toast('请输入金额', 1000))}
          >
            <input
              inputMode="decimal"
              aria-label="其它金额"
              placeholder={isTyping.value ? '请输入金额' : '其它金额'}
              value={other}
              onFocus={() => {
                isTyping.value = true;
              }}
              onBlur={() => {
                isTyping.value = false;
              }}
              onInput={({ currentTarget: field }) => {
                other.value = leadingNumber(field.value);
                // If the cleaned text equals what the signal held before, nothing is drawn again,
                // and the refused character would stay in the field.
                if (field.value !== other.value) field.value = other.value;
              }}
            />
            {other.value && (
              <>
                <span>元　-&gt;　{coinsFor(Number(other.value), proportion)}</span>
                <button type="submit" class="button soft">
                  充值
                </button>
              </>
            )}
          </Form>
          <p class="agreed">充值代表已阅读并同意《用户充值协议》</p>
        </>
      ) : (
        <Awaited of={rate} name="充值" />
      )}
    </Sheet>
  );
}
