/*
 * Checks how a conversation is put together from parts of the mall's history and from messages
 * that arrive live. Two builders make the records: `kept` as the history has them, `live` as the
 * socket brings them, without a place. Parts go in newest first, pass through `messagesOf`, and
 * are merged by `withMessages`. Results are compared as strings of one-letter texts, so that
 * 'abcd' shows order, gaps and repeats at once.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { chatTime, type KeptMessage, type Message, messagesOf, withMessages } from './messages';

const minute = 60_000;
/**
 * Has to lie far from 0: `withTimes` starts counting at 0, so a first message at the epoch itself
 * would get no time above it.
 */
const start = Date.UTC(2027, 0, 1);

/**
 * The text doubles as the mark, so records with the same letter count as the same message. An
 * empty mark makes `messagesOf` build the key from time, sender and text.
 */
const kept = (text: string, minutes: number, [from, to] = ['own', 'shop'], mark = text): KeptMessage => ({
  from_user_account: from ?? '',
  to_user_account: to ?? '',
  post_messages: text,
  create_time: start + minutes * minute,
  idempotency_key: mark,
});
const live = (text: string, minutes: number): Message => ({
  key: text,
  message: text,
  isSelf: false,
  create_time: start + minutes * minute,
});
const texts = (messages: Message[]) => messages.map(({ message }) => message).join('');
const timed = (messages: Message[]) => texts(messages.filter(({ isHint }) => isHint));

test('a conversation is that of its two sides', () => {
  const all = [
    kept('d', 3, ['x', 'own']),
    kept('c', 2, ['own', 'x']),
    kept('b', 1, ['shop', 'own']),
    kept('a', 1),
  ];
  const sides = messagesOf(all, 4, 'own', 'shop').map(({ message, isSelf }) => [message, isSelf]);
  assert.deepEqual(sides, [
    ['a', true],
    ['b', false],
  ]);
});

test('whatever comes, and however often, stands there once and in order', () => {
  const pageFrom = (count: number, ...all: KeptMessage[]) => messagesOf(all, count, 'own', 'shop');
  const page = (...all: KeptMessage[]) => pageFrom(all.length, ...all);
  // Several of the same instant, where two pages meet.
  const latest = withMessages([], pageFrom(4, kept('d', 1), kept('c', 1)));
  // All four share one instant, so their places decide: d and c have 4 and 3, b and a have 2 and
  // 1.
  assert.equal(texts(withMessages(latest, pageFrom(2, kept('b', 1), kept('a', 1)))), 'abcd');
  // Two came live while the first page was on its way, which has one of them.
  let held = withMessages([live('e', 9), live('f', 10)], page(kept('e', 8), kept('d', 7), kept('c', 6)));
  // The kept e replaces the live one and takes its place in the history; f has none yet and stays
  // last.
  assert.equal(texts(held), 'cdef');
  // An older page that overlaps with what is there, as messages have come since.
  held = withMessages(held, page(kept('d', 7), kept('c', 6), kept('b', 5), kept('a', 4)));
  assert.equal(texts(held), 'abcdef');
  // What was missed while the connection was broken lies between.
  held = withMessages(held, page(kept('h', 12), kept('g', 11), kept('f', 10)));
  assert.equal(texts(held), 'abcdefgh');
  // Messages of earlier days carry no mark.
  const unmarked = page(kept('x', 1, undefined, ''), kept('x', 2, undefined, ''));
  assert.equal(texts(withMessages(withMessages([], unmarked), unmarked)), 'xx');
});

test('a time stands above the first message, and after more than ten minutes', () => {
  const first = messagesOf(
    [kept('d', 12), kept('c', 10 + 1 / minute), kept('b', 10), kept('a', 0)],
    4,
    'own',
    'shop',
  );
  assert.equal(timed(withMessages([], first)), 'ac');
  // Without a, b is the first and gets a time. When a comes, b keeps its own, although it is
  // exactly ten minutes later, and c gets one for being a millisecond beyond that.
  assert.equal(timed(withMessages(withMessages([], first.slice(1)), first)), 'abc', 'none goes again');
  assert.equal(timed(withMessages(withMessages([], first), [live('e', 30)])), 'ace');
});

test('a time is as short as it can be', () => {
  const at = (day: string) => new Date(`${day}T14:05:00`).getTime();
  const now = at('2027-03-08');
  const cases: [day: string, shown: string][] = [
    ['2027-03-08', '14:05'],
    ['2027-03-07', '03-07 14:05'],
    ['2026-12-31', '2026-12-31 14:05'],
  ];
  // Calendar days and years count, not hours: the second case is just 24 hours before `now`, the
  // third 67 days, but in another year.
  for (const [day, shown] of cases) assert.equal(chatTime(at(day), now), shown);
});
