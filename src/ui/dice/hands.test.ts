/*
 * Checks the dice from the prize to the throw: faces are read as a hand, prize places lead to
 * codes and codes back to faces, and the dice then move through the bowl. Chance enters only in
 * the faces, which are therefore drawn many times; the movement is fully determined by where the
 * dice start.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { cultRes, getRsc, handOf } from './hands';
import { diceInitialData, dieSize, frames, meet, meetWalls, square, step, throwDice, tumble } from './tumble';

test('six faces make the best hand that they can', () => {
  const cases: [faces: string, title: string, code: number][] = [
    ['444411', '状元王中王', 64],
    ['444444', '满堂红', 37],
    ['111111', '遍地锦', 36],
    ['555555', '六博黑', 35],
    ['444424', '五红', 34],
    ['222242', '五子登科', 33],
    ['444412', '状元', 32],
    ['614253', '对堂', 16],
    ['444111', '三红', 8],
    ['333344', '四进', 4],
    ['441235', '二举', 2],
    ['412355', '一秀', 1],
    ['526161', '加油哦', 0],
  ];
  for (const [faces, title, sc] of cases)
    assert.deepEqual(cultRes([...faces].map(Number)), { title, sc }, faces);
});

test('the dice show exactly the hand of the prize, whatever chance brings', () => {
  const codes = [0, 1, 2, 3, 4, 5, 6, 7, 8].map(handOf);
  // Place 7 is listed as 0, while place 8 lies past the list and falls back to 0.
  assert.deepEqual(codes, [1, 2, 4, 8, 16, 32, 64, 0, 0]);
  for (const code of new Set(codes)) {
    for (let times = 0; times < 3000; times += 1) {
      const faces = getRsc(code);
      assert(faces.length === 6 && cultRes(faces).sc === code, `${code}: ${faces}`);
    }
  }
});

test('a die runs along its line, and back from walls and other dice', () => {
  const places = (die: ReturnType<typeof throwDice>) => [die.x, die.y, die.speed, die.k];
  const free = throwDice([100, 100]);
  step(free);
  meetWalls(free);
  assert.deepEqual(places(free), [101, 102, 1, 2]);

  const low = throwDice([100, 174]);
  step(low);
  meetWalls(low);
  // At y 176 the die reaches 176 + 10 >= 185, so it returns to (100, 174) and steps along y = -2x
  // + 374.
  assert.deepEqual(places(low), [101, 172, 1, -2]);
  // Still in the wall, but on its way out.
  low.y = 176;
  meetWalls(low);
  // Slope -2 at speed 1 means rising, so the lower wall is not tested; a second mirroring would
  // send it down again.
  assert.equal(low.k, -2);

  const right = throwDice([169, 100]);
  step(right);
  meetWalls(right);
  assert.deepEqual(places(right), [168, 102, -1, -2]);

  const [one, other] = [throwDice([80, 100]), throwDice([98, 100])];
  other.speed = -1;
  for (const die of [one, other]) step(die);
  meet(one, other);
  assert.deepEqual([one.speed, other.speed], [-1, 1]);
  meet(other, one);
  // The second call finds them moving apart and changes nothing, which matters because tumble
  // meets each pair in both orders.
  assert.deepEqual([one.speed, other.speed], [-1, 1], 'they part');
});

test('dice stay in their bowl and come to rest side by side', () => {
  assert.equal(diceInitialData.length, 23);
  for (const layout of diceInitialData) {
    const dice = layout.map(throwDice);
    // Frames must run in order from 1, as each takes only the steps due since the one before:
    // frame 1 takes one, frame 2 two.
    for (let frame = 1; frame <= frames; frame += 1) {
      tumble(dice, frame);
      for (const { x, y } of dice)
        assert(x > 0 && x + dieSize <= square + 5 && y > 40 && y + dieSize <= square + 13, `${x}, ${y}`);
    }
    const isBeside = (one: number, other: number) => {
      const [a, b] = [dice[one], dice[other]];
      return a && b && Math.max(Math.abs(a.x - b.x), Math.abs(a.y - b.y)) >= 20;
    };
    for (let one = 1; one < 6; one += 1)
      for (let other = 0; other < one; other += 1) assert(isBeside(one, other), `${layout}`);
  }
});
