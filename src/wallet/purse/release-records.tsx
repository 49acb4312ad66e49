/*
 * Draws the releases of tokens in two screens. `Releases` has the form in its first tab and the
 * running and ended releases in the other two, each row with its course reckoned at the time of
 * drawing. `ReleaseDetail` lists what a single release has brought; the button in a running row
 * leads there with the order number in the address, and `details` is built from that number. The
 * data and the form itself come from the releases module.
 */
import { $_GET, daysAfter, dcmSub, decoded, get_datetime, goTo, set_header } from 'shell';
import { linesOf, Movements } from '../../ui/balances/movements';
import { ListBox } from '../../ui/lists/list-box';
import { pagedRows } from '../../ui/lists/paged-list';
import { PullDown } from '../../ui/lists/pull-down';
import { Tabs } from '../../ui/lists/tabs';
import { remembered } from '../../ui/remembered';
import { quickenRelease } from './acceleration';
import { askForAll, get_releaseDetail, lists, ReleaseForm } from './releases';
import { calcNumber, courseOf, type Release } from './rules';

/**
 * The first name belongs to the form, the others to the entries of `lists` in the same order.
 */
const names = ['释放通证', '释放中', '已过期'];
/**
 * The value 1 leads to the running releases, as in the address that the release form uses for its
 * records. Any other value stands for the form.
 */
const tab = remembered('releaseTab', Number($_GET.tab) === 1 ? 1 : 0);

export function followTab(): void {
  // Subscribing runs this once right away, so the title fits the tab from the start. Both lists
  // share one title.
  tab.subscribe((place) => set_header('purse', place ? '释放记录' : '释放通证'));
}

export const Releases = () => (
  <div class="still-screen">
    <Tabs
      names={names}
      current={tab}
      page={(place) => {
        // Tabs are one ahead of the lists: place 0 finds nothing and gets the form, place 1 finds
        // the running releases, place 2 the ended ones.
        const list = lists[place - 1];
        if (!list)
          return (
            <PullDown refresh={askForAll}>
              <ReleaseForm />
            </PullDown>
          );
        return (
          <ListBox
            of={list}
            empty="暂无记录"
            end="没有更多了"
            row={(release) => <Row key={release.id} of={release} isRunning={place === 1} />}
          />
        );
      }}
    />
  </div>
);

function Row({ of: release, isRunning }: { of: Release; isRunning: boolean }) {
  const { allOptionPoints, surplusOptionPoints, releasedDays, monoCertificate, createTime } = release;
  // One moment for both the course and the end date, so that they can't fall on different days.
  const now = Date.now();
  // With 1000 points, all of them left and a ratio of 1, `daily` is 1 and `daysLeft` is 1000. If
  // nothing is released daily there is no end, `daysLeft` is null, and both period and end show
  // '--'.
  const { daily, daysLeft } = courseOf(release, now);
  const end = daysLeft === null ? '--' : get_datetime(daysAfter(now, daysLeft)).date2;
  // The period is the days left plus those already gone: 250 left after 40 make 290. It therefore
  // shrinks when a release is accelerated.
  const facts: [string, string | number][] = [
    ['总释放量：', allOptionPoints],
    ['日释放：', daily],
    ['周期：', daysLeft === null ? '--' : `${daysLeft + releasedDays} 天`],
    ['已释放：', dcmSub(allOptionPoints, surplusOptionPoints)],
    ['获得通证数：', calcNumber(monoCertificate)],
    ['开始日期：', get_datetime(createTime, '0').date7],
    ['到期日期：', end],
  ];
  return (
    <li class="release">
      <dl>
        {facts.map(([name, fact]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{fact}</dd>
          </div>
        ))}
      </dl>
      <footer>
        {isRunning ? (
          <>
            <button type="button" class="button soft grey" onClick={() => showCredits(release)}>
              已释放 {releasedDays} 天
            </button>
            <button type="button" class="button soft" onClick={() => quickenRelease(release)}>
              加速释放
            </button>
          </>
        ) : (
          <button type="button" class="button soft" disabled>
            已到期
          </button>
        )}
      </footer>
    </li>
  );
}

/**
 * The order number is escaped for the address, and `details` decodes it again.
 */
const showCredits = ({ orderNumber }: Release) =>
  goTo(`pubIndex?p=purse&done=releaseDetail&ordernumber=${encodeURIComponent(orderNumber)}`);

/**
 * Built once from the address, so it belongs to one order for as long as the module lives. Amounts
 * come in units of the chain: 10 ** 12 of them show as +1.0000.
 */
const details = pagedRows(
  linesOf(get_releaseDetail(decoded($_GET.ordernumber)), ({ createTime, amount }) => ({
    time: get_datetime(createTime).unixtime,
    title: '释放通证',
    amount: `+${calcNumber(amount).toFixed(4)}`,
  })),
);

export const ReleaseDetail = () => (
  <div class="still-screen">
    <Movements of={details} empty="暂无记录" end="没有更多了" />
  </div>
);
