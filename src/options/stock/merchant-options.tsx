/*
 * Lists the merchants' options that a member holds and opens layers on one of them. A tap puts the
 * holding into `seen` and draws `Layers`, which shows the details and, depending on `front`, the
 * records or the transfer form before them. The record list and the transfer form both take their
 * merchant from `seen`, so it must be set before either is opened. Closing a layer just empties
 * its signal, and `Layers` then draws nothing for it.
 */
import './merchant-options.css';
import { computed, signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { drawLayer, Nothing } from 'shell';
import type { Line } from '../../ui/balances/ledgers';
import { linesOf, Movements } from '../../ui/balances/movements';
import { ListBox } from '../../ui/lists/list-box';
import { byPage, type PagedRows, pagedRows } from '../../ui/lists/paged-list';
import { PullDown } from '../../ui/lists/pull-down';
import { Cover } from '../../ui/over/cover';
import { Missing } from '../../ui/waiting/needed';
import { get_userMerchantOption, heldOf, wholeHolding } from '../figures';
import { heldShare, worthOf } from '../market';
import { OptionTransferTabs, optionTransfer, signedOption } from '../option-transfer';
import { PriceChart } from '../price-chart';
import type { Holding, OptionRecord } from '../records';

/** What the member has of merchants' options. */
const get_merchantOption = pagedRows(async (from, count) => {
  // Each row passes through `wholeHolding` before it is drawn; a page without an answer counts as
  // empty.
  const load = byPage<Holding>('phone/userMerchantOption/page');
  return ((await load(from, count)) ?? []).map(wholeHolding);
});
export const renewMerchantOptions = get_merchantOption.reload;

/** The holding that he looks at, and what lies in front of it. */
const seen = signal<Holding | null>(null);
/**
 * Lies over the details, and has an effect only while `seen` holds something.
 */
const front = signal<'records' | 'transfer' | null>(null);

/**
 * Sets the holding first, since `Layers` draws nothing without one, and asks for its latest
 * figures. The layer need not wait for them: `Detail` starts with what the list knows.
 */
function seeMerchantOption(holding: Holding): void {
  seen.value = holding;
  get_userMerchantOption(holding.merchantId).renew();
  drawLayer('merChantOption', <Layers />);
}

const Layers = () => (
  <>
    {seen.value && <Detail of={seen.value} />}
    {seen.value && front.value === 'records' && <Records of={seen.value} />}
    {seen.value && front.value === 'transfer' && <Transfer of={seen.value} />}
  </>
);

/**
 * The same four codes that `get_detailRecords` asks for; a code without a title here reads as 其他.
 */
const titles: Record<number, string> = { 11: '用户购买', 12: '用户购买退款', 21: '转入期权', 22: '转出期权' };

/**
 * Codes above 20 are transfers between members and name the other account, with '--' if it is
 * lacking. A purchase (11) or a refund (12) has no other member, so `rest` stays undefined.
 */
function readRecord({ createTime, optionType, option, toorsoUserAccount }: OptionRecord): Line {
  return {
    time: createTime,
    title: titles[optionType] ?? '其他',
    amount: signedOption(option),
    rest: optionType > 20 ? ['对方账户', toorsoUserAccount ?? '--'] : undefined,
  };
}

function get_detailRecords(merchantId: number): PagedRows<Line> {
  const question = { merchantId, optionTypes: '11,12,21,22' };
  const load = byPage<OptionRecord>('phone/merchantOptionRecode/page', () => question);
  return pagedRows(linesOf(load, readRecord));
}

/**
 * Builds a new list when `seen` changes, so the rows of one merchant cannot turn up under another.
 * The 0 only fills in while no holding is open.
 */
const records = computed(() => get_detailRecords(seen.value?.merchantId ?? 0));

/**
 * Made once for all merchants. It reads the merchant through a computed value, so it follows
 * `seen`, but what was typed stays in it until `closeFront` clears the number.
 */
const transfer = optionTransfer(
  computed(() => ({
    merchantId: seen.value?.merchantId ?? 0,
    merchantName: seen.value?.merchant.merchantName ?? '',
  })),
  {
    phrases: {
      account: '转入账户',
      whichAccount: '请输入转入账户',
      noAccount: '请输入转入账户',
      number: '转出期权值',
      whichNumber: '请输入转出期权值数量',
      noNumber: '请输入转出期权值数量',
      tooMany: () => '输出的期权值不能大于剩余期权值',
      send: '转出期权',
      tabs: ['转出期权', '转出记录', '转入记录'],
      // Direction 1 is what came in; the other direction is what went out.
      noRecords: (direction) => (direction === 1 ? '暂时没有转入记录' : '暂时没有转出记录'),
    },
  },
);

export const MerchantOptions = () => (
  <ListBox
    of={get_merchantOption}
    class="merchant-options"
    outline="rows"
    row={(holding) => (
      <li key={holding.id}>
        <MerchantOption of={holding} />
      </li>
    )}
    empty={
      <Nothing picture="gem-stone" lead={null}>
        暂无激励期权记录哦~
      </Nothing>
    }
    end="没有更多了"
  />
);

/**
 * The first price record supplies the price shown, so the order of that array matters; without
 * records it reads 0. Totals that the merchant lacks read '--'.
 */
function MerchantOption({ of: holding }: { of: Holding }) {
  const { merchant, userOption, merchantOptionMoneys: prices } = holding;
  return (
    <div class="merchant-option">
      <h2>{merchant.merchantName}</h2>
      <p>
        期权总量/剩余数量 {merchant.allOption ?? '--'}/{merchant.residOption ?? '--'}
      </p>
      <div class="own">
        <dl>
          <Figure name="我的期权值">{userOption}</Figure>
          <Figure name="期权价值">{prices[0]?.money ?? 0}</Figure>
        </dl>
        <button type="button" class="button soft" onClick={() => seeMerchantOption(holding)}>
          点击查看
        </button>
      </div>
    </div>
  );
}

const Figure = ({ name, children }: { name: string; children: ComponentChildren }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);

/**
 * The frame that details, records and transfer share. The cover and the back button get the same
 * `close`, so whatever a caller clears there is cleared either way.
 */
function Layer({
  title,
  close,
  children,
}: {
  title: string;
  close: () => void;
  children: ComponentChildren;
}) {
  return (
    <Cover label={title} class="option-cover" close={close}>
      <header class="title-bar">
        <button type="button" class="back" aria-label="返回" onClick={close} />
        <h1>{title}</h1>
      </header>
      {children}
    </Cover>
  );
}

const closeDetail = () => {
  seen.value = null;
};
/**
 * The number is cleared as well, or it would still stand in the form when the next merchant is
 * opened.
 */
const closeFront = () => {
  front.value = null;
  transfer.number.value = '';
};

/**
 * Draws from two sources: the holding as the list gave it, and the newer answer for this merchant
 * once there is one. Pulling down asks for that answer again.
 */
function Detail({ of: holding }: { of: Holding }) {
  const { merchantId } = holding;
  // A known 0 counts, as `??` passes over null and undefined only: after all has been sent away
  // this shows 0, not the older number of the list.
  const held = heldOf(merchantId) ?? holding.userOption;
  const own = get_userMerchantOption(merchantId);
  // Of what he has sent away entirely, the mall tells no more.
  const { merchant, merchantOptionMoneys: prices } = { ...holding, ...own.answer.value };
  return (
    <Layer title="激励期权" close={closeDetail}>
      <PullDown refresh={own.renew}>
        <div class="held-detail">
          <section>
            <h2>{merchant.merchantName}</h2>
            <dl>
              <Figure name="我的期权值">{held}</Figure>
              <Figure name="期权价值">{worthOf(held, prices[0]?.money ?? 0)}</Figure>
              <Figure name="期权占比">{heldShare(held, merchant.allOption)}</Figure>
            </dl>
            {own.isMissing.value && <Missing of={own} />}
          </section>
          <nav>
            <button type="button" class="go" onClick={get_detail}>
              期权明细
            </button>
            <button type="button" class="go" onClick={optionConvert}>
              期权转换
            </button>
          </nav>
          {prices.length > 0 && (
            <section>
              <h3>期权值曲线图</h3>
              <PriceChart of={prices} />
            </section>
          )}
        </div>
      </PullDown>
    </Layer>
  );
}

function get_detail(): void {
  // While the same holding stays open its list is kept, so without this a second visit would show
  // the old rows.
  records.value.reload();
  front.value = 'records';
}

function optionConvert(): void {
  // The tabs remember where they were left; this leads back to the form.
  transfer.tab.value = 0;
  front.value = 'transfer';
}

const Records = ({ of: { merchant } }: { of: Holding }) => (
  <Layer title={`期权明细 · ${merchant.merchantName}`} close={closeFront}>
    <Movements of={records.value} empty="暂无期权明细" end="没有更多了" />
  </Layer>
);

/** What has gone from here is gone from the list as well. */
const Transfer = ({ of: { merchant } }: { of: Holding }) => (
  <Layer
    title={`期权转换 · ${merchant.merchantName}`}
    close={() => {
      // Renews the list on every closing, whether or not something was sent, because the rows
      // behind carry numbers that a transfer changes.
      closeFront();
      renewMerchantOptions();
    }}
  >
    <OptionTransferTabs of={transfer} />
  </Layer>
);
