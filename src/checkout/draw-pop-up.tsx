/*
 * Offers a dice game in a pop-up after a payment. offerDraw checks the chances and the activity
 * before it loads the dice library, and DrawPopUp renders nothing until that is there. A draw
 * passes its prize to the game, and the outcome in `result` then takes the place of the panel.
 * Closing the outcome brings the panel back, since isOpen has stayed true.
 */
import './draw-pop-up.css';
import { signal } from '@preact/signals';
import { goTo, isLeaving, library, type UserRecord, whenShown } from 'shell';
import { currentActivity, prizeDraw } from '../promotions/draw';
import { type Prize, pictureOf, stateOf } from '../promotions/prizes';
import { Chances } from '../ui/dice/chances';
import type { MoonCake, Thrown } from '../ui/dice/moon-cake';
import { Cover } from '../ui/over/cover';

/**
 * A type only: it is erased, so the library's code is not loaded by this line.
 */
type Dice = typeof import('../libraries/dice');

const dice = signal<Dice | null>(null);
/**
 * Set once DiceGame reports ready. Nothing is rendered from it, so it needs no signal.
 */
let game: MoonCake | undefined;
const isOpen = signal(false);
const result = signal<(Prize & { thrown: Thrown }) | null>(null);

/** His prizes stand there, and the address that they are sent to. */
const toDrawPage = () => goTo('rotaryDraw');

const { offer, chances, rotateDraw, refresh } = prizeDraw({
  findActivity: currentActivity,
  noChances: '您没有抽奖次数了!',
  async play(prize) {
    // The prize is known before the throw, but is shown only when the throw has finished. Without
    // a game, `thrown` is undefined and no result appears.
    const thrown = await game?.cakeBegin(prize.prize_sort);
    if (thrown) result.value = { ...prize, thrown };
  },
  lead: { name: '查看奖品', follow: toDrawPage },
});

// He may have drawn on that page meanwhile.
whenShown(() => isOpen.value && refresh());

const delay = 1000;

/** Offers the festival's draw to a member who has just paid and has chances. Where there is none, nothing happens. */
export async function offerDraw({ prizes_number }: UserRecord): Promise<void> {
  const paid = Date.now();
  // Taken from the record at hand instead of being asked for; a missing number counts as 0 and
  // ends the offer.
  chances.answer.value = Number(prizes_number ?? 0);
  if (!chances.answer.value) return;
  await offer.ask();
  const activity = offer.answer.value?.activity;
  if (!activity || stateOf(activity.period()) !== 'open') return;
  dice.value = await library<Dice>('dice');
  // Loading counts towards the delay: after 300 ms of it 700 are left, and after 1400 the wait is
  // negative, so the timer fires at once.
  await new Promise((done) => setTimeout(done, paid + delay - Date.now()));
  // He may have begun to leave during the wait; then the pop-up stays closed.
  isOpen.value = !isLeaving.value;
}

export function DrawPopUp() {
  if (!dice.value) return null;
  const { DiceGame, DiceResult } = dice.value;
  const closeRotate = () => {
    isOpen.value = false;
  };
  return (
    <>
      <Cover label="抽奖" class="draw-pop-up" isOpen={isOpen.value && !result.value} close={closeRotate}>
        <div class="panel">
          <DiceGame
            ready={(made) => {
              game = made;
            }}
            isBusy={rotateDraw.isBusy.value}
            rotateDraw={rotateDraw}
          >
            <Chances label="剩余抽奖次数" left={chances.answer.value} />
          </DiceGame>
          <button type="button" class="to-prizes go" onClick={toDrawPage}>
            我的奖品
          </button>
          <button type="button" class="close" aria-label="关闭" onClick={closeRotate} />
        </div>
      </Cover>
      {result.value && (
        <DiceResult
          thrown={result.value.thrown}
          prize_name={result.value.prize_name}
          picture={pictureOf(result.value.prize_name)}
          close={() => {
            result.value = null;
          }}
        />
      )}
    </>
  );
}
