import './search-entry.css';
import { Magnifier } from '../ui/forms/magnifier';
import { openSearch } from './open-search';

/** Looks like a search box, and opens the search page. */
export const SearchEntry = () => (
  <button type="button" class="search-entry" onClick={openSearch}>
    <Magnifier />
    请输入关键词
  </button>
);
