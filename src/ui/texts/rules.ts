import { type DictionaryEntry, find_dictionary, stored } from 'shell';

/** The mall's rules: of the ranking, the options, rewards for reading, red packets. Pages read the kept copy. */
export async function findRules(): Promise<DictionaryEntry[]> {
  const rules = await find_dictionary(11, 0, 50);
  stored.set('ruleDict', rules);
  return rules;
}
