/*
 * Builds the alliance's home page: a tab for each main category, with its banners, its parts and
 * the merchants near the shopper. The categories and the position are asked for side by side; the
 * tabs wait for the first, the merchants' rows for the second. Each category keeps its own paged
 * list in `lists`, and all of these begin anew when the shopper is found again. An effect keeps
 * what is shared in step with the tab in front.
 */
import { effect } from '@preact/signals';
import { drawLayer, Nothing, ready, show, takePending } from 'shell';
import { PagedList, type PagedRows } from '../ui/lists/paged-list';
import { PullDown } from '../ui/lists/pull-down';
import { Tabs } from '../ui/lists/tabs';
import { NoPosition } from '../ui/maps/whereabouts';
import { Carousel } from '../ui/pictures/carousel';
import { Picture } from '../ui/pictures/picture';
import { remembered } from '../ui/remembered';
import { Awaited } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { addressesIn } from './addresses';
import { open, openMerchant, shareAs } from './alliance';
import { categories } from './categories';
import type { CategoryNode } from './category-tree';
import { Foot } from './foot';
import { Head } from './head';
import { findAgain, here } from './here';
import { ewm } from './menu';
import { MerchantRow } from './merchant-row';
import { merchantsNear } from './merchants';
import type { ListedMerchant } from './records';

/** The main category in front. */
const tab = remembered('tab', 0);
/**
 * By category id. A list is made when its category is first drawn and then kept, so a redraw or a
 * return to the tab gets the same one.
 */
const lists = new Map<number, PagedRows<ListedMerchant>>();

ready(() => {
  drawLayer('footer', <Foot current="首页" />);
  show(<Home />);
  categories.ask();
  find();
  // The name is the one that `ewm` gives to `asMember`, so a wish for the payment code that was
  // left pending is taken up here.
  if (takePending()?.name === 'ewm') ewm();
});

const find = () =>
  findAgain(() => {
    // Lists behind other tabs restart too, because their distances were reckoned from the earlier
    // place. At the first find `findAgain` does not call this.
    for (const list of lists.values()) list.restart();
  });

effect(() => {
  const category = categories.answer.value?.[tab.value];
  // Nothing can be named before the categories arrive, or when the remembered tab lies beyond the
  // last of them. The effect runs again when either changes.
  if (!category) return;
  const { name, image } = category;
  shareAs({ title: `商家联盟 - ${name}`, desc: name, imgUrl: image });
});

/**
 * Called at every draw, so it must not make a second list for the same id: that would lose the
 * rows and the page reached.
 */
function listOf({ id }: CategoryNode): PagedRows<ListedMerchant> {
  const list = lists.get(id) ?? merchantsNear(here, () => ({ mainCategor: id }));
  lists.set(id, list);
  return list;
}

const Home = () => (
  <div class="still-screen over-tabs alliance-home">
    <Head find={find} />
    <Categories />
  </div>
);

function Categories() {
  const found = categories.answer.value;
  if (!found) return <Awaited of={categories} name="商家" outline="modules" />;
  if (!found.length) return <Nothing>附近还没有商家</Nothing>;
  // The remembered tab may point past the end if there are fewer categories now; then no page is
  // drawn.
  const page = (place: number) => found[place] && <Category of={found[place]} />;
  return <Tabs names={found.map(({ name }) => name)} current={tab} page={page} />;
}

function Category({ of: category }: { of: CategoryNode }) {
  const banners = addressesIn(category.rotationChart);
  const list = listOf(category);
  // Pulling down reloads this list alone once a place is known. Before that there is no list to
  // reload, so it looks for the position.
  return (
    <PullDown refresh={here.place.value ? list.reload : find}>
      {banners.length > 0 && (
        <div class="banner">
          <Carousel label={category.name} every={5000}>
            {banners.map((address) => (
              <Picture key={address} src={address} width={351} height={138} isUrgent />
            ))}
          </Carousel>
        </div>
      )}
      <Parts of={category} />
      <Merchants of={list} />
    </PullDown>
  );
}

/** How many parts stand in a line: up to five in one, up to ten in two, and five from there on. */
const perLine = (count: number) => (count < 6 ? count : count > 10 ? 5 : Math.ceil(count / 2));

/**
 * With `perLine`, 7 parts stand as 4 and 3, and 12 as 5, 5 and 2. The page behind gets the part's
 * id and, as `fid`, that of the main category.
 */
function Parts({ of: { id: fid, children } }: { of: CategoryNode }) {
  if (!children.length) return null;
  return (
    <ul class="parts" style={{ gridTemplateColumns: `repeat(${perLine(children.length)}, 1fr)` }}>
      {children.map(({ id, name, image }) => (
        <li key={id}>
          <button type="button" onClick={() => open('alliance/classify', { id, fid })}>
            <i>
              <Picture src={image} width={28} height={28} />
            </i>
            <span class="one-line">{name}</span>
          </button>
        </li>
      ))}
    </ul>
  );
}

function Merchants({ of: list }: { of: PagedRows<ListedMerchant> }) {
  // The list is not drawn without a place, for its requests carry the coordinates. `NoPosition`
  // gets this page's `find` in place of the one in `here`, so trying again takes the same path as
  // the head.
  if (!here.place.value)
    return here.failure.value ? <NoPosition of={{ ...here, find }} /> : <Outlines outline="rows" />;
  return (
    <PagedList
      of={list}
      class="merchant-rows"
      outline="rows"
      empty="附近没有该类目下的商家"
      end="没有更多的商家了"
      row={(merchant) => (
        <MerchantRow key={merchant.id} of={merchant} open={() => openMerchant(merchant.id)} />
      )}
    />
  );
}
