/*
 * Shows one ledger, chosen by the address: a purse with its figure above the movements behind it.
 * The figure is first the one handed over in `param`, then the one that the pools or the member's
 * record answer with, since an answer clears the handed one unless the page shows just a part.
 * Coming back to the page and refreshing the list both reload the rows, and the figure too where
 * it is a whole.
 */
import { computed, signal } from '@preact/signals';
import {
  $_GET,
  decoded,
  get_datetime,
  goTo,
  inYuan,
  keyIn,
  phoneUser,
  ready,
  set_header,
  show,
  stored,
  whenShown,
} from 'shell';
import { type MemberRecord, pools, userInfo } from '../ui/balances/figures';
import { type Ledger, type LedgerKey, type Line, ledgers } from '../ui/balances/ledgers';
import { LineDetails, shortName } from '../ui/balances/line-details';
import { ledgerRows, Movements } from '../ui/balances/movements';
import { Purse } from '../ui/balances/purse';
import { Sheet } from '../ui/over/sheet';
import { matters, rightsOf } from '../ui/rights';
import { shownText } from '../ui/texts/kept-text';

const kind = keyIn(ledgers, $_GET.type) ?? 'amount';
const ledger: Ledger = ledgers[kind];

/** Of some ledgers other pages show a part: a day, or with its name a month. */
const { start_time, end_time } = $_GET;
/**
 * Both ends must be there; with one missing this is falsy, and the rows are asked for without a
 * range.
 */
const range = (kind === 'pool' || kind === 'agent_balance') &&
  start_time &&
  end_time && { start_time, end_time };
const month = decoded($_GET.month);
/** Today is another day once the page has been open past midnight. */
const today = () => ({ start_time: new Date().setHours(0, 0, 0, 0) });

const rows = ledgerRows(ledger, kind === 'allpool' ? today : () => range || {});

/** What the page before has shown. It stays what it is for a month or a day, and else until the page is refreshed. */
const given = signal(decoded($_GET.param));
/**
 * Protects the handed figure: `source` is asked without a range, so its answer would replace the
 * sum of a month by that of the whole.
 */
const isPart = Boolean(range || month);

const isPool = kind === 'pool' || kind === 'pool1' || kind === 'allpool';
const source = isPool ? pools : userInfo;
/**
 * The handed text wins over what was found. Through `String`, a found 0 becomes '0', which is
 * truthy and is shown as a figure, while nothing found becomes '' and leaves the purse without an
 * amount.
 */
const amount = computed(() => {
  const record: Partial<MemberRecord> | null = userInfo.answer.value ?? phoneUser.value;
  const found = isPool ? pools.answer.value?.[kind] : ledger.figure && record?.[ledger.figure];
  const text = given.value || String(found ?? '');
  return text && (ledger.isYuan ? inYuan(text) : text);
});

ready(() => {
  set_header('wallet', ledger.title);
  if (!phoneUser.value) return;
  show(<Wallet />);
  // A handed figure spares the request, except for 'amount': `GoodsBalance` also reads the
  // member's record, and nothing has handed over that part.
  if (!given.value) get_value();
  else if (kind === 'amount') userInfo.ask();
  whenShown(refresh);
});

const get_value = () => source.ask();
// A subscription also runs at once with the present value, so `found` may still be null here, and
// the handed figure must outlast that.
source.answer.subscribe((found) => {
  if (found && !isPart) given.value = '';
});

/**
 * For a part, `isPart ||` puts a plain true into the list, which `Promise.all` takes as settled,
 * so just the rows are waited for.
 */
const refresh = () => Promise.all([rows.reload(), isPart || get_value()]);

/** The movement that the member looks at more closely. */
const seen = signal<Line | null>(null);
/**
 * Kept apart from `seen`, which nothing here empties, so the sheet still has its contents while it
 * closes.
 */
const isSeen = signal(false);

function wallet_click(line: Line): void {
  seen.value = line;
  isSeen.value = true;
}

const Wallet = () => (
  <>
    <div class="still-screen">
      <Movements
        of={rows}
        refresh={refresh}
        open={wallet_click}
        empty={`目前还没有${ledger.noun}明细哦~`}
        end="已经显示全部明细了哦~"
      >
        {(rows.rows.value.length > 0 || rows.phase.value !== 'complete') && (
          <Purse
            label={month ? `${month}奖金池` : ledger.label}
            amount={amount.value || undefined}
            picture={pictures[kind] ?? 'money-bag'}
            of={source}
          >
            {kind === 'amount' && <GoodsBalance />}
          </Purse>
        )}
      </Movements>
    </div>
    <Sheet isOpen={isSeen} title="详情">
      {seen.value && <Details of={seen.value} />}
    </Sheet>
  </>
);

/**
 * A ledger without an entry, such as 'pool', gets the money bag.
 */
const pictures: Partial<Record<LedgerKey, string>> = {
  amount: 'yen-banknote',
  integral: 'red-envelope',
  stock: 'gem-stone',
  bonus: 'gem-stone',
  user_contribute: 'glowing-star',
  earnings: 'chart-increasing',
  cumulative: 'chart-increasing',
  zr_money: 'chart-increasing',
  yj_user_integral: 'red-envelope',
  agent_balance: 'briefcase',
  alliances_money: 'convenience-store',
  alliances_agent_money: 'convenience-store',
  expected_option_stock: 'hourglass-done',
  points_held: 'coin',
};

/** The part of his cash that is set aside for goods. Who may not top it up still sees what has become of it. */
function GoodsBalance() {
  const known = userInfo.answer.value?.goods_balance ?? phoneUser.value?.goods_balance;
  const mayTopUp = rightsOf(stored.list('user_permission') ?? []).get(matters.goodsBalance);
  // `Number` makes both '0.00' and a missing balance falsy. Without the right to top up, the
  // button thus needs a balance other than zero, and it then leads to the records instead of the
  // first page.
  if (!mayTopUp && !Number(known)) return null;
  const page = `pubIndex?p=moneybag${mayTopUp ? '' : '&done=recRecord'}&com=1`;
  return (
    <button type="button" class="part go" onClick={() => goTo(page)}>
      货款余额: {inYuan(known)}(元)
    </button>
  );
}

/**
 * `rest` brings its own label along and so fills a whole row, whereas the other values get their
 * labels here.
 */
function Details({ of: line }: { of: Line }) {
  const { order_number, product_name, source } = line;
  return (
    <LineDetails
      rows={[
        ['时间', get_datetime(line.time, '/').date6],
        ['订单号', order_number],
        ['类型', line.closerTitle ?? line.title],
        [ledger.noun, line.amount],
        line.rest ?? [''],
        ['产品', shortName(product_name)],
        ['来源账户', source?.account],
        ['来源姓名', shownText(source?.name)],
      ]}
    />
  );
}
