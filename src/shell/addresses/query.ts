export type Query = Record<string, string | undefined>;

/**
 * The parameters of an address, as every page reads them: nothing is decoded, a second "?" ends the query, a later
 * parameter of the same name wins, and "#" ends a value.
 */
export function parseQuery(address: string): Query {
  const query: Query = {};
  const text = address.split('?')[1];
  if (text === undefined) return query;
  for (const piece of text.split('&')) {
    const [name = '', value = ''] = piece.split('=');
    query[name] = value.split('#')[0];
  }
  return query;
}

/** The key of a table that an address names, if it is one: `constructor` is in every object, but no key of any. */
export const keyIn = <Table extends object>(table: Table, name: string | undefined) =>
  Object.keys(table).find((key) => key === name) as keyof Table | undefined;

/** The text of a parameter; one that is not encoded as it should be stays as it is. */
export function decoded(parameter = ''): string {
  try {
    return decodeURIComponent(parameter);
  } catch {
    return parameter;
  }
}
