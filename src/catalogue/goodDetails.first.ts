/*
 * Hands the question for the product in the address to askFirst, with member and place only where
 * isOurs() holds, and then begins the document with whatever takeTapped returns for that id.
 */
import { parseQuery } from '../shell/addresses/query';
import { askFirst, type FirstFacts, isOurs } from '../shell/loader/first';
import { stored } from '../shell/storage';
import { chosenPlace, productQuestion } from './goodDetails/question';
import { beginWith, takeTapped } from './goodDetails/tapped';

declare const FIRST: FirstFacts;

const { id = '' } = parseQuery(location.href);
const shopper = isOurs() ? { member: stored.record('phoneUser'), place: chosenPlace(stored) } : undefined;
askFirst(...productQuestion(id, FIRST.edition, shopper));

const tapped = takeTapped(id);
if (tapped) beginWith(tapped, FIRST.theme);
