import { facePicture } from './faces';
import { cultRes, getRsc, type Hand, handOf } from './hands';
import {
  diceInitialData,
  dieSize,
  frames,
  frameTime,
  square,
  type ThrowDice,
  throwDice,
  tumble,
} from './tumble';

/** What the dice show at the end of a throw. */
export interface Thrown {
  faces: number[];
  hand: Hand;
}

const oneOf = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)] as T;
const anyFaces = () => [1, 2, 3, 4, 5, 6].map(() => 1 + Math.floor(Math.random() * 6));
const after = (time: number) => new Promise<void>((done) => setTimeout(done, time));

/** The dice game on a canvas. Until the first throw the dice lie where that will begin. */
export function moonCake(canvas: HTMLCanvasElement, sound: HTMLAudioElement) {
  const pictures = [1, 2, 3, 4, 5, 6].map((face) => {
    const picture = new Image();
    picture.src = facePicture(face);
    return picture;
  });
  let layout = oneOf(diceInitialData);
  let isFirst = true;

  const sharpness = Math.min(window.devicePixelRatio || 1, 3);
  canvas.width = canvas.clientWidth * sharpness;
  canvas.height = canvas.clientHeight * sharpness;
  const context = canvas.getContext('2d');
  const scale = canvas.width / square;

  function flashMap(dice: ThrowDice[], faces: readonly number[]): void {
    if (!context) return;
    context.setTransform(scale, 0, 0, scale, 0, 0);
    context.clearRect(0, 0, square, canvas.height / scale);
    context.shadowColor = 'rgba(50, 0, 0, 0.45)';
    context.shadowBlur = 3 * scale;
    context.shadowOffsetY = 3 * scale;
    dice.forEach(({ x, y }, place) => {
      const picture = pictures[(faces[place] ?? 1) - 1];
      if (picture) context.drawImage(picture, x, y, dieSize, dieSize);
    });
  }

  const atRest = anyFaces();
  for (const picture of pictures) picture.onload = () => isFirst && flashMap(layout.map(throwDice), atRest);

  /** Throws the dice, which come to rest on these faces. */
  async function clickShake(faces: readonly number[]): Promise<void> {
    if (!isFirst) layout = oneOf(diceInitialData);
    isFirst = false;
    const dice = layout.map(throwDice);
    // A phone that plays nothing shows the throw all the same.
    sound.play().catch(() => undefined);
    const begun = Date.now();
    for (let frame = 0; frame < frames; ) {
      await after(frameTime);
      // A page out of sight is woken less often.
      for (const due = Math.min((Date.now() - begun) / frameTime, frames); frame < due; ) {
        frame += 1;
        tumble(dice, frame);
      }
      flashMap(dice, frame > frames - 2 ? faces : anyFaces());
    }
    sound.pause();
    await after(500);
  }

  return {
    /** Throws the hand that stands for a prize of the activity, by its place among the others. */
    async cakeBegin(prize_sort: number): Promise<Thrown> {
      const faces = getRsc(handOf(prize_sort));
      await clickShake(faces);
      return { faces, hand: cultRes(faces) };
    },
  };
}

export type MoonCake = ReturnType<typeof moonCake>;
