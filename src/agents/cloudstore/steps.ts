/** How many pieces one begins with: the mall supplies five at least. */
export const first = { purchase: 5, retail: 1 };

/** The next number of pieces above, or below, when `least` of them are the first. */
export const above = (number: number, least: number) => (number ? number + 1 : least);
export const below = (number: number, least: number) => (number > least ? number - 1 : 0);
