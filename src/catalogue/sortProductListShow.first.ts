import { parseQuery } from '../shell/addresses/query';
import { askFirst, type FirstFacts } from '../shell/loader/first';
import { columnsQuestion, goodsQuestion } from './columns';

declare const FIRST: FirstFacts;

const { id, fid } = parseQuery(location.href);
if (fid) askFirst(...columnsQuestion(FIRST.edition, fid));
// Who comes back to the page sees the part that he left, and may need more of its rows.
if (id && history.state?.tab === undefined) {
  const [path, fields] = goodsQuestion(Number(id));
  askFirst(path, { ...fields, y: 10, x: 0 });
}
