import { parseQuery } from '../shell/addresses/query';
import { askFirst, type FirstFacts } from '../shell/loader/first';
import { columnsQuestion, homeColumns, modulesQuestion, startTab } from './questions';
import type { HomeColumn } from './records';

declare const FIRST: FirstFacts;

askFirst<HomeColumn[]>(...columnsQuestion(FIRST.edition)).then((columns) => {
  // The page itself says that they are missing.
  if (!Array.isArray(columns)) return;
  const tabs = homeColumns(columns);
  // Who comes back to the page finds the tab that he left.
  const column =
    tabs[history.state?.tab] ?? tabs[startTab(parseQuery(location.href).p, FIRST.homePage, tabs.length)];
  if (column) askFirst(...modulesQuestion(column.id));
});
