/*
 * Searches merchants by name and lists, for each one found, what the member holds of its option
 * and what it costs. Typing fills `keyword`; submitting or tapping a hot word runs the search,
 * whose result lands in `found`. Each hit then asks for its own figures, and the rows read them
 * from the same per-merchant answers, so a row is drawn first and its numbers come later.
 */
import { signal } from '@preact/signals';
import {
  goTo,
  inYuan,
  marketSearches,
  Nothing,
  phoneUser,
  ready,
  set_header,
  show,
  toast,
  whenShown,
} from 'shell';
import { Form } from '../ui/forms/form';
import { remembered } from '../ui/remembered';
import { RetryAll } from '../ui/waiting/needed';
import { find_merchants, get_merchantOptionMoney, get_userMerchantOption } from './figures';
import type { OptionMerchant } from './records';

const keyword = remembered('keyword', '');
/** The merchants that the last search has found; none before there was one. */
const found = signal<OptionMerchant[] | null>(null);

ready(() => {
  set_header('transSearch', '查找');
  if (!phoneUser.value) return;
  show(<Search />);
  // Whoever comes back from a merchant finds the others again.
  if (keyword.value) get_merchantList();
  // Only the figures are renewed on return, not the search itself; before the first result `found`
  // is null and nothing is asked.
  whenShown(() => found.value?.forEach(findFigures));
});

/** The search that is on its way. A later one takes its place. */
const searching = signal<Promise<OptionMerchant[]> | null>(null);

async function get_merchantList(): Promise<void> {
  // Trimmed for the request alone; the field keeps what was typed. Blank text ends here, leaving
  // earlier results and a running search as they are.
  const merchantName = keyword.value.trim();
  if (!merchantName) return toast('请输入要查找的商家名称', 1000);
  const own = find_merchants(merchantName);
  // The promise itself marks the search. If "a" is still on its way when "b" starts, `searching`
  // holds the promise of "b", so whatever "a" brings later is dropped.
  const isLast = () => searching.value === own;
  searching.value = own;
  try {
    const merchants = await own;
    if (!isLast()) return;
    found.value = merchants;
    merchants.forEach(findFigures);
  } catch (reason) {
    // The failure of an overtaken search is swallowed, as its result no longer matters; that of
    // the last one goes on to the caller.
    if (isLast()) throw reason;
  } finally {
    // An overtaken search must not clear this, or the button would stop looking busy while the
    // later one still runs.
    if (isLast()) searching.value = null;
  }
}

/** What the member has of it. Only the mall's price list knows what the others cost. */
async function findFigures({ id }: OptionMerchant): Promise<void> {
  const own = get_userMerchantOption(id);
  // Awaited first, because its answer decides whether the second request is needed. An empty price
  // list counts as sent, since an empty array is truthy.
  await own.renew();
  if (!own.answer.value?.merchantOptionMoneys) get_merchantOptionMoney(id).renew();
}

function figuresOf({ id }: OptionMerchant): { held?: number; money?: number } {
  const own = get_userMerchantOption(id).answer.value;
  // Follows the same choice as findFigures: the prices that came with the holding go first, the
  // separate list is the fallback. An empty list gives an undefined price.
  const records = own?.merchantOptionMoneys ?? get_merchantOptionMoney(id).answer.value;
  return { held: own?.userOption, money: records?.[0]?.money };
}

const isLacking = ({ id }: OptionMerchant) =>
  get_userMerchantOption(id).isMissing.value || get_merchantOptionMoney(id).isMissing.value;

const Search = () => (
  <div class="option-search">
    <Form class="search-line" submit={get_merchantList}>
      <input
        type="search"
        enterkeyhint="search"
        aria-label="商家名称"
        placeholder="请输入您想了解的内容"
        autocomplete="off"
        value={keyword}
        onInput={({ currentTarget }) => {
          keyword.value = currentTarget.value;
        }}
      />
      <button type="submit" class="button" aria-busy={searching.value !== null}>
        搜索
      </button>
    </Form>
    {found.value ? <Found of={found.value} /> : <HotWords />}
  </div>
);

const HotWords = () => (
  <>
    <h2>热门搜索</h2>
    <div class="hot-words">
      {marketSearches.map((word) => (
        <button
          key={word}
          type="button"
          onClick={() => {
            keyword.value = word;
            get_merchantList();
          }}
        >
          {word}
        </button>
      ))}
    </div>
  </>
);

/**
 * An empty result is still an array and so comes here, while null, before any search, shows the
 * hot words instead.
 */
function Found({ of: merchants }: { of: OptionMerchant[] }) {
  if (!merchants.length) return <Nothing lead={null}>没有搜索到商家</Nothing>;
  return (
    <>
      <h2>商家列表</h2>
      <ul class="found-options">
        {merchants.map((merchant) => (
          <li key={merchant.id}>
            <FoundOption of={merchant} />
          </li>
        ))}
      </ul>
      {merchants.some(isLacking) ? <RetryAll /> : <p class="end">没有更多了</p>}
    </>
  );
}

function FoundOption({ of: merchant }: { of: OptionMerchant }) {
  const { id, merchantName } = merchant;
  const { held, money } = figuresOf(merchant);
  return (
    <button
      type="button"
      onClick={() => goTo(`pubIndex?p=transStore&id=${id}&name=${encodeURIComponent(merchantName)}`)}
    >
      <span class="name one-line">{merchantName}</span>
      <span>
        <small>我的期权值</small>
        <b>{held ?? '--'}</b>
      </span>
      <span>
        <small>期权价值</small>
        <b>{inYuan(money)}</b>
      </span>
      <span class="button soft">查看</span>
    </button>
  );
}
