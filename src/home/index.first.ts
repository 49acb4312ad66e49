import { columnsQuestion } from '../catalogue/columns';
import { parseQuery } from '../shell/addresses/query';
import { askFirst, type FirstFacts, isOurs } from '../shell/loader/first';
import { passing } from '../shell/storage';
import { homeColumns, modulesQuestion, startTab } from './questions';
import type { HomeColumn } from './records';

declare const FIRST: FirstFacts;

// Who comes back to the page sees the columns that it had.
const kept = isOurs() ? passing.list('homeColumns') : null;
const columns = askFirst<HomeColumn[]>(...columnsQuestion(FIRST.edition));
if (kept?.length) askModules(kept);
// The page itself says that they are missing.
else columns.then((found) => Array.isArray(found) && askModules(homeColumns(found)));

function askModules(tabs: HomeColumn[]): void {
  // Who comes back to the page finds the tab that he left.
  const column =
    tabs[history.state?.tab] ?? tabs[startTab(parseQuery(location.href).p, FIRST.homePage, tabs.length)];
  if (column) askFirst(...modulesQuestion(column.id));
}
