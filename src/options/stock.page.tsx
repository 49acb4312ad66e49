/*
 * Shows the member's options on a page with two groups: the platform's own, with figures and four
 * tabs, and those of merchants, which `MerchantOptions` draws. The signals `group` and `tab` say
 * what is in view, and subscriptions to them set the header and reload the list that comes into
 * view. `renew` fetches balances and the visible list again, at the start and whenever the page is
 * shown again.
 */
import type { ComponentChildren } from 'preact';
import { askRecord, inYuan, phoneUser, ready, roundFixed, set_header, show, whenShown, whole } from 'shell';
import { refreshBalances, userInfo } from '../ui/balances/figures';
import { type Ledger, ledgers } from '../ui/balances/ledgers';
import { ledgerRows, Movements } from '../ui/balances/movements';
import { Tabs } from '../ui/lists/tabs';
import { showRule } from '../ui/over/rule';
import { remembered } from '../ui/remembered';
import { findRules } from '../ui/texts/rules';
import { options } from '../ui/transfer/kinds';
import { TransferForm, TransferRecords, transferOf } from '../ui/transfer/transfer';
import { Missing, needed } from '../ui/waiting/needed';
import { worthOf } from './market';
import { MerchantOptions, renewMerchantOptions } from './stock/merchant-options';

/** The platform's own options, and those of merchants. */
const groups = ['我的期权', '激励期权'] as const;
/**
 * A place in `groups`: 0 for the platform's own options, 1 for those of merchants.
 */
const group = remembered('group', 0);

const names = ['期权转赠', '转赠记录', '期权明细', '分红明细'];
const tab = remembered('tab', 0);

/**
 * Moving to the tab of records is enough here, since the subscription to `tab` then reloads them.
 */
const transfer = transferOf(options, {
  showRecords() {
    tab.value = 1;
  },
});

/** The codes that this ledger calls by their names. All else has been a gift. */
const named = [94, 96, 102, 151, 152, 153, 154];
/**
 * Reads like the common stock ledger but for the titles: type 94 keeps its own, while 95, which is
 * not in `named`, becomes 赠送期权. Time and amount stay as they were read.
 */
const stockLedger: Ledger = {
  ...ledgers.stock,
  read(record: { type: number }) {
    const line = ledgers.stock.read(record as never);
    return named.includes(Number(record.type)) ? line : { ...line, title: '赠送期权' };
  },
};
/**
 * Stands in the order of `names`. The form at place 0 has no list of its own, so the transfer
 * records fill its place and keep the others aligned.
 */
const lists = [transfer.records, transfer.records, ledgerRows(stockLedger), ledgerRows(ledgers.bonus)];

/** What a thousand options bring, and what one is worth. */
const find_option_info = needed(async () => {
  // Read when the question is asked, not when the module loads.
  const star_id = phoneUser.value?.user_star;
  const found = await askRecord<{ money: number; option_value: number }>('phone/option/find_option_info', {
    star_id,
  });
  // NaN marks a figure as not known, which `Figures` can tell from a real 0.
  return whole({ money: Number.NaN, option_value: Number.NaN }, found);
});

/**
 * Null when no rule has the code 2; the header then goes without its button.
 */
const rule = needed(async () => (await findRules()).find(({ code }) => Number(code) === 2) ?? null);

function set_rule() {
  const found = rule.answer.value;
  // The rule belongs to the platform's own options, so the group of merchants has no button.
  // Reading both signals while drawing lets the button come and go with them.
  if (!found || group.value) return null;
  return (
    <button type="button" onClick={() => showRule(found.name, found.comment)}>
      规则
    </button>
  );
}

/** Others may have sent him some, and so has he elsewhere. */
function renew(): void {
  refreshBalances();
  // The form at tab 0 needs no reload, and lists out of view wait until their tab is chosen.
  if (group.value) renewMerchantOptions();
  else if (tab.value) lists[tab.value]?.reload();
}

// `Rule` and `Stock` are constants further down, so this callback can run only once the whole
// module has been evaluated.
ready(() => {
  // A subscription also runs at once, which sets the first header even where nobody is signed in.
  group.subscribe((place) => set_header('stock', groups[place] ?? groups[0], true, <Rule />));
  if (!phoneUser.value) return;
  show(<Stock />);
  for (const one of [transfer.rule, find_option_info, rule]) one.ask();
  renew();
  tab.subscribe((place) => place && lists[place]?.reload());
  whenShown(renew);
});

const Rule = () => set_rule();

const Stock = () => (
  <div class="still-screen">
    <Tabs
      names={[...groups]}
      current={group}
      page={(place) => (place ? <MerchantOptions /> : <OwnStock />)}
    />
  </div>
);

const OwnStock = () => (
  <div class="still-part own-stock">
    <Figures />
    <Tabs names={names} current={tab} page={(place) => panes[place]?.()} />
  </div>
);

/**
 * The places match `names` and `lists`; a new tab needs an entry in all three.
 */
const panes = [
  () => <TransferForm of={transfer} />,
  () => <TransferRecords of={transfer} />,
  () => <Entries of={2} noun="期权" />,
  () => <Entries of={3} noun="期权分红" />,
];

function Entries({ of: place, noun }: { of: 2 | 3; noun: string }) {
  const list = lists[place] ?? transfer.records;
  return <Movements of={list} empty={`目前还没有${noun}明细哦~`} end="已经显示全部明细了哦~" />;
}

function Figures() {
  const { option_stock, option_bonus } = phoneUser.value ?? {};
  const info = find_option_info.answer.value;
  // Covers an answer that is still out as well; either way the figure reads as '--'.
  const dividend = info?.money ?? Number.NaN;
  // Compares with undefined, so that a member with 0 options still sees what they are worth.
  const isKnown = info && option_stock !== undefined;
  // Takes the first of the two that is missing, so one notice at most stands under the figures.
  const lacking = [userInfo, find_option_info].find(({ isMissing }) => isMissing.value);
  return (
    <section class="stock-figures">
      <dl>
        <Figure name="赠送期权">{option_stock ?? '--'}</Figure>
        <Figure name="千股期权分红">
          {Number.isNaN(dividend) ? '--' : roundFixed(dividend, 5).toFixed(5)}
        </Figure>
        <Figure name="期权分红">{option_bonus ?? '--'}</Figure>
        <Figure name="期权价值">{isKnown ? inYuan(worthOf(option_stock, info.option_value)) : '--'}</Figure>
      </dl>
      {lacking && <Missing of={lacking} />}
    </section>
  );
}

const Figure = ({ name, children }: { name: string; children: ComponentChildren }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);
