/*
 * Feeds a table of answers to `readTracking` and compares the step texts and the note as one
 * string, so a wrong order, a missing step and a wrong note all fail.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { readTracking } from './tracking';

test("a parcel's steps in every form in which the mall sends them", () => {
  // Stands oldest first and must come out turned round. The reversal works on freshly mapped rows,
  // so both uses find this array unchanged.
  const traces = [
    { AcceptTime: '2027-01-01 08:00', AcceptStation: '已揽收' },
    { AcceptTime: '2027-01-02 09:00', AcceptStation: '派送中' },
  ];
  const list = [{ time: '2027-01-02 09:00', status: '派送中' }];
  const text = (answer: unknown) => JSON.stringify(answer);
  const cases: [name: string, data: unknown, kdiType: unknown, expected: string][] = [
    ['oldest first', { LogisticCode: 'SF1', Traces: traces }, 1, '派送中 已揽收'],
    ['nothing yet', { LogisticCode: 'SF1', Traces: [] }, '1', '没有查到物流信息'],
    [
      'latest first',
      {
        data: [
          { time: '', context: '派送中' },
          { time: '', context: '已揽收' },
        ],
      },
      1,
      '派送中 已揽收',
    ],
    ['a refusal', { returnCode: '500', message: '查询无结果' }, 1, '查询无结果'],
    ['no answer', null, 1, '没有查到物流信息'],
    ['a text', text({ status: 0, msg: 'ok', result: { list } }), 2, '派送中'],
    ['a text with its code as text', text({ status: '0', msg: 'ok', result: { list } }), 2, '派送中'],
    ['a refusal in a text', text({ status: 205, msg: '快递单号错误' }), 2, '快递单号错误'],
    ['no such text', '<html>', 2, '没有查到物流信息'],
  ];
  for (const [name, data, kdiType, expected] of cases) {
    // With steps the note is empty and its joining space is trimmed away; without steps the note
    // stands alone.
    const { steps, note } = readTracking(data, kdiType);
    assert.equal([...steps.map(({ text }) => text), note].join(' ').trim(), expected, name);
  }
  // The table compares texts only, so this checks that the time moves along with its text.
  assert.equal(readTracking({ LogisticCode: 'SF1', Traces: traces }, 1).steps[0]?.time, '2027-01-02 09:00');
});
