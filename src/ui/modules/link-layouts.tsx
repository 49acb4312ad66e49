/*
 * Draws the module kinds that are nothing but pictures and texts with links. A table gives the
 * parts of each panel by kind; the content gives the items, which are matched to the panels by
 * position. Each panel then leads to one place as a whole, or to two places by halves, depending
 * on its item's `url`.
 */
import './link-layouts.css';
import { type LinkItem, readItems } from './content';
import { goPlateUrl, Shot, Target } from './target';

type Part = 'title' | 'subtitle' | 'pic' | 'subpic' | 'subpic1';

const picture: Part[] = ['pic'];
const plain: Part[] = ['title', 'pic'];
const full: Part[] = ['title', 'subtitle', 'pic'];
const pair: Part[] = ['title', 'subtitle', 'pic', 'subpic'];
const trio: Part[] = ['title', 'subtitle', 'pic', 'subpic', 'subpic1'];

/**
 * What each panel of a layout shows, in order; a single entry holds for as many panels as there are. Where the panels
 * stand is said by the style `layout-<mould_id>`.
 */
const layouts: Record<number, Part[][] | undefined> = {
  5: [picture, picture, picture],
  7: [pair, plain, plain],
  8: [trio, trio],
  9: [plain, plain, pair],
  10: [plain],
  11: [plain],
  12: [pair, pair],
  13: [full, full, full, full],
  22: [full, full, full, full],
  26: [picture, picture, picture, picture],
  28: [picture],
  29: [picture],
};

/** Pictures and texts that lead somewhere, one block for each element of the content. Other kinds draw nothing. */
export function LinkLayout({ kind, content }: { kind: number; content: string }) {
  // Kind 7 has three panels: a fourth item is cut off, and two items draw two panels. Kind 10 has
  // a single entry, so five items draw five panels, all with its parts.
  const panels = layouts[kind];
  if (!panels) return null;
  return (
    <>
      {readItems(content).map((items, place) => (
        <div key={place} class={`layout layout-${kind}`}>
          {(panels.length > 1 ? items.slice(0, panels.length) : items).map((item, position) => (
            <Panel key={position} item={item} parts={panels[position] ?? panels[0] ?? plain} />
          ))}
        </div>
      ))}
    </>
  );
}

function Panel({ item, parts }: { item: LinkItem; parts: Part[] }) {
  const has = (part: Part) => parts.includes(part);
  // Counts the places for pictures, not the pictures sent: `trio` leaves three, so the class is
  // `of-3` even if one is empty.
  const pictures = parts.filter((part) => part !== 'title' && part !== 'subtitle');
  // Items hold texts only, so a number 0 arrives here as "0". An absent `showtitle` is empty and
  // leaves the title visible.
  const showsTitle = has('title') && item.title && item.showtitle !== '0';
  // The title serves as the main picture's alternative text only where it isn't written beside it,
  // so that it is not read out twice.
  const content = (
    <>
      {showsTitle && <b style={{ textAlign: alignment(item.textalign) }}>{item.title}</b>}
      {has('subtitle') && item.subtitle && <small>{item.subtitle}</small>}
      <span class={`pictures of-${pictures.length}${has('title') ? '' : ' bare'}`}>
        {pictures.map((part) => (
          <Shot key={part} src={item[part]} alt={showsTitle || part !== 'pic' ? '' : item.title} />
        ))}
      </span>
    </>
  );
  // "a;b" gives two halves. "a;" does too, since its right side is empty but not undefined; a
  // `url` without a semicolon makes the whole panel one target.
  const [left = '', right] = item.url.split(';');
  if (right === undefined) {
    return (
      <Target item={item} class="panel">
        {content}
      </Target>
    );
  }
  // The buttons stand beside the content and hold none of it, so their labels alone name them.
  return (
    <div class="panel">
      {content}
      <button
        type="button"
        class="half"
        aria-label={`${item.title}（左）`}
        onClick={() => goPlateUrl(left)}
      />
      <button
        type="button"
        class="half"
        aria-label={`${item.title}（右）`}
        onClick={() => goPlateUrl(right)}
      />
    </div>
  );
}

/**
 * Other values, also the empty one, give undefined, which sets no alignment on the title.
 */
const alignment = (value: string) => (/^(left|right|center)$/.test(value) ? value : undefined);
