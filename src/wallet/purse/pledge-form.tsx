/*
 * Serves both for pledging and for redeeming; the address decides which when the module loads.
 * Once the terms are answered, a subscription chooses one of them, and for a redemption that
 * choice also asks how much of the term has ended. `maxNumber` turns the account or that answer
 * into the upper limit, which both the form and `submit` use. `chosen` and `number` are shared by
 * all of these and outlive a single drawing of the form.
 */
import { signal } from '@preact/signals';
import { $_GET, Nothing, say, toast } from 'shell';
import { Form } from '../../ui/forms/form';
import { AmountCard } from '../../ui/forms/value-form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { Awaited, Missing, needed } from '../../ui/waiting/needed';
import { account, lookAtRecords, sendWithPassword } from './account';
import { Advice } from './advice';
import { amountFault, calcNumber, type PledgeTerm } from './rules';
import { SendButton } from './send-button';
import { get_allPledge, getPledgeConfig } from './terms';

/**
 * The wording, the limits, the path and field of the request and the tab of the records all depend
 * on this one value.
 */
const isRedemption = $_GET.done === 'redeem';
const word = isRedemption ? '赎回' : '质押';

const terms = needed(() => getPledgeConfig());
const chosen = signal<PledgeTerm | undefined>(undefined);
const number = signal('');

/** What of the chosen term has ended. The answer names its term, so that none counts for another. */
const redeemable = needed(async () => {
  // Read before waiting, so the answer carries the term it was asked for even if another is chosen
  // in the meantime.
  const term = chosen.value;
  return { term, most: term ? await get_allPledge(term.id, Date.now()) : 0 };
});

function choose(term: PledgeTerm): void {
  // This has to come before the renewal, because `redeemable` reads the chosen term as soon as it
  // runs.
  chosen.value = term;
  if (isRedemption) redeemable.renew();
}

export const askForTerms = terms.ask;
// A subscription also runs at once, when nothing is known yet, hence the check. Each later answer
// replaces the chosen term with its fresh counterpart, so changed minimums take effect.
terms.answer.subscribe((known) => {
  const wanted = known && wantedOf(known);
  if (wanted) choose(wanted);
});

/** The term that one came for, or else the first. */
function wantedOf(known: PledgeTerm[]): PledgeTerm | undefined {
  // A choice already made wins, so that asking again doesn't move the member to another term.
  // Without a matching `id`, `day=30` picks the first term of 30 days.
  const { id, day } = $_GET;
  return (
    known.find((term) => term.id === chosen.value?.id) ??
    known.find((term) => String(term.id) === id) ??
    known.find(({ days }) => String(days) === day) ??
    known[0]
  );
}

function maxNumber(): number | undefined {
  // Undefined means that the limit isn't known yet, which is different from a limit of 0. `submit`
  // refuses to go on without it, and the form shows '--'.
  const own = account.answer.value;
  if (!isRedemption) return own ? calcNumber(own.availableTokenNumber) : undefined;
  const found = redeemable.answer.value;
  // If the answer is for one term while another has been chosen since, it doesn't count, and the
  // limit is unknown until the new answer arrives.
  return found?.term?.id === chosen.value?.id ? found?.most : undefined;
}

const submit = oneAtATime(async () => {
  const term = chosen.value;
  const limit = maxNumber();
  if (!term || limit === undefined) return toast(`可${word}数量还没有加载出来，请稍后再试`, 1000);
  const least = isRedemption ? term.miniRedeemNumber : term.miniPledgeNumber;
  const fault = amountFault(number.value, word, { least, most: limit });
  if (fault) return toast(fault, 1000);
  const [path, field] = isRedemption
    ? ['phone/monoRedeemList/applyRedeem', 'redeemNumber']
    : ['phone/monoPledgeList/applyPledge', 'pledgeNumber'];
  const form = { [field as string]: number.value, pledgeConfigId: term.id };
  const records = `pledgeDividend&id=${term.id}&day=${term.days}&tab=${isRedemption ? 2 : 1}`;
  const look = lookAtRecords(`${word}可能已经提交`, records);
  // A pledge comes out of the available tokens, a redemption takes nothing from them.
  const taken = isRedemption ? 0 : Number(number.value);
  try {
    if (!(await sendWithPassword(path as string, form, { look, number, taken }))) return;
  } finally {
    // Runs after success, refusal and error alike, since the amount that can be redeemed may have
    // changed in any of these cases.
    if (isRedemption) redeemable.renew();
  }
  await say(`${word}成功`);
});

/** Sets tokens aside for some days, or takes back those whose days are over. */
export function PledgeForm() {
  const known = terms.answer.value;
  const term = chosen.value;
  // Has to be asked before the next line: with an empty list no term is ever chosen, and the form
  // would wait forever.
  if (known && !known.length) return <Nothing picture="hourglass-done">暂无可{word}的期限</Nothing>;
  if (!known || !term) return <Awaited of={terms} name="质押期限" outline="amount" />;
  return (
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <div class="terms">
          {known.map((one) => (
            <button key={one.id} type="button" aria-pressed={one.id === term.id} onClick={() => choose(one)}>
              {one.days} 天{word}
            </button>
          ))}
        </div>
        <AmountCard label={`${word}数量`} placeholder={`请填写${word}数量`} sign="" number={number}>
          <p class="follows">
            <span>
              可{word}数量：{maxNumber() ?? '--'}
            </span>
          </p>
          {isRedemption && redeemable.isMissing.value && <Missing of={redeemable} />}
        </AmountCard>
        <SendButton name="提交" />
      </fieldset>
      <Advice
        lines={[
          `最小${word}数量${isRedemption ? term.miniRedeemNumber : term.miniPledgeNumber}`,
          `${word}过程需要经过一定时间区块链区块确认，请耐心等待`,
        ]}
      />
    </Form>
  );
}
