/*
 * Asks for the category columns through the loader, unless the copy stored for this edition still
 * counts as fresh.
 */
import { askFirst, type FirstFacts, isOurs } from '../shell/loader/first';
import { stored } from '../shell/storage';
import { categoriesLast, columnsQuestion, freshColumns } from './columns';

declare const FIRST: FirstFacts;

const kept = isOurs() ? stored.record(`sortListData_${FIRST.edition}`) : null;
if (!freshColumns(kept, Date.now(), categoriesLast)) askFirst(...columnsQuestion(FIRST.edition));
