/**
 * How six dice tumble in their bowl. All of it is reckoned in a square of 200, which is as wide as the canvas, however
 * large that is on the screen.
 */
export const square = 200;
export const dieSize = 32.4;

export type Point = readonly [x: number, y: number];

/** A die runs along the line y = k·x + b, from its upper left corner. */
export interface ThrowDice {
  x: number;
  y: number;
  k: number;
  b: number;
  /** Where it was before its last step. */
  oldX: number;
  oldY: number;
  /** What x grows by at each step. */
  speed: number;
}

const radius = 10;
const walls = { top: 60, bottom: 185, left: 20, right: 180 };

export const throwDice = ([x, y]: Point): ThrowDice => ({
  ...{ x, y, k: 2, b: y - 2 * x },
  ...{ oldX: x, oldY: y, speed: 1 },
});

export function step(die: ThrowDice): void {
  die.oldX = die.x;
  die.oldY = die.y;
  die.x += die.speed;
  die.y = die.k * die.x + die.b;
}

function stepBack(die: ThrowDice): void {
  die.x = die.oldX;
  die.y = die.oldY;
}

/** From then on it runs on the mirrored line through the place where it is. */
function mirror(die: ThrowDice): void {
  die.k = -die.k;
  die.b = die.y - die.k * die.x;
}

/** Sends a die back that runs into the wall of the bowl. One that is on its way out of the wall goes on. */
export function meetWalls(die: ThrowDice): void {
  const isSinking = die.k * die.speed > 0;
  if (isSinking ? die.y + radius >= walls.bottom : die.y - radius <= walls.top) {
    stepBack(die);
    mirror(die);
    step(die);
  }
  if (die.speed > 0 ? die.x + radius >= walls.right : die.x - radius <= walls.left) {
    stepBack(die);
    die.speed = -die.speed;
    mirror(die);
    step(die);
  }
}

/** Sends two dice back that run into each other. */
export function meet(die: ThrowDice, other: ThrowDice): void {
  const [across, down] = [other.x - die.x, other.y - die.y];
  const approach = across * (die.speed - other.speed) + down * (die.k * die.speed - other.k * other.speed);
  if (approach <= 0 || across ** 2 + down ** 2 > (2 * radius) ** 2) return;
  for (const one of [die, other]) {
    stepBack(one);
    one.speed = -one.speed;
    step(one);
  }
}

/** In ms. */
export const frameTime = 50;
const stepTime = 30;
export const frames = 47;

const stepsUntil = (frame: number) => Math.floor((frame * frameTime) / stepTime);

/** Moves all dice from one frame to the next one, the first being 1. */
export function tumble(dice: ThrowDice[], frame: number): void {
  for (let due = stepsUntil(frame) - stepsUntil(frame - 1); due > 0; due -= 1) dice.forEach(step);
  for (const die of dice) {
    meetWalls(die);
    for (const other of dice) meet(die, other);
  }
}

/** How the dice may lie before a throw. From each of these they also come to rest beside one another. */
export const diceInitialData: Point[][] = [
  '86,130 46,130 126,130 86,90 86,170 118,158',
  '67,109 107,109 42,149 72,149 102,149 132,149',
  '132,149 53,102 40,145 91,101 93,148 129,99',
  '89,161 49,161 66,103 129,170 106,104 141,80',
  '85,86 46,78 146,152 96,136 59,147 141,106',
  '40,155 144,131 113,85 74,92 36,118 39,72',
  '145,137 63,68 43,121 110,170 138,97 60,156',
  '44,169 88,161 130,148 78,84 49,134 137,70',
  '130,69 144,148 71,91 92,131 48,162 35,110',
  '135,140 50,158 94,105 142,93 37,120 93,141',
  '99,123 53,79 43,129 53,166 138,154 144,72',
  '145,73 71,169 101,109 39,124 81,72 134,167',
  '128,113 141,155 145,71 90,127 74,161 92,89',
  '52,118 36,170 134,85 88,135 86,99 137,151',
  '37,73 100,156 132,84 41,159 76,111 142,124',
  '101,95 147,137 141,79 111,155 34,168 50,119',
  '54,168 76,83 38,122 144,126 104,141 142,84',
  '48,94 43,166 135,156 77,137 143,99 40,130',
  '47,94 92,139 139,80 140,168 95,92 37,158',
  '44,143 90,163 135,106 101,81 144,153 44,85',
  '43,141 93,160 33,93 138,84 141,130 91,83',
  '101,161 102,80 57,157 147,84 142,152 48,101',
  '141,154 104,168 138,77 51,116 63,154 101,76',
].map((layout) => layout.split(' ').map((point) => point.split(',').map(Number) as [number, number]));
