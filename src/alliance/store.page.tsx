/*
 * Shows one merchant: pictures, facts, and three tabs with offers, products and reviews. The
 * merchant is asked for first, and his answer sets off sharing, the hot offers and the first
 * reviews. The shown tab, the count of reviews and the scroll position of the title bar are
 * signals, so the parts that read them redraw by themselves. The tabs scroll with the page as a
 * whole, which is why each one's position is noted when it is left and restored after the next one
 * is drawn.
 */
import '../ui/lists/tab-strip.css';
import { signal } from '@preact/signals';
import { useLayoutEffect, useRef } from 'preact/hooks';
import {
  $_GET,
  askRecord,
  askWhole,
  asList,
  BackButton,
  decoded,
  get_datetime,
  ready,
  show,
  stored,
} from 'shell';
import { byPage, PagedList, pagedRows } from '../ui/lists/paged-list';
import { Author, type Authored } from '../ui/pictures/author';
import { Carousel } from '../ui/pictures/carousel';
import { type CommentMedia, Media } from '../ui/pictures/comment-media';
import { LineIcon } from '../ui/pictures/line-icon';
import { Picture } from '../ui/pictures/picture';
import { Thumbnail } from '../ui/pictures/thumbnail';
import { remembered } from '../ui/remembered';
import { Markup } from '../ui/texts/markup';
import { Awaited, Missing, needed } from '../ui/waiting/needed';
import { Outlines } from '../ui/waiting/outlines';
import { addressesIn } from './addresses';
import { open, shareAs } from './alliance';
import { hereAsBefore as here } from './here';
import { merchantsNear } from './merchants';
import { OfferRow } from './offer-row';
import type { ListedOffer, Merchant } from './records';
import { addressOf, findMerchant, sharedTitle } from './requests';

/**
 * Stays text, as the address gives it; a numeric id from the mall has to be turned into text
 * before it is compared with this one.
 */
const id = decoded($_GET.id);

const merchant = needed(() => findMerchant(id));

/**
 * Shared by the hot offers and the full list of products, so both ask about the same merchant
 * under the same conditions.
 */
const offers = { alliancesId: id, grounding: 1 };
const hot = needed(async () => {
  const first = { ...offers, page: 1, perpage: 10 };
  const { records } = await askRecord<{ records: ListedOffer[] }>('alliancesProduct/select', first);
  // Ten are asked for, but only the first three are kept, in the order in which the mall sends
  // them.
  return asList<ListedOffer>(records).slice(0, 3);
});
const products = pagedRows(byPage<ListedOffer>('alliancesProduct/select', () => offers));

/**
 * Leaves out video because these reviews have none to show; Reviews passes null for it when it
 * hands one to Media.
 */
interface Review extends Authored, Omit<CommentMedia, 'video'> {
  id: number;
  create_time: number;
  comment_points: number;
  comment_content: string;
}

/** How many reviews there are in all, once the mall has said so. */
const reviewCount = signal<number | undefined>(undefined);
const reviews = pagedRows<Review>(async (x, y) => {
  const question = { product_id: id, obj_type: 3, x, y };
  const { data, total = 0 } = await askWhole('productshow/find_comment', question);
  // Set anew with each answer, so the number on the tab follows the latest total. An answer
  // without one counts as 0, whereas undefined, before any answer, keeps the number off the tab.
  reviewCount.value = Number(total);
  return asList(data);
});

/** Others of the same kind around here. */
const others = merchantsNear(
  here,
  () => ({ mainCategor: merchant.answer.value?.mainCategor }),
  (rows) => rows.filter((row) => String(row.id) !== id),
);

/** The tab in front. Of another merchant it is the one that the shopper has looked at last. */
const tab = remembered('tab', Number(stored.text('initialSlide')) || 0);
tab.subscribe((place) => void stored.set('initialSlide', String(place)));

/** How much of the title bar is there: it lies over the pictures, and turns white as they scroll away. */
const seen = signal(0);

// The position and the merchant are asked for side by side, as neither waits for the other. Hot
// offers and reviews are not asked for here: they follow once the merchant is found.
ready(() => {
  window.addEventListener('scroll', followScroll, { passive: true });
  show(<Store />);
  here.find();
  merchant.ask();
});

merchant.answer.subscribe((found) => {
  // As long as there is no merchant there is nothing to share, and his offers and reviews are not
  // asked for either.
  if (!found) return;
  const { alliancesName, alliancesDescribe: desc, logo: imgUrl } = found;
  shareAs({ title: sharedTitle(alliancesName, found), desc, imgUrl });
  hot.ask();
  // The tab says how many there are before anybody opens it.
  reviews.next();
});

function followScroll(): void {
  const pictures = document.querySelector('.merchant-pictures')?.clientHeight ?? 0;
  // Goes from 0 to 1 while the pictures scroll away: at a height of 170, a scroll of 85 gives 0.5.
  // Some browsers report a negative scroll when the page is pulled past its top, hence the lower
  // bound. Without pictures the height is 0, and dividing by 1 instead avoids NaN.
  seen.value = Math.min(1, Math.max(0, window.scrollY) / (pictures || 1));
}

function Store() {
  const found = merchant.answer.value;
  return (
    <>
      <header
        class={`merchant-bar ${seen.value < 0.5 && found ? '' : 'white'}`}
        style={{ '--seen': found ? seen.value : 1 }}
      >
        <BackButton always />
        {found && <h1 class="one-line">{found.alliancesName}</h1>}
      </header>
      {found ? <Whole of={found} /> : <Awaited of={merchant} name="商家" />}
    </>
  );
}

/**
 * Only the first picture is urgent, as the others come into view later. The wrapper's class is
 * also what followScroll measures.
 */
const Whole = ({ of: found }: { of: Merchant }) => (
  <div class="merchant">
    <div class="merchant-pictures">
      <Carousel label="商家图片" every={5000}>
        {addressesIn(found.rotaryImage).map((address, place) => (
          <Picture key={address} src={address} width={375} height={170} isUrgent={!place} />
        ))}
      </Carousel>
    </div>
    <Facts of={found} />
    <Tabs of={found} />
  </div>
);

/**
 * The rows for telephone and address drop out when their text is empty. The address is joined from
 * its parts, so it is empty only if all of them are.
 */
function Facts({ of: found }: { of: Merchant }) {
  const { alliancesName, contactsPhone, anglex: lng, angley: lat } = found;
  const adr = addressOf(found);
  return (
    <section class="merchant-facts">
      <div>
        <h2>{alliancesName}</h2>
        <button type="button" onClick={() => open('alliance/location', { lng, lat, adr })}>
          <LineIcon path="M12 21s7-6 7-11a7 7 0 0 0-14 0c0 5 7 11 7 11zM12 12.500a2.500 2.500 0 1 0 0-5 2.500 2.500 0 0 0 0 5z" />
          定位
        </button>
      </div>
      {contactsPhone && (
        <div>
          <span>商家电话</span>
          <a href={`tel:${contactsPhone}`}>
            <LineIcon path="M5 4h4l2 5-2.500 1.500a11 11 0 0 0 5 5L15 13l5 2v4a1 1 0 0 1-1 1A15 15 0 0 1 4 5a1 1 0 0 1 1-1z" />
            联系商家
          </a>
        </div>
      )}
      {adr && (
        <div>
          <span>商家地址</span>
          {adr}
        </div>
      )}
    </section>
  );
}

const topay = () => open('alliance/offlinePay', { id, type: 2 });

/** The page scrolls as one. Each tab has its own place in it, as soon as the strip has come to the top. */
function Tabs({ of: found }: { of: Merchant }) {
  const box = useRef<HTMLDivElement>(null);
  // Scroll positions by number of tab. A ref holds them because noting one must not cause a
  // redraw.
  const tops = useRef<Record<number, number>>({});
  const finger = useRef<Touch | undefined>(undefined);
  const current = tab.value;

  /** How far the page is scrolled when the strip stands below the title bar. */
  const whenPinned = () => {
    const bar = document.querySelector('.merchant-bar')?.clientHeight ?? 0;
    // Scroll plus the strip's distance from the top of the window gives its place in the page,
    // less the bar that covers it: 300 + 250 - 44 = 506. Rounding up keeps the strip from stopping
    // a fraction of a pixel short.
    return Math.ceil(window.scrollY + (box.current?.getBoundingClientRect().top ?? 0) - bar);
  };
  const turnTo = (place: number) => {
    // A swipe past either end arrives as -1 or 3 and is dropped here, as is a tap on the tab
    // already in front.
    if (place < 0 || place >= names.length || place === tab.value) return;
    // Has to be noted before the tab changes: the new content may be shorter, and the browser
    // would then have moved the scroll already.
    tops.current[tab.value] = window.scrollY;
    tab.value = place;
  };
  const last = useRef(current);
  // Runs when the new tab is in the document but not yet painted, so no jump is seen. The
  // comparison with last skips the first run, and opening the page scrolls nothing.
  useLayoutEffect(() => {
    if (last.current === current) return;
    last.current = current;
    const least = whenPinned();
    // While the strip is still below the bar, the page stays where it is. Otherwise the tab gets
    // its old place back, but no higher than the pinned strip: with 506 as the least, 900 stays
    // 900, while 200 or a tab not yet visited gives 506.
    if (window.scrollY >= least) window.scrollTo(0, Math.max(tops.current[current] ?? 0, least));
  }, [current]);

  const names = ['爆款', '消费', '评论'];
  return (
    <div class="merchant-tabs" ref={box}>
      <nav aria-label="栏目">
        {names.map((name, place) => (
          <button
            key={name}
            type="button"
            class="tab"
            aria-current={place === current ? 'true' : undefined}
            onClick={() => turnTo(place)}
          >
            {name}
            {place === 2 && reviewCount.value !== undefined && <small> ({reviewCount.value}) </small>}
          </button>
        ))}
        <button
          type="button"
          class={`button ${current ? 'away' : ''}`}
          disabled={current > 0}
          onClick={topay}
        >
          买单
        </button>
      </nav>
      <div
        class="merchant-tab"
        onTouchStart={({ touches }) => {
          // A second finger clears the start, so zooming with two fingers does not end as a swipe.
          finger.current = touches.length === 1 ? touches[0] : undefined;
        }}
        onTouchEnd={({ changedTouches: [touch] }) => {
          const start = finger.current;
          if (!start || !touch) return;
          const [x, y] = [touch.clientX - start.clientX, touch.clientY - start.clientY];
          // Counts as a swipe only beyond 60 pixels and when more than twice as wide as high. 80
          // to the left and 30 down passes; the sign is -1, so the next tab comes. With 50 down it
          // remains scrolling.
          if (Math.abs(x) > 60 && Math.abs(x) > 2 * Math.abs(y)) turnTo(current - Math.sign(x));
        }}
      >
        {current === 0 ? <Best of={found} /> : current === 1 ? <Products /> : <Reviews />}
      </div>
    </div>
  );
}

const Best = ({ of: { details } }: { of: Merchant }) => (
  <>
    <Hot />
    {details && (
      <section class="merchant-card">
        <h3>商家详情</h3>
        <Markup html={withoutGaps(details)} />
      </section>
    )}
    <section class="merchant-card">
      <h3>附近商家</h3>
      <Others />
    </section>
  </>
);

/** The office's editor leaves an empty paragraph and an empty division before what has been written. */
const withoutGaps = (markup: string) =>
  markup.replace(/<p[^>]*>\s*<br ?\/?>\s*<\/p>/i, '').replace(/<div[^>]*>\s*<br ?\/?>\s*<\/div>/i, '');

function Hot() {
  const found = hot.answer.value;
  // An empty list is still an answer and gets its own text below; only a missing one leads to the
  // outlines or to the notice of failure.
  if (!found) return hot.isMissing.value ? <Missing of={hot} /> : <Outlines outline="rows" />;
  if (!found.length) return <p class="merchant-end">暂无爆款产品</p>;
  return (
    <ul class="offer-rows">
      {found.map((offer) => (
        <OfferRow key={offer.id} of={offer} />
      ))}
    </ul>
  );
}

function Others() {
  // The neighbours depend on the shopper's position, not on the merchant's. Until it is known,
  // outlines stand here, or after a failure a button that looks for it again.
  if (!here.place.value)
    return here.failure.value ? (
      <div class="missing">
        <p>没有找到您的位置</p>
        <button type="button" class="button soft" onClick={here.find}>
          重新定位
        </button>
      </div>
    ) : (
      <Outlines outline="rows" />
    );
  return (
    <PagedList
      of={others}
      class="merchant-tiles"
      outline="rows"
      empty={<p class="merchant-end">附近没有更多的商家</p>}
      end="没有更多的商家了"
      row={({ id, logo, alliancesName }) => (
        <li key={id}>
          <button type="button" onClick={() => open('alliance/store', { id })}>
            <Thumbnail src={logo} size={44} />
            <span>
              <b class="one-line">{alliancesName}</b>
              消费即返红包，抵扣现金支付
            </span>
          </button>
        </li>
      )}
    />
  );
}

const Products = () => (
  <PagedList
    of={products}
    class="offer-rows"
    outline="rows"
    empty={<p class="merchant-end">该商家还没有商品</p>}
    end="没有更多的商品了"
    row={(offer) => <OfferRow key={offer.id} of={offer} />}
  />
);

const Reviews = () => (
  <PagedList
    of={reviews}
    class="merchant-reviews"
    outline="rows"
    empty={<p class="merchant-end">该商家还没有评论信息</p>}
    end="没有更多的评论"
    row={(review) => (
      <li key={review.id} class="merchant-card">
        <header>
          <Author of={review} size={36} />
          <time>{get_datetime(review.create_time, '.').date1}</time>
          <Stars points={Number(review.comment_points)} />
        </header>
        <p>{review.comment_content}</p>
        <Media of={{ ...review, video: null }} />
      </li>
    )}
  />
);

/**
 * Each point fills a fifth of the five stars: 4 points give 80%. The label says the same to those
 * who cannot see them.
 */
const Stars = ({ points }: { points: number }) => (
  <span class="star-bar" role="img" aria-label={`${points} 星`} style={{ '--full': `${points * 20}%` }}>
    ★★★★★
  </span>
);
