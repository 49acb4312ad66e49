/*
 * Searches three categories, one of them without questions, for several texts and compares the
 * numbers of the questions found.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { findQuestions } from './help';

test('a question is found by a part of its title, in capitals or not', () => {
  const question = (title: string, id: number) => ({ id, title, content: '' });
  const categories = [
    { type_title: '账户', problemList: [question('如何绑定WeChat', 1), question('APP在哪里下载', 2)] },
    { type_title: '订单', problemList: [question('怎样取消订单', 3)] },
    { type_title: '其他', problemList: [] },
  ];
  // Blanks around a text are cut off, so '  ' becomes an empty text, which every title contains.
  const cases: [text: string, found: number[]][] = [
    ['', [1, 2, 3]],
    ['  ', [1, 2, 3]],
    ['WeChat', [1]],
    [' wechat ', [1]],
    ['app', [2]],
    ['订单', [3]],
    ['没有', []],
  ];
  for (const [text, found] of cases) {
    const categoriesFound = findQuestions(categories, text);
    assert.deepEqual(
      categoriesFound.flatMap(({ problemList }) => problemList.map(({ id }) => id)),
      found,
      text,
    );
    // The comparison above flattens the lists and would not notice an empty category, so this
    // makes sure that none is left, such as '其他'.
    assert(categoriesFound.every(({ problemList }) => problemList.length));
  }
});
