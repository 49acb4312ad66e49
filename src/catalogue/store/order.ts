/** How the goods of a merchant's shop are sorted: as they stand (1), by sales (2), price (3) or rating (4). */
export interface ShopOrder {
  sort_type: number;
  /** The direction in which prices were sorted last. */
  price_sort: 'default' | 'asc' | 'desc';
}

/** The order after a tap: prices begin in the direction that they had last, and turn with each further tap. */
export function sortedBy(sort_type: number, { sort_type: earlier, price_sort }: ShopOrder): ShopOrder {
  if (sort_type !== 3) return { sort_type, price_sort };
  const turned = price_sort === 'asc' ? 'desc' : 'asc';
  return { sort_type, price_sort: earlier === 3 || price_sort === 'default' ? turned : price_sort };
}
