/*
 * Shows a single offer, named by the `id` in the address, with a bar to buy it. The offer is asked
 * for once the page is ready, and its answer goes two ways: to the texts for sharing, and to
 * `Details`, which draws a waiting state until then. The kind of product chooses a layout, that
 * is, how pictures and body are drawn. Three of the bodies go through `Parts`, which sorts the
 * details into cards; the fourth shows the offer's own markup.
 */
import type { ComponentChildren } from 'preact';
import { $_GET, decoded, inYuan, keyIn, ready, set_header, show } from 'shell';
import { Price } from '../ui/goods/price';
import { keepPlace } from '../ui/lists/place';
import { Carousel } from '../ui/pictures/carousel';
import { Picture } from '../ui/pictures/picture';
import { Markup } from '../ui/texts/markup';
import { Awaited, needed } from '../ui/waiting/needed';
import { addressesIn } from './addresses';
import { open, shareAs } from './alliance';
import { type DetailGroup, type DetailPart, detailParts } from './details';
import { PacketPrice } from './offer-row';
import type { Offer } from './records';
import { findOffer, sharedTitle } from './requests';

const offer = needed(() => findOffer(decoded($_GET.id)));

ready(() => {
  set_header('goodsDetails', '详情');
  show(<Details />);
  keepPlace(document.documentElement);
  offer.ask();
});

// A signal calls its subscriber at once as well, when there is no offer yet, hence the check.
// Until an offer comes, the alliance's general texts are shared.
offer.answer.subscribe((found) => {
  if (!found) return;
  const { title, describe: desc, coverImage: imgUrl, alliancesBusiness } = found;
  shareAs({ title: sharedTitle(title, alliancesBusiness), desc, imgUrl });
});

/**
 * How one kind of offer is drawn. `pictures` may be handed an empty list, and `body` stands
 * between the first card and the buy bar.
 */
interface Layout {
  pictures: (addresses: string[]) => ComponentChildren;
  body: (offer: Offer) => ComponentChildren;
}

/** The slides of several pictures, or the only one. */
const slidesOrOne = (addresses: string[]) => (addresses.length > 1 ? slides(addresses) : first(addresses));

/**
 * Only the first slide is urgent, as the others are not in sight when the page opens.
 */
const slides = (addresses: string[]) => (
  <Carousel label="图片" every={5000}>
    {addresses.map((address, place) => (
      <Picture key={address} src={address} width={351} height={199} isUrgent={!place} />
    ))}
  </Carousel>
);

/**
 * Without any address this is undefined, and nothing is drawn.
 */
const first = ([address]: string[]) => address && <Picture src={address} width={351} height={199} isUrgent />;

/**
 * Keyed by the kind of product; where `keyIn` finds none, `layoutOf` falls back to 1. The bodies
 * are wrapped in functions because their components are constants further down, which do not exist
 * yet when this line runs. `slides` and `first` are named directly and so must stand above.
 */
const layouts: Record<string, Layout> = {
  1: { pictures: slidesOrOne, body: (offer) => <Food of={offer} /> },
  2: { pictures: slides, body: (offer) => <Hotel of={offer} /> },
  3: { pictures: first, body: (offer) => <Amusement of={offer} /> },
  101: { pictures: slidesOrOne, body: (offer) => <Other of={offer} /> },
};

/** What the offer is says itself. An address may name any kind. */
const layoutOf = ({ productType }: Offer) =>
  layouts[keyIn(layouts, String(productType || $_GET.type)) ?? 1] as Layout;

function Details() {
  const found = offer.answer.value;
  if (!found) return <Awaited of={offer} name="商品" />;
  const { alliancesName, title, describe, halfYearSales, images } = found;
  const { pictures, body } = layoutOf(found);
  return (
    <div class="offer-page">
      <section class="offer-card">
        <small>{alliancesName}</small>
        <h2>{title}</h2>
        <p class="offer-about">
          <span>{describe}</span>
          <span>销量 {halfYearSales}</span>
        </p>
        <div class="offer-pictures">{pictures(addressesIn(images))}</div>
      </section>
      {body(found)}
      <BuyBar of={found} />
    </div>
  );
}

/**
 * A price that is not known is NaN: it locks the button, so nobody goes on to pay without one. The
 * comparison with 0 hides a market price of 0 and one of NaN alike. For offer 7 the button opens
 * `alliance/offlinePay.html?id=7&type=3`.
 */
const BuyBar = ({ of: found }: { of: Offer }) => (
  <footer class="foot-bar offer-bar">
    <div>
      <Price amount={found.price} />
      <PacketPrice of={found} />
      {found.marketPrice > 0 && <small>门市价：￥{inYuan(found.marketPrice)}</small>}
    </div>
    <button
      type="button"
      class="button"
      disabled={Number.isNaN(found.price)}
      onClick={() => open('alliance/offlinePay', { id: found.id, type: 3 })}
    >
      立即抢购
    </button>
  </footer>
);

/** What a price is that the mall has not sent. */
const plain = (price: number) => (Number.isNaN(price) ? '--' : price);

/** A card for each part of the details: what the offer holds, what its buyer has to know, and whatever else. */
const Parts = ({
  of: { alliancesProductMains },
  contents,
  notes,
}: {
  of: Offer;
  contents: (part: DetailPart) => ComponentChildren;
  /**
   * Gets every part whose main type is not 1, so a caller that treats type 2 in its own way has to
   * look at `mainType` itself.
   */
  notes: (part: DetailPart) => ComponentChildren;
}) => (
  <>
    {detailParts(alliancesProductMains).map((part) => (
      <section key={part.mainType} class="offer-card">
        {part.mainType === 1 ? contents(part) : notes(part)}
      </section>
    ))}
  </>
);

/**
 * Number and price are shown only for lines with `isPrice` 1; any other line is just its text.
 */
const Food = ({ of: found }: { of: Offer }) => (
  <Parts
    of={found}
    contents={({ groups }) => (
      <>
        {groups.map(({ title, lines }) => (
          <section key={title}>
            <h3 class="group">{title}</h3>
            <ul class="offer-lines">
              {lines.map(({ typeContent, typeNumber, typePrice, isPrice }, place) => (
                <li key={place}>
                  <span>
                    {typeContent}
                    {isPrice === 1 && <small> ({typeNumber} 份) </small>}
                  </span>
                  {isPrice === 1 && <span>￥{plain(typePrice)}</span>}
                </li>
              ))}
            </ul>
          </section>
        ))}
        {found.integral > 0 && (
          <p class="offer-packets">
            抵扣<em>支持{found.integral}红包抵扣</em>
          </p>
        )}
      </>
    )}
    notes={(part) => <Notes of={part} heading="温馨提示" />}
  />
);

/** A single note stands beside its title, or below it, and several under it as a list. */
const Notes = ({
  of: { mainType, groups },
  heading,
  isBelow = false,
}: {
  of: DetailPart;
  /**
   * Stands only above the part of main type 2; parts of other types go without it.
   */
  heading: string;
  /**
   * Changes single notes only. A group of several lines is drawn as a list either way.
   */
  isBelow?: boolean;
}) => (
  <>
    {mainType === 2 && <h3>{heading}</h3>}
    {groups.map((group) =>
      group.lines.length > 1 ? (
        <List key={group.title} of={group} />
      ) : (
        <p key={group.title} class={`offer-note ${isBelow ? 'below' : ''}`}>
          <b>{group.title}</b>
          <span>{group.lines[0]?.typeContent}</span>
        </p>
      ),
    )}
  </>
);

/**
 * Two lines may read the same, so their place serves as the key.
 */
const List = ({ of: { title, lines } }: { of: DetailGroup }) => (
  <section>
    <h3 class="group">{title}</h3>
    <ul class="offer-lines">
      {lines.map(({ typeContent }, place) => (
        <li key={place}>{typeContent}</li>
      ))}
    </ul>
  </section>
);

/**
 * A group with exactly this title is drawn as a paragraph of its first line, while every other
 * group becomes a table of prices.
 */
const moreInformation = '更多信息';

const Amusement = ({ of: found }: { of: Offer }) => (
  <Parts
    of={found}
    contents={({ groups }) =>
      groups.map((group) =>
        group.title === moreInformation ? (
          <p key={group.title} class="offer-more">
            {group.lines[0]?.typeContent}
          </p>
        ) : (
          <Prices key={group.title} of={group} offer={found} />
        ),
      )
    }
    notes={(part) => <Notes of={part} heading="购买须知" isBelow />}
  />
);

/**
 * The last two rows hold the prices of the whole offer and are not summed up from the lines above
 * them.
 */
const Prices = ({ of: { title, lines }, offer }: { of: DetailGroup; offer: Offer }) => (
  <table aria-label={title}>
    <thead>
      <tr>
        <th>名称</th>
        <th>数量</th>
        <th>单价</th>
      </tr>
    </thead>
    <tbody>
      {lines.map(({ typeContent, typeNumber, typePrice }, place) => (
        <tr key={place}>
          <td>{typeContent}</td>
          <td>{typeNumber}份</td>
          <td>{plain(typePrice)}元</td>
        </tr>
      ))}
      <tr>
        <td />
        <td>总价</td>
        <td>{offer.marketPrice}元</td>
      </tr>
      <tr class="group-price">
        <td />
        <td>团购价</td>
        <td>{plain(offer.price)}元</td>
      </tr>
    </tbody>
  </table>
);

/**
 * Its notes are drawn as lists even when a group has a single line, and they have no heading.
 */
const Hotel = ({ of: found }: { of: Offer }) => (
  <Parts
    of={found}
    contents={({ groups }) => (
      <dl>
        {groups.map(({ title, lines }) => (
          <div key={title}>
            <dt>{title}</dt>
            <dd>
              {lines.map(({ typeContent }, place) => (
                <p key={place}>{withFreeMarked(typeContent)}</p>
              ))}
            </dd>
          </div>
        ))}
      </dl>
    )}
    notes={({ groups }) => groups.map((group) => <List key={group.title} of={group} />)}
  />
);

const free = '免费';

/**
 * Splitting takes the word out, so it is put back, emphasized, before each piece but the first.
 * `早餐免费` splits into `早餐` and an empty piece, which gives the plain text and then the marked word.
 * A text without the word stays one plain piece.
 */
const withFreeMarked = (text: string) =>
  text.split(free).map((piece, place) => (
    <span key={place}>
      {place > 0 && <em>{free}</em>}
      {piece}
    </span>
  ));

/**
 * Draws `content` as markup and leaves `alliancesProductMains` aside, unlike the other three
 * bodies.
 */
const Other = ({ of: { content, title } }: { of: Offer }) => (
  <section class="offer-card">
    <h3>商品详情</h3>
    <Markup html={content} pictures={title} />
  </section>
);
