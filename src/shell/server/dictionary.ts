import type { DictionaryEntry } from './records';
import { askSome } from './requests';

/** Choices or texts that the operator keeps on the server, by their type. Of each there are some. */
export function find_dictionary(type: number, x: number, y: number): Promise<DictionaryEntry[]> {
  return askSome('phone/dictionary/find_dictionary', { x, y, type });
}
