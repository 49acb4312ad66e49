import assert from 'node:assert/strict';
import { test } from 'node:test';
import { isShown, paymentPage, readNotice, shortTime } from './records';

test('a message of today tells its time, one of this week its day too, an older one only its day', () => {
  const now = new Date(2027, 0, 8, 9, 30).getTime();
  const cases: [created: Date, text: string][] = [
    [new Date(2027, 0, 8, 0, 5), '00:05'],
    [new Date(2027, 0, 7, 23, 59), '27.01.07 23:59'],
    [new Date(2027, 0, 1, 9, 31), '27.01.01 09:31'],
    [new Date(2027, 0, 1, 9, 30), '27.01.01'],
    [new Date(2026, 11, 29, 12, 0), '26.12.29'],
  ];
  for (const [created, text] of cases) assert.equal(shortTime(created.getTime(), now), text);
});

test('a notice is shown when it is of a known kind and can be read', () => {
  const notice = (content: string, mould_id = 2) => ({
    id: 7,
    mould_id,
    is_read: 0,
    create_time: 0,
    content,
  });
  const entry = '{"title":"好友代付","url":"donePayment.html?order_number=5&pay_money=39.9"}';
  const cases: [shown: boolean, content: string, kind?: number][] = [
    [true, `{"data":[${entry}]}`],
    [false, `{"data":[${entry}]}`, 3],
    [false, `{"data":[${entry}`],
    [false, '{"data":"…"}'],
    [false, '{"data":[null]}'],
    [false, 'null'],
  ];
  for (const [shown, content, kind] of cases) assert.equal(isShown(readNotice(notice(content, kind))), shown);

  const request = readNotice(notice(`{"data":[${entry}]}`, 1));
  assert.equal(paymentPage(request), 'donePayment?order_number=5&pay_money=39.9&notice_id=7');
  assert.equal(paymentPage({ ...request, entries: [{}] }), 'donePayment?notice_id=7');
});
