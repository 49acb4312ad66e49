/*
 * Sends tokens to an address that is typed, scanned or given by the page's own address. `target`,
 * `isScanned` and `number` are shared by the form, the scanner and `submit`. Fee and received
 * amount are worked out while drawing; on submitting, the address is checked first, then the
 * amount, and `applyTransfer` sends both with the password. Only after a success is the address
 * forgotten, unless it was given.
 */
import { signal } from '@preact/signals';
import { $_GET, decoded, say, toast } from 'shell';
import { enterField } from '../../ui/forms/enter-field';
import { Form } from '../../ui/forms/form';
import { keepUnsent } from '../../ui/forms/unsent';
import { AmountCard } from '../../ui/forms/value-form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { scanCode } from '../../ui/scan';
import { Awaited } from '../../ui/waiting/needed';
import { account, lookAtRecords, readsChain, sendWithPassword, settings, type TokenAccount } from './account';
import { Advice } from './advice';
import { calcNumber, costOfSending, sendingFault } from './rules';
import { SendButton } from './send-button';

/** The address that a code outside of this page has led here with. It stays after a transfer. */
export const given = decoded($_GET.account);

const target = signal(given);
/** It was read from a code, so nobody types in it. */
const isScanned = signal(Boolean(given));
const number = signal('');
keepUnsent({ target });

function forgetTarget(): void {
  // Both change together: an emptied address that still counted as scanned would leave no field to
  // type in.
  target.value = '';
  isScanned.value = false;
}

export const scanQRCode = oneAtATime(async () => {
  const text = await scanCode();
  // Asked after the scan, since a transfer may have been started while the camera was open. The
  // address on the screen must not change under a transfer that is being sent. A scan without a
  // result leaves everything as it was.
  if (!text || submit.isBusy.value) return;
  target.value = text.trim();
  isScanned.value = true;
});

/**
 * An account that is read from the chain has a path of its own for transfers.
 */
const path = `phone/monoUser/applyTransfer${readsChain ? 'One' : ''}`;

const submit = oneAtATime(async () => {
  const rule = settings.answer.value;
  const own = account.answer.value;
  // Without the settings and the account no limit can be checked, so nothing is sent.
  if (!rule || !own) return;
  // The address comes before the amount. With a minimum of 100, a daily maximum of 5000 and 1000
  // tokens available, 250 is refused for not being a multiple of 100, and 1500 for exceeding what
  // is there.
  const fault = target.value.trim()
    ? sendingFault(number.value, rule, calcNumber(own.availableTokenNumber))
    : '请输入转出地址';
  if (fault) return toast(fault, 1000);
  // If nothing was sent, the address stays for another try.
  if (!(await applyTransfer())) return;
  if (!given) forgetTarget();
  await say('转出Token成功');
});

function applyTransfer(): Promise<boolean> {
  // Both may be missing from the address of the page; then 0 and an empty text are sent in their
  // place.
  const { usertype: type = 0, userId: targetId = '' } = $_GET;
  const form = { type, target: target.value.trim(), amount: number.value, targetId };
  const look = lookAtRecords('Token可能已经转出');
  return sendWithPassword(path, form, { look, number, taken: Number(number.value) });
}

export function RollOut({ own }: { own: TokenAccount }) {
  const rule = settings.answer.value;
  if (!rule) return <Awaited of={settings} name="转出设置" outline="amount" />;
  // Reckoned anew whenever the amount changes. With a fee of 1% plus 2 tokens, 300 costs 5 and 295
  // arrive; an empty field shows the fixed 2 and 0.
  const { fee, received } = costOfSending(number.value, rule);
  return (
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <section class="value-card token-address" onClickCapture={enterField}>
          <span class="label">转出地址</span>
          {isScanned.value ? (
            <p>
              <b>{target}</b>
              {!given && (
                <button type="button" class="button soft grey" onClick={forgetTarget}>
                  修改
                </button>
              )}
            </p>
          ) : (
            // An address takes two lines: it has to be read before anything is sent to it.
            <textarea
              rows={2}
              value={target}
              onInput={({ currentTarget: field }) => {
                // Takes out all white space, also within the address, since a copied one may
                // contain line breaks.
                target.value = field.value.replace(/\s/g, '');
                // When only a space was typed, `target` keeps its value and nothing is drawn
                // again, so the field has to be corrected by hand or it would keep the space.
                if (field.value !== target.value) field.value = target.value;
              }}
              placeholder="请填写接收Token地址"
              aria-label="转出地址"
              autocomplete="off"
              autocapitalize="off"
              spellcheck={false}
            />
          )}
        </section>
        <AmountCard label="转出数量" placeholder={`最小转出量${rule.minimum}`} sign="" number={number}>
          <p class="follows">
            <span>可转出：{calcNumber(own.availableTokenNumber)} Token</span>
          </p>
          <p class="follows">
            <span>
              {readsChain ? '转出手续费' : '转出矿工费'}：{fee} Token
            </span>
            <span>实际到账：{received} Token</span>
          </p>
        </AmountCard>
        <SendButton name="提交" />
      </fieldset>
      <Advice
        lines={[
          `单次最小转出量为${rule.minimum} Token`,
          `每日最高转出量为${rule.maximumDaily} Token`,
          '转出过程需要经过一定时间区块链区块确认，请耐心等待',
          '请务必确认电脑及浏览器安全，防止信息被篡改或泄密',
        ]}
      />
    </Form>
  );
}
