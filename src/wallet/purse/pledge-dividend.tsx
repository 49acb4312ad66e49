/*
 * Shows what can be pledged and what has been pledged. The `day` in the address decides between
 * two screens: without it the member sees all terms with his share of them, with it the sums and
 * records of a single term. Both wait for `terms`, while `totals` and the three record lists are
 * asked for by `askForPledges` just when there is a `day`. `PledgeRecords` takes its sums, lists
 * and term as props and so knows nothing of where they come from.
 */
import type { ComponentChild } from 'preact';
import { $_GET, get_datetime, goTo, roundFixed } from 'shell';
import type { Line } from '../../ui/balances/ledgers';
import { linesOf, Movements } from '../../ui/balances/movements';
import { byPage, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { Tabs } from '../../ui/lists/tabs';
import { inform } from '../../ui/over/dialog';
import { remembered } from '../../ui/remembered';
import { Awaited, Missing, type Needed, needed } from '../../ui/waiting/needed';
import { account, type TokenAccount } from './account';
import { type PledgeTerm, pledgeState, shareOf } from './rules';
import { get_allPledge, get_allRedeem, getPledgeConfig, type Pledge, type Redemption } from './terms';

/**
 * Taken from the address once, when the module loads, so everything below relies on the same term
 * for as long as the module lives. A missing `day` becomes the empty string, which counts as no
 * term chosen.
 */
const { id = '', day = '' } = $_GET;
/**
 * An empty `id` is passed on as undefined, the same question that the pledge form asks when it
 * wants all terms.
 */
const terms = needed(() => getPledgeConfig(id || undefined));
/**
 * Both sums are asked for at the same time. If one of them fails, the whole answer fails, so a
 * share is never reckoned from half of it.
 */
const totals = needed(async () => {
  const [pledged, redeeming] = await Promise.all([get_allPledge(id), get_allRedeem(id)]);
  return { pledged, redeeming };
});

export const tips = () => inform('质押、赎回过程需要经过一定时间区块链区块确认，请耐心等待');

/** Asked for when the screen opens, and whenever somebody comes back to it. */
export function askForPledges(): void {
  terms.ask();
  // The overview draws neither these sums nor the records, so for it the terms are enough.
  if (!day) return;
  totals.ask();
  for (const { list } of records) list.reload();
}

export const PledgeDividend = ({ own }: { own: TokenAccount }) => (day ? <Term /> : <Overview own={own} />);

/**
 * The name of a sum is also its key, so the names within one list have to differ.
 */
const Sums = ({ of: sums }: { of: [name: string, sum: ComponentChild][] }) => (
  <dl class="pledge-sums">
    {sums.map(([name, sum]) => (
      <div key={name}>
        <dt>{name}</dt>
        <dd>{sum}</dd>
      </div>
    ))}
  </dl>
);

function Overview({ own }: { own: TokenAccount }) {
  const known = terms.answer.value;
  // Only an unanswered question waits here. An empty list of terms passes, and the share is then
  // reckoned against 0, for which `shareOf` gives 0.
  if (!known) return <Awaited of={terms} name="质押期限" />;
  // The tokens pledged by everybody, over all terms. What the member is already redeeming is taken
  // off his part first: with 25 pledged, 5 of them being redeemed, and 400 in all, `shareOf(20,
  // 400)` gives 5%.
  const all = known.reduce((sum, { pledgeNumber }) => sum + pledgeNumber, 0);
  return (
    <div class="pledges">
      <Sums
        of={[
          ['我的质押', own.pledgeNumber],
          ['赎回中的金额', own.redeemNumber],
          ['占比', `${shareOf(own.pledgeNumber - own.redeemNumber, all)}%`],
        ]}
      />
      <ul>
        {known.map((term) => (
          <li key={term.id}>
            <TermRow of={term} />
          </li>
        ))}
      </ul>
    </div>
  );
}

/** The term goes along by its number, since two may be equally long. */
const open = (done: string, term: Pick<PledgeTerm, 'id' | 'days'> | { id: string; days: string }) =>
  goTo(`pubIndex?p=purse&done=${done}&id=${term.id}&day=${term.days}`);

/**
 * The first button leads to the same kind of address with a `day` in it, which is what makes
 * `PledgeDividend` show `Term`.
 */
const TermRow = ({ of: term }: { of: PledgeTerm }) => (
  <>
    <div>
      <h2>质押 {term.days} 天</h2>
      <p>{term.pledgeDescribe}</p>
    </div>
    <button type="button" class="button soft grey" onClick={() => open('pledgeDividend', term)}>
      查看
    </button>
    <button type="button" class="button soft" onClick={() => open('pledge', term)}>
      质押
    </button>
  </>
);

interface Dividend {
  createTime: number;
  amount: number;
}

/** The mall's records of this term, as lines of a ledger. */
function recordsOf<T extends { createTime: number }>(
  path: string,
  read: (record: T) => Omit<Line, 'time'>,
): PagedRows<Line> {
  const load = byPage<T>(path, () => ({ pledgeConfigId: id }));
  // The time is worked out here for every kind of record. The type of `read` leaves it out, so
  // each list supplies only title, amount and note.
  return pagedRows(
    linesOf(load, (record) => ({ time: get_datetime(record.createTime).unixtime, ...read(record) })),
  );
}

/**
 * The order is part of the addresses: the pledge form refers to tab 1 for pledges and tab 2 for
 * redemptions. Moving an entry would lead members to the wrong list, so a further one belongs at
 * the end.
 */
const records = [
  {
    name: '分红记录',
    list: recordsOf('phone/monoPledgeBonusRecode/page', ({ amount }: Dividend) => ({
      title: '转入分红',
      amount: `+${roundFixed(amount, 4)}`,
    })),
  },
  {
    name: '质押记录',
    list: recordsOf('phone/monoPledgeList/page', (pledge: Pledge) => ({
      title: '质押',
      amount: `+${pledge.pledgeNumber}`,
      note: pledgeState(pledge, Date.now()),
    })),
  },
  {
    name: '赎回记录',
    list: recordsOf('phone/monoRedeemList/page', ({ redeemNumber, isToAccount }: Redemption) => ({
      title: '赎回',
      amount: `+${redeemNumber}`,
      note: Number(isToAccount) === 1 ? '已到账' : '未到账',
    })),
  },
];

function Term() {
  const known = terms.answer.value;
  if (!known) return <Awaited of={terms} name="质押期限" />;
  // The totals may come later than the terms. Until then the sums show '--' and the screen can
  // already be used.
  const sums = totals.answer.value;
  // The terms were asked for by `id`, so the first one is taken for this term. If the answer is
  // empty, the whole counts as 0 and so does the share.
  const share = sums ? `${shareOf(sums.pledged, known[0]?.pledgeNumber ?? 0)}%` : '--';
  return (
    <PledgeRecords
      sums={[
        [`${day}天质押总量`, sums?.pledged ?? '--'],
        ['赎回中的金额', sums?.redeeming ?? '--'],
        ['占比', share],
      ]}
      from={[totals]}
      records={records}
      term={{ id, days: day }}
    />
  );
}

/** Whoever can't know whether he has pledged or redeemed something is led to its records. */
const tab = remembered('pledgeTab', Number($_GET.tab) in records ? Number($_GET.tab) : 0);

interface PledgeRecordsProps {
  sums: [name: string, sum: ComponentChild][];
  /** What the sums are reckoned from. */
  from: Needed<unknown>[];
  /**
   * One tab for each entry, in this order; the place of a tab is the index of its list.
   */
  records: { name: string; list: PagedRows<Line> }[];
  /** Which pledges the buttons lead to. */
  term: { id: string; days: string };
}

/** What somebody has pledged, and what became of it. */
export const PledgeRecords = ({ sums, from, records, term }: PledgeRecordsProps) => (
  <div class="still-screen pledges">
    <Sums of={sums} />
    {from.map((one) => one.isMissing.value && <Missing of={one} />)}
    <Tabs
      names={records.map(({ name }) => name)}
      current={tab}
      class="in-page"
      page={(place) => {
        // A place without a list draws nothing. Pulling down renews the list, the account and the
        // sources of the sums together, so that the figures above fit the rows below.
        const list = records[place]?.list;
        return (
          list && (
            <Movements
              of={list}
              refresh={() => Promise.all([list.reload(), ...[account, ...from].map(({ ask }) => ask())])}
              empty="暂无记录"
              end="没有更多了"
            />
          )
        );
      }}
    />
    <footer class="answers">
      <button type="button" class="button grey" onClick={() => open('redeem', term)}>
        赎回
      </button>
      <button type="button" class="button" onClick={() => open('pledge', term)}>
        质押
      </button>
    </footer>
  </div>
);
