/*
 * Shows a card of buttons that play the other side of a member's business, such as shipping an
 * order or refusing a refund. A click hands its entry of `steps` to `take`, which posts it to the
 * mall with the credentials stored on this phone. The answer goes into `outcome`, which the card
 * shows below the buttons.
 */
import { signal } from '@preact/signals';

interface Step {
  /**
   * Label of the button and also its key in the list, so no two steps may share one.
   */
  name: string;
  /** The mall's endpoint, below `back-office/`. */
  path: string;
  /**
   * Sent as the form body. It tells apart steps with the same path, as `agree` and `refuse` at
   * `answer-case`; without it the body is empty.
   */
  fields?: Record<string, string>;
}

/** What merchants, stores and the operator do about the member who is signed in on this phone. */
const steps: Step[] = [
  { name: 'Ship order', path: 'ship' },
  { name: 'Hand over', path: 'hand-over' },
  { name: 'Agree to case', path: 'answer-case', fields: { step: 'agree' } },
  { name: 'Refuse case', path: 'answer-case', fields: { step: 'refuse' } },
  { name: 'Parcel is back', path: 'answer-case', fields: { step: 'receive' } },
  { name: 'Send exchange', path: 'answer-case', fields: { step: 'exchange' } },
  { name: 'Accept voucher', path: 'write-off' },
  { name: 'Use offer nearby', path: 'use-offer' },
  { name: 'Refund offer', path: 'answer-refund', fields: { step: 'agree' } },
  { name: 'Refuse refund', path: 'answer-refund', fields: { step: 'refuse' } },
  { name: 'Approve payout', path: 'review-payout', fields: { step: 'approve' } },
  { name: 'Refuse payout', path: 'review-payout', fields: { step: 'refuse' } },
  { name: 'Approve shop', path: 'review-application', fields: { of: 'shop', step: 'approve' } },
  { name: 'Refuse shop', path: 'review-application', fields: { of: 'shop', step: 'refuse' } },
  { name: 'Approve dealer', path: 'review-application', fields: { of: 'dealer', step: 'approve' } },
  { name: 'Refuse dealer', path: 'review-application', fields: { of: 'dealer', step: 'refuse' } },
  { name: 'Confirm tokens', path: 'answer-transfer', fields: { step: 'confirm' } },
  { name: 'Fail tokens', path: 'answer-transfer', fields: { step: 'fail' } },
  { name: 'Tokens next day', path: 'pass-day' },
  { name: 'Take part of order', path: 'take-market-order', fields: { step: 'part' } },
  { name: 'Take whole order', path: 'take-market-order' },
  { name: 'Send options', path: 'send-options' },
  { name: 'Give prize draw', path: 'grant-draw' },
  { name: 'Turn draw activity', path: 'turn-draw-activity' },
];

/** What came of the last step. */
const outcome = signal('');

async function take({ path, fields }: Step): Promise<void> {
  // Read anew at each click, so a change of member counts at once. With nothing stored, both are
  // empty strings and the request still goes out.
  const { account = '', token = '' } = JSON.parse(localStorage.getItem('phoneCredentials') ?? '{}');
  const answer = await fetch(`/brevashop/back-office/${path}.shtml`, {
    method: 'POST',
    headers: { useraccount: account, token },
    body: new URLSearchParams(fields),
  });
  const { errMsg, data } = await answer.json();
  // `data` shows only when `errMsg` is empty.
  outcome.value = errMsg || data;
}

/**
 * Reading `outcome.value` while drawing subscribes the card, so it is drawn again when `take` sets
 * another text.
 */
export const BackOffice = () => (
  <section class="card">
    <h2>Merchants, stores, operator</h2>
    <div class="messages">
      {steps.map((step) => (
        <button type="button" key={step.name} onClick={() => take(step)}>
          {step.name}
        </button>
      ))}
    </div>
    <p class="outcome" role="status">
      {outcome.value}
    </p>
  </section>
);
