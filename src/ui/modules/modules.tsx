import './modules.css';
import { useMemo } from 'preact/hooks';
import { createMargin, get_imageView, Part, return_newsrc, toAdPage } from 'shell';
import { Carousel } from '../pictures/carousel';
import { InTurn } from '../waiting/later';
import { Missing, type Needed } from '../waiting/needed';
import { Outlines } from '../waiting/outlines';
import { News, Ticker } from './articles';
import { type LinkItem, type PageModule, readItems } from './content';
import { LinkLayout } from './link-layouts';
import { changeUrl } from './links';
import {
  type Form,
  flashSale,
  listFlows,
  ProductList,
  ProductsByRatio,
  seckill,
  strip,
  waterfalls,
} from './product-lists';
import { Labels, TextLinks } from './short-links';
import { leadsSomewhere, Shot, Target, Turn } from './target';

/**
 * Where modules stand: in a column of the home page, or on a page that has modules of its own. The operator numbers
 * the strip of goods differently for each, and slides, icons and headlines are for the home page only.
 */
export type Place = 'home' | 'page';

/** How lists of goods look among the modules. */
export interface ModuleLook {
  strip: Form;
  listFlows: Form[];
  waterfalls: Form[];
  flashSale: Form;
  seckill: Form;
  /** The pictures of all modules come at once, also of those that one sees later. */
  isAtOnce?: true;
}

const usual: ModuleLook = { strip, listFlows, waterfalls, flashSale, seckill };

/** The modules, or what stands for them while they are on their way and when they have not come. */
export function Modules({
  list,
  of,
  place,
  look = usual,
  done,
}: {
  list: PageModule[] | null;
  /** What they come from. */
  of: Needed<PageModule[]>;
  place: Place;
  look?: ModuleLook;
  /** Called when all of them are drawn. */
  done?: () => void;
}) {
  if (!list) return of.isMissing.value ? <Missing of={of} /> : <Outlines outline="modules" />;
  return (
    <div class="modules">
      <InTurn first={3} done={done}>
        {list.map((module, position) => (
          <Turn.Provider
            key={module.id}
            value={position ? (position < 3 || look.isAtOnce ? 'soon' : 'later') : 'first'}
          >
            <Block module={module} place={place} look={look} />
          </Turn.Provider>
        ))}
      </InTurn>
    </div>
  );
}

/** Its content is drawn once, and not again with every batch that follows. */
function Block({
  module: { mould_id, content },
  ...where
}: {
  module: PageModule;
  place: Place;
  look: ModuleLook;
}) {
  const drawn = useMemo(() => <Module kind={mould_id} content={content} {...where} />, [content]);
  return (
    <div class="module" data-kind={mould_id}>
      <Part>{drawn}</Part>
    </div>
  );
}

function Module({
  kind,
  content,
  place,
  look,
}: {
  kind: number;
  content: string;
  place: Place;
  look: ModuleLook;
}) {
  const isHome = place === 'home';
  switch (Number(kind)) {
    case isHome ? 6 : 1:
      return <ProductList content={content} form={look.strip} />;
    case 14:
      return <ProductsByRatio content={content} forms={look.listFlows} />;
    case 15:
      return <ProductsByRatio content={content} forms={look.waterfalls} />;
    case 16:
      return isHome ? <Slides content={content} /> : null;
    case 17:
      return isHome ? <Icons content={content} /> : null;
    case 18:
      return isHome ? <Ticker content={content} /> : null;
    case 19:
      return <TitleBar content={content} />;
    case 20:
      return <Adverts content={content} hasMargins={isHome} />;
    case 21:
      return <div class="spacer" />;
    case 24:
      return <ProductList content={content} form={look.flashSale} />;
    case 25:
      return <TextLinks content={content} />;
    case 27:
      return <Labels content={content} />;
    case 30:
      return <News content={content} />;
    case 31:
      return <ProductList content={content} form={look.seckill} />;
    default:
      return <LinkLayout kind={kind} content={content} />;
  }
}

function Slides({ content }: { content: string }) {
  const slides = readItems(content).flatMap(([item]) => item ?? []);
  if (!slides.length) return null;
  return (
    <div class="slides-module">
      <Carousel label="活动">
        {slides.map((item, place) => (
          <Target key={place} item={item}>
            <Shot src={item.pic} alt={item.title} isFirst={!place} />
          </Target>
        ))}
      </Carousel>
    </div>
  );
}

function Icons({ content }: { content: string }) {
  const icons = readItems(content).flatMap(([item]) => item ?? []);
  if (!icons.length) return null;
  return (
    <div class="icons">
      {icons.map((item, place) => (
        <Target key={place} item={item}>
          <img src={get_imageView(return_newsrc(item.pic), 1, 49, 49)} alt="" width="49" height="49" />
          {item.title}
        </Target>
      ))}
    </div>
  );
}

function TitleBar({ content }: { content: string }) {
  const [[item] = []] = readItems(content);
  if (!item) return null;
  if (item.display === 'image') {
    const isNatural = item.ratio === '2';
    return (
      <Target item={item} class={`title-picture${isNatural ? ' natural' : ''}`}>
        <span style={marginsOf(item) ?? (isNatural ? roomAround : undefined)}>
          <Shot src={item.pic} alt={item.title} />
        </span>
      </Target>
    );
  }
  const isLeft = item.textalign === 'left';
  return (
    <h2 class={`module-title${isLeft ? ' left' : ''}`}>
      <Target item={item}>
        <span>{item.title}</span>
        {isLeft && leadsSomewhere(item) && <small class="go">更多</small>}
      </Target>
    </h2>
  );
}

/** For a whole picture as a title, where the operator has not said how much. */
const roomAround = { marginTop: '0.35rem', marginBottom: '0.34rem' };

const marginsOf = ({ inputMargin }: LinkItem) => (inputMargin ? createMargin(inputMargin) : undefined);

function Adverts({ content, hasMargins }: { content: string; hasMargins: boolean }) {
  const [adverts = []] = readItems(content);
  return (
    <>
      {adverts.map((advert, place) => {
        const look = { class: 'target', style: hasMargins ? marginsOf(advert) : undefined };
        const picture = (
          <Shot class="advert" src={advert.pic} alt={advert.title.split('banner')[0] || '活动'} />
        );
        return leadsSomewhere(advert) ? (
          <button
            key={place}
            type="button"
            {...look}
            data-url={changeUrl(advert.url)}
            data-tominipro={advert.toMiniPro}
            onClick={(event) => toAdPage(event.currentTarget)}
          >
            {picture}
          </button>
        ) : (
          <div key={place} {...look}>
            {picture}
          </div>
        );
      })}
    </>
  );
}
