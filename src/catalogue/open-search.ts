import { toPage } from 'shell';

/** Opens the search page for a new search. What is stored of the last one is for those who come back to it. */
export function openSearch(): void {
  for (const key of ['searchkey', 'typeid', 'typeDesc']) localStorage.removeItem(key);
  toPage('', '', 'search');
}
