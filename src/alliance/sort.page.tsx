/*
 * Lists the merchants near the shopper by category. The choice lives in current, the position in
 * here and the categories in classify; the question for merchants is put together from the first
 * and the last. Choosing a category or finding the position again restarts the list, while the
 * components redraw from the answers as these arrive.
 */
import { assetFolder, drawLayer, Nothing, ready, show, takePending } from 'shell';
import { type Browsed, CategoryBrowser } from '../ui/lists/category-browser';
import { ListBox } from '../ui/lists/list-box';
import { NoPosition } from '../ui/maps/whereabouts';
import { remembered } from '../ui/remembered';
import { Awaited } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { open } from './alliance';
import { categories as classify } from './categories';
import { Foot } from './foot';
import { Head } from './head';
import { findAgain, here } from './here';
import { ewm } from './menu';
import { MerchantRow } from './merchant-row';
import { merchantsNear } from './merchants';

/** The category and its part whose merchants are listed; the first chip stands for all parts. */
const current = remembered<Browsed>('browsed', { main: 0, chip: 0 });
/**
 * Chips count from 1 because 0 means all parts: chip 2 takes children[1], while chip 0 reads
 * children[-1], which is undefined and so names no part. Before the categories are there, both
 * fields are undefined.
 */
const merchants = merchantsNear(here, () => {
  const category = classify.answer.value?.[current.value.main];
  return { mainCategor: category?.id, oneCategor: category?.children[current.value.chip - 1]?.id };
});

ready(() => {
  drawLayer('footer', <Foot current="分类" />);
  show(<Categories />);
  classify.ask();
  find();
  if (takePending()?.name === 'ewm') ewm();
});

const find = () => findAgain(merchants.restart);

function choose(browsed: Browsed): void {
  // The choice has to be set before the restart, since the question for merchants reads it from
  // current.
  current.value = browsed;
  merchants.restart();
}

const Categories = () => (
  <div class="still-screen over-tabs alliance-sort">
    <Head find={find} />
    <Browser />
  </div>
);

function Browser() {
  const found = classify.answer.value;
  // No answer yet and an empty answer differ: the first waits, the second says that there are no
  // categories.
  if (!found) return <Awaited of={classify} name="分类" />;
  if (!found.length) return <Nothing>暂无分类</Nothing>;
  const categories = found.map(({ name, children }) => ({
    label: name,
    children: children.map(({ name }) => ({ label: name })),
  }));
  return (
    <CategoryBrowser categories={categories} current={current} choose={choose} all="全部">
      <Merchants />
    </CategoryBrowser>
  );
}

function Merchants() {
  // Without a position there is no list to show. After a failure the spread puts this page's find
  // in place of the one in here, so that another try goes through findAgain with the restart.
  if (!here.place.value)
    return here.failure.value ? <NoPosition of={{ ...here, find }} /> : <Outlines outline="rows" />;
  return (
    <ListBox
      of={merchants}
      class="merchant-rows"
      outline="rows"
      empty={<p class="none">该类目下暂无商家</p>}
      end="没有更多的商家了"
      row={(merchant) => (
        <MerchantRow
          key={merchant.id}
          of={merchant}
          far="距离商家"
          decimals={1}
          action="查看商家"
          open={() => open('alliance/store', { id: merchant.id })}
        />
      )}
    >
      <img
        class="advert"
        src={`${assetFolder}alliance-ad.svg`}
        alt="附近好店，到店就付"
        width={263}
        height={72}
      />
    </ListBox>
  );
}
