/*
 * Shows the member's own corner of the market: his total holding and its worth, his cash, the ways
 * to sell, transfer and see orders, and a list of the options he holds. The platform's option is
 * kept apart from the merchants': its amount comes from `phoneUser` and its prices from a request
 * of their own, while the others come as pages. `fn_mine` renews all of it at once, and the
 * figures are worked out anew from the answers.
 */
import { signal } from '@preact/signals';
import { askRecord, asList, BackButton, dcmAdd, goTo, inYuan, phoneUser } from 'shell';
import { freeCash, refreshBalances, userInfo } from '../../ui/balances/figures';
import { PagedList, pagedRows } from '../../ui/lists/paged-list';
import { PullDown } from '../../ui/lists/pull-down';
import { HeadPicture } from '../../ui/pictures/head-picture';
import { LineIcon } from '../../ui/pictures/line-icon';
import { shownText } from '../../ui/texts/kept-text';
import { Missing, needed } from '../../ui/waiting/needed';
import { get_merchantOptionMoney, wholeHolding } from '../figures';
import { platform, worthOf } from '../market';
import type { Holding, MarketOrder, PriceRecord } from '../records';

/** How many merchants' options he has; the platform's come on top. */
const total = signal<number | undefined>(undefined);

/**
 * One page of records, with a `total` that counts beyond that page.
 */
interface Listed<T> {
  records: T[];
  total: number;
}

const holdings = pagedRows(async (from, perpage) => {
  // Turns an offset into a page counted from 1: with 10 rows a page, offset 0 asks for page 1 and
  // offset 20 for page 3. The offset has to be a multiple of `perpage`, or the page would be a
  // fraction.
  const question = { page: from / perpage + 1, perpage };
  const found = await askRecord<Listed<Holding>>('phone/userMerchantOption/page', question);
  // Taken from each page that arrives, so the number in the heading follows the latest answer.
  total.value = Number(found.total);
  return asList<Holding>(found.records).map(wholeHolding);
});

/** How many of his orders stand in the market. */
const get_ordercount = needed(async () => {
  // Only the total of the answer is used, so the page size does not limit the count.
  const question = { userId: phoneUser.value?.user_id, page: 1, perpage: 10, state: 1 };
  return Number((await askRecord<Listed<MarketOrder>>('userOptionOrder/page', question)).total);
});

const platformPrices = get_merchantOptionMoney(platform.merchantId);

/**
 * Started together, as none needs the answer of another. It serves both pulling down here and the
 * market page when this part is shown.
 */
export const fn_mine = (): Promise<unknown> =>
  Promise.all([refreshBalances(), platformPrices.renew(), get_ordercount.renew(), holdings.reload()]);

/** At the first price that the mall sends; 0 where there is none. */
const worth = (userOption: number, [newest]: PriceRecord[]) => worthOf(userOption, newest?.money ?? 0);

/** What he has in all, and what it is worth; nothing until both are known. */
function sums() {
  const stock = phoneUser.value?.option_stock;
  const prices = platformPrices.answer.value;
  // A stock of 0 is a known amount and passes; only undefined holds the sums back. Without this
  // check a total without its prices could be taken for the final one.
  if (stock === undefined || !prices || total.value === undefined) return undefined;
  const others = holdings.rows.value;
  // The platform's stock is the starting value and the merchants' rows are added to it: a stock of
  // 10 with rows of 5 and 2 gives 17. With no rows the stock alone is the sum.
  return {
    number: others.reduce((sum, { userOption }) => dcmAdd(sum, userOption), stock),
    worth: others.reduce(
      (sum, { userOption, merchantOptionMoneys }) => dcmAdd(sum, worth(userOption, merchantOptionMoneys)),
      worth(stock, prices),
    ),
  };
}

/**
 * Label, page and icon. The page name is the address and the key, and also decides which button
 * carries the count of open orders.
 */
const ways = [
  ['挂卖', 'transHangSale', 'M5 4.5h14v15H5zM8.5 9h7M8.5 12.5h7M8.5 16h4'],
  ['划转', 'transTransfer', 'M4 9h15.5L15 4.5M20 15H4.5L9 19.5'],
  ['订单', 'transOrder', 'M6 3.5h12v17l-3-2-3 2-3-2-3 2zM9 8.5h6M9 12.5h6'],
] as const;

export function Mine({ leave }: { leave: () => void }) {
  // Without a member the name is empty and the stock undefined, which is shown as dashes rather
  // than as 0.
  const { user_head, user_name = '', option_stock } = phoneUser.value ?? {};
  const own = sums();
  // Undefined and 0 both leave the badge away.
  const open = get_ordercount.answer.value;
  // Only the first that failed gets a notice; once it has its answer, the next one in this order
  // takes its place.
  const lacking = [userInfo, platformPrices, get_ordercount].find(({ isMissing }) => isMissing.value);
  return (
    <PullDown refresh={fn_mine}>
      <header class="market-member">
        <BackButton always leave={leave} />
        <div class="face">
          <HeadPicture src={user_head} size={52} />
          <b class="one-line">{shownText(user_name)}</b>
        </div>
        <dl>
          <Figure name="总资产">{own?.number ?? '--'}</Figure>
          <Figure name="资产折合">{inYuan(own?.worth)}</Figure>
          <Figure name="可用余额">{inYuan(freeCash())}</Figure>
        </dl>
      </header>
      <nav class="market-ways">
        {ways.map(([name, page, icon]) => (
          <button key={page} type="button" onClick={() => goTo(`pubIndex?p=${page}`)}>
            <LineIcon path={icon} />
            {name}
            {page === 'transHangSale' && !!open && <b class="badge-count">{open}</b>}
          </button>
        ))}
      </nav>
      <section class="held-options">
        <h2>持有{total.value !== undefined && `(${total.value + 1})`}</h2>
        {lacking && <Missing of={lacking} />}
        <HeldOption
          {...platform}
          userOption={option_stock}
          merchantOptionMoneys={platformPrices.answer.value}
        />
        <PagedList
          of={holdings}
          outline="rows"
          row={(holding) => (
            <li key={holding.id}>
              <HeldOption {...holding} merchantName={holding.merchant.merchantName} />
            </li>
          )}
          empty={null}
          end="没有更多了"
        />
      </section>
    </PullDown>
  );
}

const Figure = ({ name, children }: { name: string; children: number | string }) => (
  <div>
    <dt>{name}</dt>
    <dd>{children}</dd>
  </div>
);

/**
 * One row for the platform's option and for a merchant's alike; tapping it opens the detail page
 * of that option.
 */
function HeldOption({
  merchantId,
  merchantName,
  userOption,
  merchantOptionMoneys,
}: {
  merchantId: number;
  merchantName: string;
  userOption?: number;
  /**
   * Null means that the prices have not come; an empty list has come and is valued at a price of
   * 0.
   */
  merchantOptionMoneys: PriceRecord[] | null;
}) {
  // The amount is compared with undefined because 0 is a real holding, whose worth is shown
  // instead of dashes.
  const isKnown = userOption !== undefined && merchantOptionMoneys;
  return (
    <button
      type="button"
      class="held-option"
      onClick={() => goTo(`pubIndex?p=transStoreDetail&merchantId=${merchantId}`)}
    >
      <span class="name one-line">{merchantName}</span>
      <span>
        <small>可用数量</small>
        <b>{userOption ?? '--'}</b>
      </span>
      <span>
        <small>折合</small>
        <b>￥{isKnown ? inYuan(worth(userOption, merchantOptionMoneys)) : '--'}</b>
      </span>
    </button>
  );
}
