/*
 * Checks the rules of the form without drawing it, by tables of cases that run against the real
 * form descriptions and a small made-up column tree. The first test follows which prompt
 * `check_input` gives as answers are filled in; the second follows how ticks spread between a
 * department and its parts.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { ColumnNode } from '../../catalogue/columns';
import { type Answers, check_input, enterprise, individual, pictureFields } from './form';
import { tick, tickedIn } from './ticks';

test('a step asks for what is missing, first for what everybody answers, then for what his licence calls for', () => {
  // The steps are taken by position, so a step put in before them shifts what is tested.
  const [, , , licences, trademark] = enterprise.form_data;
  const [shop] = individual.form_data;
  assert(licences && trademark && shop);
  // `joined` lacks only the unified code, and `apart` below only the tax certificate, so one more
  // answer completes each.
  const joined = { isThreeinone: '1', businessLicense: 'a', companyname: 'b', openingPermit: 'c' };
  const apart = {
    ...joined,
    isThreeinone: '0',
    businessLicenseNumber: '1',
    businessLicenseDeadline: '长期',
    organicCodeNumber: '2',
    taxRegCertifyNumber: '3',
    organicCodeDeadline: '2030',
    organicCode: 'd',
  };
  // A blank counts as missing. `openingPermit` stands in a later card than the unified code but is
  // asked for first, because it belongs to no box. The trademark step requires nothing.
  const cases: [step: typeof shop, answers: Answers, prompt: string | undefined][] = [
    [shop, {}, '请输入店铺名称'],
    [shop, { merchantName: ' ' }, '请输入店铺名称'],
    [shop, { merchantName: 'a' }, '请上传店铺LOGO'],
    [licences, { ...joined, companyname: '' }, '请输入公司名称'],
    [licences, { ...joined, openingPermit: '' }, '请上传开户许可证或基本账户存款凭证:'],
    [licences, joined, '请输入统一社会信用代码'],
    [licences, { ...joined, unifiedCreditcode: '9' }, undefined],
    [licences, { ...apart, businessLicenseDeadline: '' }, '请输入营业期限'],
    [licences, apart, '请上传税务登记证明'],
    [licences, { ...apart, taxRegCertify: 'e' }, undefined],
    [trademark, { trademarkType: '2' }, undefined],
  ];
  for (const [step, answers, prompt] of cases) assert.equal(check_input(step, answers), prompt);

  const filled = { merchantName: 'a', merchantLogo: 'b', merchantImage: 'c', merchantContacts: 'd' };
  const chosen = { ...filled, merchantPhone: '1', merchantColumn: '101', merchantProvinceCode: '330000' };
  // One region question has three prompts; with the province filled in, the city is the first gap.
  assert.equal(check_input(shop, chosen), '请选择城市');
  // The set counts distinct names, so two picture fields that share one would lower the number.
  assert.equal(new Set(pictureFields(enterprise).map(({ name }) => name)).size, 17);
});

test('a department is ticked when all of its parts are', () => {
  const node = (id: number, children: ColumnNode[] = []) => ({ id, label: `${id}`, children }) as ColumnNode;
  const tree = [node(1, [node(11), node(12)]), node(2, [node(21)]), node(3)];
  const cases: [before: number[], tapped: number, after: number[]][] = [
    [[], 1, [1, 11, 12]],
    [[1, 11, 12], 1, []],
    [[1, 11, 12], 12, [11]],
    [[11, 21], 12, [1, 11, 12, 21]],
    [[], 21, [2, 21]],
    [[11], 3, [3, 11]],
    [[3, 11], 3, [11]],
  ];
  // Both sides are sorted because the order in which `tick` returns its numbers doesn't matter
  // here. The order from `tickedIn` does, so that is compared as it comes.
  for (const [before, tapped, after] of cases)
    assert.deepEqual(
      tick(tree, before, tapped).sort((a, b) => a - b),
      after.sort((a, b) => a - b),
    );
  assert.deepEqual(
    tickedIn(tree, [12, 2, 1, 21]).map(({ id }) => id),
    [1, 12, 2, 21],
  );
});
