import { goTo, stored } from 'shell';

/** Opens the search page for a new search. What is stored of the last one is for those who come back to it. */
export function openSearch(): void {
  stored.remove('searchkey', 'typeid', 'typeDesc');
  goTo('search');
}
