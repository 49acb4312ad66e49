import { isSigned } from './signature';

/** Where a page may take newer code from, and what the list of digests there has to carry to count as this package's. */
export interface Content {
  origin: string;
  key: string;
  tenant: string;
  edition: number;
  /** When this package was made, in ms. */
  built: number;
}

/** The code of one release, signed by the mall. */
export interface SignedList {
  tenant: string;
  edition: number;
  built: number;
  /** The digests of its files, by path. */
  files: Record<string, string>;
}

/** What the origin has is signed by somebody else, or for another tenant or edition. */
export class ForeignList extends Error {}

/** Rejects a list that isn't this package's own, and one older than this package or than what has already run here. */
export async function readSignedList(text: string, own: Content): Promise<SignedList> {
  const end = text.indexOf('\n');
  const body = text.slice(end + 1);
  const isGenuine = await isSigned(own.key, text.slice(0, end), new TextEncoder().encode(body)).catch(
    () => false,
  );
  const list: SignedList | undefined = isGenuine ? JSON.parse(body) : undefined;
  if (list?.tenant !== own.tenant || list.edition !== own.edition) throw new ForeignList();
  if (list.built < Math.max(own.built, newestRun())) throw new Error('an older release');
  return list;
}

/** Else whoever holds the site could bring back a fault that is mended. */
function newestRun(): number {
  try {
    return Number(localStorage.getItem('newestRun')) || 0;
  } catch {
    return 0;
  }
}

export function noteRun({ built }: SignedList): void {
  try {
    localStorage.setItem('newestRun', String(Math.max(built, newestRun())));
  } catch {
    // Then this package's own age has to do.
  }
}
