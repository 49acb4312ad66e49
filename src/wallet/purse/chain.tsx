/*
 * Reads the member's transfers and stakes from the token chain, and lets him redeem what he has
 * staked. `eventsOf` loads pages of events, `read` turns each into a line, and the lists of
 * movements and records are built from these two. `ledger` holds the member's own stake and
 * `stakedInAll` everybody's; `ChainPledges` shows both, and the redemption takes its upper limit
 * from `ledger`. The chain counts in units, the member in tokens, so figures pass through
 * `calcNumber` before he sees them.
 */
import { signal } from '@preact/signals';
import {
  ask,
  askRecord,
  type Fields,
  get_datetime,
  noAnswer,
  say,
  toast,
  tokenExplorer,
  tokenId,
} from 'shell';
import { stakedByAll } from '../../platform/explorer';
import { linesOf } from '../../ui/balances/movements';
import { Form } from '../../ui/forms/form';
import { AmountCard } from '../../ui/forms/value-form';
import { type Load, pagedRows } from '../../ui/lists/paged-list';
import { oneAtATime } from '../../ui/one-at-a-time';
import { inform } from '../../ui/over/dialog';
import { Awaited, needed } from '../../ui/waiting/needed';
import { account, lookAtRecords, sendWithPassword, type TokenAccount } from './account';
import { Advice } from './advice';
import { PledgeRecords } from './pledge-dividend';
import { type Filter, filteredRows } from './records';
import { amountFault, calcNumber, shareOf } from './rules';
import { SendButton } from './send-button';

/** Something that has happened on the token chain. */
interface ChainEvent {
  createdAt: number | string;
  direction?: number;
  category?: number;
  amount?: number | string;
  data?: { amount?: number | string; bonusAmount?: number | string } | null;
}

const eventsOf =
  (path: string, question: Fields = {}): Load<ChainEvent> =>
  async (from, pageSize) => {
    // The list counts rows and the service counts pages from 1: from row 40 with 20 to a page,
    // this asks for page 3. It needs `from` to be a multiple of `pageSize`.
    const pageNo = from / pageSize + 1;
    const own = { account: account.answer.value?.monoAccount, pageNo, pageSize };
    const answer = await ask<{ events: ChainEvent[] | null } | null>(path, { ...own, ...question });
    return answer?.events ?? [];
  };

/**
 * Both lists are read by the number in the event, so their order matters: direction 0 is 转入,
 * category 4 is 分红到账.
 */
const directions = ['转入', '转出'];
const categories = ['质押', '赎回', '赎回到账', '更新分红接收方账号', '分红到账'];

const read = ({ createdAt, direction, category, amount, data }: ChainEvent, title?: string) => {
  const isTransfer = direction !== undefined && category === undefined;
  // A bonus goes before the amount beside it, and that before the event's own. A bonus of 0 still
  // counts, since `??` passes over only null and undefined.
  const units = data?.bonusAmount ?? data?.amount ?? amount ?? 0;
  // A given title wins over the event's own, and a number without a name becomes 其他. Only a
  // transfer with a direction other than 0 gets a minus; staking events get a plus, whatever their
  // category.
  return {
    time: get_datetime(createdAt).unixtime,
    title: title ?? (isTransfer ? directions[direction] : categories[category ?? -1]) ?? '其他',
    amount: (isTransfer && Number(direction) !== 0 ? '-' : '+') + calcNumber(units),
  };
};

const transfers = (name: string, question?: Fields): Filter => ({
  name,
  load: linesOf(eventsOf('monoUser/getTransferEvents', question), (event) => read(event)),
});

const staking = (category: number, title?: string) =>
  linesOf(eventsOf('staking/getStakingEvents', { category }), (event) => read(event, title));

/**
 * Category 3, a change of the account that receives dividends, gets no filter of its own.
 */
export const chainMovements = filteredRows([
  transfers('全部'),
  transfers('转入', { direction: 0 }),
  transfers('转出', { direction: 1 }),
  ...[0, 1, 2, 4].map((category) => ({ name: categories[category] ?? '', load: staking(category) })),
]);

const records = [
  { name: '分红记录', list: pagedRows(staking(4, '转入分红')) },
  { name: '质押记录', list: pagedRows(staking(0, '质押')) },
  { name: '赎回记录', list: pagedRows(staking(1, '赎回')) },
];

/** What the member has staked and what of it is on its way back, in units. */
const ledger = needed(async () => {
  // The ledger is asked for by address, so the account has to be there first, whichever of the two
  // a screen asks for.
  if (!account.answer.value) await account.ask();
  const question = { account: account.answer.value?.monoAccount };
  return askRecord<{ active: number | string; withdrawing: number | string }>('staking/getLedger', question);
});

/**
 * Whatever goes wrong on the way to the explorer is passed on as `noAnswer()`, so that screens
 * meet one kind of failure.
 */
const stakedInAll = needed(() => stakedByAll(tokenExplorer, tokenId).catch(() => Promise.reject(noAnswer())));

export function askForStakes(): void {
  ledger.ask();
  stakedInAll.ask();
}

/**
 * `own.pledgeNumber` is in tokens already, while `withdrawing` comes in units and still has to be
 * converted. The share stays at `--` until both answers are there; a total of 0 counts as an
 * answer.
 */
export function ChainPledges({ own }: { own: TokenAccount }) {
  const staked = ledger.answer.value;
  const all = stakedInAll.answer.value;
  const share = staked && all !== null ? `${shareOf(Number(staked.active), all)}%` : '--';
  return (
    <PledgeRecords
      sums={[
        ['我的质押', own.pledgeNumber],
        ['赎回中的金额', staked ? calcNumber(staked.withdrawing) : '--'],
        ['占比', share],
      ]}
      from={[ledger, stakedInAll]}
      records={records}
      term={{ id: '', days: '' }}
    />
  );
}

/**
 * What is typed, in tokens, for both forms below. `sendWithPassword` empties it once a redemption
 * is done.
 */
const number = signal('');
const least = 100;

/** Pledges that the chain itself takes are still to come. */
export const ChainPledge = ({ own }: { own: TokenAccount }) => (
  <Form class="value-form" submit={() => inform('敬请期待')}>
    <AmountCard label="质押数量" placeholder="请填写质押数量" sign="" number={number}>
      <p class="follows">
        <span>可质押数量：{calcNumber(own.availableTokenNumber)}</span>
      </p>
    </AmountCard>
    <button type="submit" class="button wide">
      敬请期待
    </button>
  </Form>
);

const submit = oneAtATime(async () => {
  const own = account.answer.value;
  // In tokens, like the typed number. Without a ledger this is null and nothing is sent; a stake
  // of 0 goes on to `amountFault` with 0 as the most.
  const most = ledger.answer.value && calcNumber(ledger.answer.value.active);
  if (!own || most === null) return;
  const fault = amountFault(number.value, '赎回', { least, most });
  if (fault) return toast(fault, 1000);
  const form = {
    type: 1,
    accountId: own.userId,
    account: own.monoAccount,
    amount: number.value,
    classification: 2,
  };
  const look = lookAtRecords('赎回可能已经提交', 'pledgeDividend&tab=2');
  try {
    // No `taken` is given, because a redemption draws on the stake and not on the available
    // tokens.
    if (!(await sendWithPassword('monoPledgeRecord/applyStakeWithdrawn', form, { look, number }))) return;
  } finally {
    // Also after a failure or a closed keypad: when no answer came, the stake may have changed all
    // the same, and the next limit must not rest on the old one.
    ledger.renew();
  }
  await say('赎回成功');
});

export function ChainRedemption() {
  const staked = ledger.answer.value;
  // The form waits for the ledger, since without it there is no upper limit to show or to check.
  if (!staked) return <Awaited of={ledger} name="质押" />;
  return (
    <Form class="value-form" submit={submit}>
      <fieldset disabled={submit.isBusy.value}>
        <AmountCard label="赎回数量" placeholder="请填写赎回数量" sign="" number={number}>
          <p class="follows">
            <span>可赎回数量：{calcNumber(staked.active)}</span>
          </p>
        </AmountCard>
        <SendButton name="提交" />
      </fieldset>
      <Advice lines={[`最小赎回数量${least}`, '赎回过程需要经过一定时间区块链区块确认，请耐心等待']} />
    </Form>
  );
}
