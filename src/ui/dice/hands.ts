/**
 * The hands of 博饼, the dice game of the mid-autumn festival. The mall decides what a member has won; the dice only show
 * a hand that stands for it.
 */
export interface Hand {
  title: string;
  /** The higher, the rarer. */
  sc: number;
}

type Counts = readonly number[];

const times =
  (face: number, count: number) =>
  (counts: Counts): boolean =>
    counts[face] === count;
const anyOther = (count: number) => (counts: Counts) =>
  counts.some((found, face) => face !== 4 && found === count);

/** What a hand needs, by how often it shows each face. The first one that fits counts. */
const hands: [fits: (counts: Counts) => boolean, title: string, sc: number][] = [
  [(counts) => counts[4] === 4 && counts[1] === 2, '状元王中王', 64],
  [times(4, 6), '满堂红', 37],
  [times(1, 6), '遍地锦', 36],
  [anyOther(6), '六博黑', 35],
  [times(4, 5), '五红', 34],
  [anyOther(5), '五子登科', 33],
  [times(4, 4), '状元', 32],
  [(counts) => counts.slice(1).every((count) => count === 1), '对堂', 16],
  [times(4, 3), '三红', 8],
  [anyOther(4), '四进', 4],
  [times(4, 2), '二举', 2],
  [times(4, 1), '一秀', 1],
];

/** The hand that six faces make. */
export function cultRes(faces: readonly number[]): Hand {
  const counts = [0, 1, 2, 3, 4, 5, 6].map((face) => faces.filter((one) => one === face).length);
  const [, title, sc] = hands.find(([fits]) => fits(counts)) ?? [null, '加油哦', 0];
  return { title, sc };
}

/** The hands that stand for the prizes of an activity, in their order. The last prize has none. */
const ofPrizes = [1, 2, 4, 8, 16, 32, 64, 0];
export const handOf = (prize_sort: number): number => ofPrizes[prize_sort] ?? 0;

const other = [1, 2, 3, 5, 6];
const low = [1, 2, 3];
const high = [5, 6];

/** Six faces that make exactly the hand of this code, and no stronger one. */
export function getRsc(sc: number, random: () => number = Math.random): number[] {
  const from = (faces: number[]) => faces[Math.floor(random() * faces.length)] as number;
  const without = (...left: number[]) => other.filter((face) => !left.includes(face));
  switch (sc) {
    case 64:
      return [4, 4, 4, 4, 1, 1];
    case 32: {
      const fifth = from(other);
      return [4, 4, 4, 4, fifth, from(fifth === 1 ? without(1) : other)];
    }
    case 16:
      return [1, 2, 3, 4, 5, 6];
    case 8:
      return [4, 4, 4, from(other), from(other), from(other)];
    case 4: {
      const four = from(other);
      return [four, four, four, four, from(without(four)), from(without(four))];
    }
    case 2:
      return [4, 4, from(high), from(low), from(high), from(low)];
    case 1: {
      const faces = [4, from(low), from(high), from(low), from(high), from(low)];
      // With every face once it would be a better hand.
      return new Set(faces).size === 6 ? getRsc(1, random) : faces;
    }
    default:
      return [from(high), from(low), from(high), from(low), from(high), from(low)];
  }
}
