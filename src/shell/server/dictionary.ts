import type { DictionaryEntry } from './records';
import { askList } from './requests';

/** A list of choices or texts that the operator keeps on the server, by its type. */
export function find_dictionary(type: number, x: number, y: number): Promise<DictionaryEntry[]> {
  return askList('phone/dictionary/find_dictionary', { x, y, type });
}
