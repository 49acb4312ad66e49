/*
 * Draws links from a content string in two layouts: readItems parses it into rows of items, which
 * are flattened into one row of labels or cut into pages of text links, and Target handles the
 * tap.
 */
import './short-links.css';
import { Carousel } from '../pictures/carousel';
import { type LinkItem, readItems } from './content';
import { Target } from './target';

/** All labels of the content in one row. */
export function Labels({ content }: { content: string }) {
  const labels = readItems(content).flat();
  return labels.length ? (
    <div class="labels">
      {labels.map((item, place) => (
        <Target key={place} item={item}>
          {item.pic && <img src={item.pic} alt="" />}
          {item.title}
        </Target>
      ))}
    </div>
  ) : null;
}

const signs: Record<string, string | undefined> = { 1: '新', 2: '热' };

/** Two short texts a row and three rows a page. */
export function TextLinks({ content }: { content: string }) {
  // Takes only the first item of each row; an empty row yields undefined, which turns into [] and
  // drops out.
  const entries = readItems(content).flatMap(([item]) => item ?? []);
  const pages: LinkItem[][] = [];
  // Seven entries make two pages, of six and one; up to six make one, which needs no carousel.
  for (let start = 0; start < entries.length; start += 6) pages.push(entries.slice(start, start + 6));
  const drawn = pages.map((page, place) => (
    <div key={place} class="text-links">
      {page.map((item, position) => (
        <Target key={position} item={item}>
          <span>{item.title}</span>
          {signs[item.signType] && <i>{signs[item.signType]}</i>}
        </Target>
      ))}
    </div>
  ));
  if (pages.length < 2) return <div class="text-pages">{drawn}</div>;
  return (
    <div class="text-pages">
      <Carousel endless={false} every={0} label="快捷入口">
        {drawn}
      </Carousel>
    </div>
  );
}
