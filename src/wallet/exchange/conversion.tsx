import './conversion.css';
import { type Signal, signal } from '@preact/signals';
import { askRecord, goTo, noAnswer, say, toast } from 'shell';
import { type Figure, fromBalance } from '../../ui/balances/figures';
import { FreeCash } from '../../ui/balances/free-cash';
import { Form } from '../../ui/forms/form';
import { AmountCard } from '../../ui/forms/value-form';
import { oneAtATime } from '../../ui/one-at-a-time';
import { type Look, sendOnce } from '../../ui/outcome';
import { Missing, needed } from '../../ui/waiting/needed';
import { type ContributionRatios, conversionOf, convertedBy, ratioOf } from '../conversions';

/** What contribution is worth at present, and the rules of it. Without both ratios it is no answer. */
export const contributionSettings = needed(async () => {
  const path = 'phone/configure/find_configure_contribute';
  const settings = await askRecord<ContributionRatios & { rule: string }>(path);
  if (Number(settings.contributeBalance) > 0 && Number(settings.contributeOption) > 0) return settings;
  throw noAnswer();
});

/** What a sum brings at the ratio that the page knows. */
function broughtBy(type: ConversionForm['type'], sum: number): number | undefined {
  const conversion = conversionOf(type);
  const settings = contributionSettings.answer.value;
  return conversion && settings ? convertedBy(conversion, sum, settings) : undefined;
}

/** Where the member sees what has become of a conversion or a gift. `key`: the records of contribution, or of cash. */
export const lookAtRecords = (key: 0 | 1): Look => ({
  text: '没有收到结果，可能已经成功。请先核对明细，再决定是否重新提交。',
  lead: { name: '查看明细', follow: () => goTo(`exchange_details?key=${key}`) },
});

/** One balance is turned into another, at the ratio of now. */
export interface ConversionForm {
  type: 11 | 12 | 22;
  /** What is given up, and what each field is called. */
  figure: Figure;
  label: string;
  result: string;
  number: Signal<string>;
  submit: ReturnType<typeof oneAtATime>;
}

export function conversionForm({
  success = '兑换成功',
  ...own
}: Omit<ConversionForm, 'number' | 'submit'> & { success?: string }): ConversionForm {
  const { type, figure, label } = own;
  const number = signal('');
  const submit = oneAtATime(async () => {
    const sum = Number(number.value);
    if (!sum) return toast(`请输入${label}!`, 1000);
    // What it brings has to be known before it is given up, also on a page that has been open for days.
    const seen = broughtBy(type, sum);
    await contributionSettings.renew();
    if (contributionSettings.isMissing.value) return toast('兑换比例还没有加载出来，请稍后再试', 1000);
    if (seen !== broughtBy(type, sum)) return toast('兑换比例已更新，请核对后再提交', 2000);
    const look = lookAtRecords(figure === 'user_contribute' ? 0 : 1);
    const form = { number: sum, type };
    const takes = fromBalance(figure, sum, number);
    await sendOnce('phone/huzhuan/add_contribute', form, { wish: true, look, takes });
    number.value = '';
    await say(success);
  });
  return { ...own, number, submit };
}

export function Conversion({ of }: { of: ConversionForm }) {
  const { type, label, result, number, submit, figure } = of;
  const conversion = conversionOf(type);
  const settings = contributionSettings.answer.value;
  const brought = broughtBy(type, Number(number.value));
  if (!conversion) return null;
  return (
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <AmountCard
          label={label}
          placeholder={`请输入${label.replace('贡献度值', '贡献度数值')}`}
          sign={figure === 'user_balance' ? '￥' : ''}
          number={number}
          isWhole
        >
          {figure === 'user_balance' && <FreeCash label="可兑换余额" />}
          <p class="follows">
            {result}
            <b>{brought?.toFixed(2) ?? '--'}</b>
          </p>
        </AmountCard>
        <section class="value-card ratio">
          <span>互转比例</span>
          {settings ? (
            <b>1:{ratioOf(conversion, settings)}</b>
          ) : (
            contributionSettings.isMissing.value && <Missing of={contributionSettings} />
          )}
          <button type="button" class="go" onClick={() => goTo(`ratio_history?type=${type}`)}>
            查看历史
          </button>
        </section>
        <button type="submit" class="button wide">
          确定
        </button>
      </fieldset>
    </Form>
  );
}
