import type { FlashSaleProduct } from '../goods/goods';

/** A part of a page as the operator has arranged it. What its `content` holds depends on its kind, `mould_id`. */
export interface PageModule {
  id: number;
  mould_id: number;
  title: string;
  content: string;
}

const itemFields = [
  'url',
  'pic',
  'title',
  'subtitle',
  'subpic',
  'subpic1',
  'signType',
  'showtitle',
  'textalign',
  'display',
  'ratio',
  'inputMargin',
  'toMiniPro',
] as const;

export const isOfKind = (kind: number) => (module: PageModule) => Number(module.mould_id) === kind;

/** A picture or a text that leads somewhere. What the operator has left out is empty. */
export type LinkItem = Record<(typeof itemFields)[number], string>;

type Fields = Record<string, unknown>;

/** The list that a text holds; none when it cannot be read, so that a spoilt module takes no other with it. */
export function readList(text: unknown): unknown[] {
  if (Array.isArray(text)) return text;
  try {
    const list = JSON.parse(String(text));
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

/** The same for a list of records, without what is none. */
export const readRecords = <T>(text: unknown) => readList(text).filter(isFields) as T[];

/** The link items of each element of a module's content. */
export function readItems(content: string): LinkItem[][] {
  return readList(content)
    .map((element) => (Array.isArray(element) ? element : [element]).filter(isFields).map(readItem))
    .filter((items) => items.length);
}

function readItem(fields: Fields): LinkItem {
  return Object.fromEntries(itemFields.map((name) => [name, String(fields[name] ?? '')])) as LinkItem;
}

/** The only element of the modules that have one with fields of its own. */
export function readFields(content: string): Fields | undefined {
  const [first] = readList(content);
  return isFields(first) && !Array.isArray(first) ? first : undefined;
}

/** A product that the operator chose, with the picture for this module and the cover that it had at the time. */
export interface ChosenProduct {
  id: number;
  coverImage?: string;
  product_cover_image?: string;
}

export const readChosen = (fields: Fields) => readRecords<ChosenProduct>(fields.chooseProduct);

/** A product with the picture that the operator chose for it, if he did. */
export interface ShownProduct extends FlashSaleProduct {
  coverImage?: string;
}

/** The products in the order in which they were chosen; as the mall sent them where none were. */
export function inChosenOrder(products: FlashSaleProduct[], chosen: ChosenProduct[]): ShownProduct[] {
  if (!chosen.length) return products;
  return chosen.flatMap(({ id, coverImage, product_cover_image }) =>
    products
      .filter((product) => Number(product.id) === Number(id))
      .map((product) => {
        const isOwnPicture = coverImage && coverImage !== product_cover_image;
        return { ...product, coverImage: isOwnPicture ? coverImage : product.product_cover_image };
      }),
  );
}

const colour = /^(#[\da-f]{3,8}|[a-z]+|(rgb|hsl)a?\([\d\s.,%/]+\))$/i;
const picture = /^url\(\s*(["']?)((?:https?:)?\/\/[^"'()\s\\]+)\1\s*\)((?:\s+(?:[a-z-]+|\d+%|\/))*)$/i;

/**
 * The page's background, which an advert carries behind the word "banner" in its title: a colour, or a picture with
 * how it lies.
 */
export function readBackground(title: string): string | undefined {
  const value = title.split('banner')[1]?.trim();
  return value && (colour.test(value) || picture.test(value)) ? value : undefined;
}

/**
 * The modules of one column as they are drawn: icons join the first grid of icons, wherever else they stand.
 */
export function withOneIconGrid(modules: PageModule[]): PageModule[] {
  const grids = modules.filter(isOfKind(17));
  if (grids.length < 2) return modules;
  const content = JSON.stringify(grids.flatMap((grid) => readList(grid.content)));
  return modules
    .filter((module) => !grids.includes(module) || module === grids[0])
    .map((module) => (module === grids[0] ? { ...module, content } : module));
}

/** The modules up to and including the waterfall of goods of this number; all of them where there are fewer. */
export function upToWaterfall(modules: PageModule[], number: number): PageModule[] {
  const last = modules.filter(isOfKind(15))[number - 1];
  return last ? modules.slice(0, modules.indexOf(last) + 1) : modules;
}
