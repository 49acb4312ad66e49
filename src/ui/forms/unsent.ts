import { pageAddress, passing, stored, whenCutShort } from 'shell';
import type { Unsent } from '../../stored';
import { beginningOf } from '../remembered';
import { keepFiles, takeFiles } from './unsent-files';
import type { Uploads } from './uploads';

type Files = Pick<Uploads, 'kept' | 'giveBack'>;
/** Signals with texts, or with whatever else can be written as JSON. */
type Fields = Record<string, { value: unknown }>;

/**
 * Keeps what a member has typed into a form while he has to sign in again: it is there when he is back, once, and for
 * nobody else. One line does it, as soon as the fields hold what they begin with:
 *
 *     keepUnsent({ consignee_name, phone, region });
 *     keepUnsent({ fullname }, { secret: { idcard }, files: { pictures }, of: order_number });
 *
 * The numbers of cards and IDs are `secret`: they never leave this tab. Passwords and amounts of money are not for it.
 * `of` says what the form is about where the page's address doesn't. Texts are back at once, files when it resolves.
 */
export async function keepUnsent(
  fields: Fields,
  {
    secret = {},
    files = {},
    of = '',
  }: { secret?: Fields; files?: Record<string, Files>; of?: string | number } = {},
): Promise<void> {
  const page = pageAddress().replace(/([?&])(?:user_referee|timer)=[^&]*&?/g, '$1');
  const key: Key = `unsent_${page} ${of}`;
  keepOn(stored, key, fields);
  keepOn(passing, key, secret);
  await Promise.all(Object.entries(files).map(([name, chosen]) => keepChosen(`${key} ${name}`, chosen)));
}

type Key = `unsent_${string}`;

interface Shelf {
  record(key: Key): Unsent | null;
  set(key: Key, unsent: Unsent): boolean;
  remove(key: Key): void;
}

/** What somebody has typed longer ago would take the place of what holds now, in ms. */
const patience = 24 * 60 * 60_000;

function take(shelf: Shelf, key: Key): Unsent | null {
  const unsent = shelf.record(key);
  shelf.remove(key);
  return unsent && Date.now() - unsent.since < patience ? unsent : null;
}

/** Gives the fields what was kept of them, and keeps of them what differs from their beginning. */
function keepOn(shelf: Shelf, key: Key, fields: Fields): void {
  const all = Object.entries(fields);
  const first = new Map(all.map(([name, field]) => [name, JSON.stringify(beginningOf(field))]));
  const texts = take(shelf, key)?.texts ?? {};
  for (const [name, field] of all) if (name in texts) field.value = texts[name];
  let hasKept = false;
  whenCutShort(async () => {
    const typed = all.filter(([name, { value }]) => JSON.stringify(value) !== first.get(name));
    const kept = Object.fromEntries(typed.map(([name, { value }]) => [name, value]));
    if (typed.length) shelf.set(key, { since: Date.now(), texts: kept });
    // What was kept before has been sent since, or deleted.
    else if (hasKept) shelf.remove(key);
    hasKept = typed.length > 0;
  });
}

/** The files lie elsewhere. The shelf only says that there are some. */
async function keepChosen(key: Key, chosen: Files): Promise<void> {
  let hasKept = false;
  whenCutShort(async () => {
    const files = await chosen.kept();
    if (!files.length && hasKept) stored.remove(key);
    hasKept = files.length > 0;
    if (!hasKept) return;
    await keepFiles(key, files);
    stored.set(key, { since: Date.now(), texts: {} });
  });
  if (!stored.record(key)) return;
  const isDue = take(stored, key);
  // Without them the member still has all that he has written.
  const files = await takeFiles(key).catch(() => undefined);
  if (isDue && files) chosen.giveBack(files);
}
