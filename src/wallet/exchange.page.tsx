/*
 * Lets a member convert a balance or give it to another member. The key in the address decides
 * once, on loading, whether that balance is cash or contribution, and the forms, labels, header
 * and link to the records all follow from it. The conversions and the gift share one set of tabs
 * under the purse.
 */
import { $_GET, goTo, inYuan, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { refreshBalances, userInfo } from '../ui/balances/figures';
import { Purse } from '../ui/balances/purse';
import { PullDown } from '../ui/lists/pull-down';
import { Tabs } from '../ui/lists/tabs';
import { showRule } from '../ui/over/rule';
import { remembered } from '../ui/remembered';
import { cash, contribution } from '../ui/transfer/kinds';
import { Conversion, contributionSettings, conversionForm } from './exchange/conversion';
import { Gift, giftForm } from './exchange/gift';

/** What is given up here: contribution, or cash. */
const isCash = $_GET.key === 'amount';
const kind = isCash ? cash : contribution;
const { figure } = kind;

/**
 * Each type has to give up the balance of its branch: 11 takes cash, 12 and 22 take contribution.
 */
const conversions = isCash
  ? [
      {
        name: '兑换贡献度',
        form: conversionForm({ type: 11, figure, label: '余额数值', result: '贡献度值' }),
      },
    ]
  : [
      { name: '兑换金额', form: conversionForm({ type: 12, figure, label: '贡献度值', result: '金额数值' }) },
      { name: '兑换期权', form: conversionForm({ type: 22, figure, label: '贡献度值', result: '期权数值' }) },
    ];
const gift = giftForm(kind);
/**
 * The gift comes last, one place past the conversions.
 */
const names = [...conversions.map(({ name }) => name), '账户转赠'];
const tab = remembered('tab', 0);

ready(() => {
  const records = (
    <button type="button" onClick={() => goTo(`exchange_details?key=${isCash ? 1 : 0}`)}>
      明细
    </button>
  );
  set_header('exchange', isCash ? '我的余额' : '我的贡献度', true, records);
  if (!phoneUser.value) return;
  show(<Exchange />);
  askForAll();
  whenShown(refreshBalances);
});

/**
 * Also serves as the pull-down refresh, so a pull on one tab renews what the others need too.
 */
const askForAll = () => Promise.all([contributionSettings.ask(), gift.rule.ask(), refreshBalances()]);

const Exchange = () => (
  <div class="still-screen">
    <Purse
      label={isCash ? '账户余额' : '贡献度余额'}
      amount={shown()}
      picture={isCash ? 'yen-banknote' : 'glowing-star'}
      of={userInfo}
    >
      <button type="button" class="part go" onClick={set_rule}>
        查看规则
      </button>
    </Purse>
    <Tabs
      names={names}
      current={tab}
      class="in-page"
      page={(place) => {
        // With cash there is one conversion, so place 1 finds none here and shows the gift; with
        // contribution that is place 2.
        const conversion = conversions[place];
        return (
          <PullDown refresh={askForAll}>
            {conversion ? <Conversion of={conversion.form} /> : <Gift of={gift} />}
          </PullDown>
        );
      }}
    />
  </div>
);

/**
 * Undefined means that the balance is not known yet, which must not be shown as 0. Only cash is
 * formatted as yuan.
 */
function shown(): string | undefined {
  const amount = phoneUser.value?.[figure];
  if (amount === undefined) return undefined;
  return isCash ? inYuan(amount) : String(amount);
}

/**
 * The settings are asked for only if no answer is there yet. If there is still no rule afterwards,
 * the sheet says so instead of opening empty.
 */
async function set_rule(): Promise<void> {
  if (!contributionSettings.answer.value) await contributionSettings.ask();
  const rule = contributionSettings.answer.value?.rule;
  showRule('贡献度规则', rule || '规则还没有加载出来，请稍后再试');
}
