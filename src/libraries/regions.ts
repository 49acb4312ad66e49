import table from 'china-area-data/data.json';

/**
 * The country's administrative divisions: the children of every code, `{ code: name }`. "86" holds the provinces, a
 * province its cities, a city its districts.
 */
export const regions: Record<string, Record<string, string> | undefined> = table;
