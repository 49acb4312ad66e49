/*
 * Runs the Mid-Autumn dice draw. `prizeDraw` supplies the activity, the chances left and the
 * winnings, and is given `play`, which has the dice thrown for a prize already settled. The thrown
 * dice and the prize then go into `result`, and while that is set `Result` lies over the page. The
 * dice come from a library of their own, fetched once an activity is known. Its game hands itself
 * over through `ready` into `game`, which `play` needs, so without a mounted game no throw is
 * shown.
 */
import { effect, signal } from '@preact/signals';
import {
  $_GET,
  assetFolder,
  back,
  goTo,
  library,
  offerWeChatShare,
  operator,
  packDomain,
  phoneUser,
  ready,
  replaceable,
  setWeChatShare,
  show,
  whenShown,
  withReferee,
} from 'shell';
import { Bowl } from '../ui/dice/bowl';
import { Chances } from '../ui/dice/chances';
import type { MoonCake, Thrown } from '../ui/dice/moon-cake';
import { pageModules } from '../ui/modules/page-modules';
import { askForMissing, Missing, needed } from '../ui/waiting/needed';
import { currentActivity, prizeDraw } from './draw';
import { Festival, NoGame, toWonPrizes, WonPrizes } from './festival';
import { getShoppingAddress, PrizeAddress } from './prize-address';
import { isRealPrize, type Prize, pictureOf, wonText } from './prizes';

/**
 * Goes through `needed` so that a failed load can be shown in the bowl's place with `Missing`,
 * while the rest of the page works on.
 */
const dice = needed(() => library<typeof import('../libraries/dice')>('dice'));
let game: MoonCake | undefined;
/**
 * Null while no result is open. Closing the result sets it back to null.
 */
const result = signal<(Prize & { thrown: Thrown }) | null>(null);

const { offer, chances, won, rotateDraw, refresh } = prizeDraw({
  findActivity: currentActivity,
  timeLabel: '抽奖时间',
  signsIn: true,
  async play(prize) {
    // The dice follow the prize, not the other way round: its place is handed to the game, which
    // throws a hand to go with it. If there is no game, or it returns nothing, `result` is left as
    // it was.
    const thrown = await game?.cakeBegin(prize.prize_sort);
    if (thrown) result.value = { ...prize, thrown };
  },
  lead: toWonPrizes,
});

/** What the operator has arranged below. */
const modules = pageModules(1);

/** Who has come by a link that was shared has nothing behind him. */
const isback = () => ($_GET.share === '1' ? goTo('index', 'replace') : back());

replaceable.setWeChatShare = () => {
  // A function, so the referee is put into the link when the message is asked for, not when the
  // page loads.
  const message = () => ({
    title: '中秋博饼，博状元，赢大奖',
    desc: `喜迎中秋欢度国庆，${operator.brand}回馈博饼送好礼`,
    imgUrl: `${packDomain}assets/moon-cake.jpg`,
    link: withReferee(`${packDomain}rotaryDraw.html?share=1`),
  });
  offerWeChatShare(message, () => undefined);
};

ready(() => {
  // The page is shown first and none of the questions below waits for another. Each part draws
  // itself again when its own answer arrives.
  show(<DrawPage />);
  offer.ask();
  chances.ask();
  won.ask();
  getShoppingAddress();
  modules.ask();
  whenShown(refresh);
  effect(() => {
    // Nobody waits for the dice where there is nothing to win.
    if (offer.answer.value?.activity) dice.ask();
  });
  effect(() => {
    // What he shares is his own from when he has signed in.
    if (phoneUser.value?.user_account) setWeChatShare();
  });
});

const DrawPage = () => (
  <Festival
    class="draw-page"
    leave={isback}
    refresh={() => Promise.all([refresh(), askForMissing()])}
    over={<Result />}
  >
    <Draw />
    {/* Else it would be pushed down by what stands above it. */}
    {(offer.answer.value || offer.isMissing.value) && <modules.View />}
  </Festival>
);

function Draw() {
  const found = offer.answer.value;
  // An answer outweighs a failure: if a refresh fails after the activity was found, the draw
  // stays. `NoGame` appears when the answer holds no activity, or when there is no answer and
  // asking has failed. While the first answer is still under way the scene stands alone, without
  // the cards.
  if (found ? !found.activity : offer.isMissing.value) return <NoGame of={offer} />;
  return (
    <>
      <div class="scene">
        <header>
          <div class="moon" aria-hidden="true">
            <img src={`${assetFolder}icons/rabbit.svg`} alt="" />
            <img src={`${assetFolder}icons/moon-cake.svg`} alt="" />
          </div>
          <h1>中秋博饼</h1>
          <p>博状元，赢大奖</p>
        </header>
        <section class="notice">
          <b>【 {operator.brand}回馈抽奖送好礼 】</b>
          9月21日至10月8日购物，即得博饼次数：
          <br />
          小礼包2次，大礼包10次，单笔现金满200元1次。
        </section>
        <Dice />
      </div>
      {found && (
        <div class="cards">
          <WonPrizes
            won={won}
            text={wonText((won.answer.value ?? []).filter(isRealPrize))}
            none="您还没有中奖物品哦！"
          />
          <PrizeAddress />
          <Prizes prizes={found.prizes} />
        </div>
      )}
    </>
  );
}

function Dice() {
  const play = dice.answer.value;
  // Made once for both branches, so the chances left can be read while the dice are still loading.
  const left = <Chances label="剩余博饼次数" left={chances.answer.value} unit="次" />;
  if (!play)
    return (
      <section class="dice-game waiting">
        {left}
        <Bowl />
        {dice.isMissing.value && <Missing of={dice} />}
      </section>
    );
  return (
    <play.DiceGame
      ready={(made) => {
        // Kept outside the component, because `play` is called by the draw and not by anything
        // rendered here.
        game = made;
      }}
      isBusy={rotateDraw.isBusy.value}
      rotateDraw={rotateDraw}
    >
      {left}
    </play.DiceGame>
  );
}

/** The hand that wins each prize, in the order of the prizes. */
const hands = ['一秀', '二举', '四进', '三红', '对堂', '状元', '状元王中王'];

/** The best one stands first. What nobody wants to win is left out. */
const Prizes = ({ prizes }: { prizes: Prize[] }) => (
  <section class="card all-prizes">
    <h2>活动奖品</h2>
    <ul>
      {hands
        .map((hand, place) => {
          // The index in `hands` is the prize's `prize_sort`: place 0 is 一秀 and place 6 is 状元王中王.
          // A hand without a prize renders nothing, and a prize with a place beyond 6 is not
          // listed. The list is built from the lowest hand up and then reversed.
          const prize = prizes.find(({ prize_sort }) => Number(prize_sort) === place);
          return (
            prize && (
              <li key={place}>
                <img src={`${assetFolder}icons/${pictureOf(prize.prize_name)}.svg`} alt="" />
                <b>{hand}</b>
                <span>{prize.prize_name}</span>
              </li>
            )
          );
        })
        .reverse()}
    </ul>
  </section>
);

/**
 * Needs both the library, which brings the component, and a result. With either of them lacking
 * nothing lies over the page.
 */
function Result() {
  const play = dice.answer.value;
  if (!play || !result.value) return null;
  const { thrown, prize_name } = result.value;
  return (
    <play.DiceResult
      thrown={thrown}
      prize_name={prize_name}
      picture={pictureOf(prize_name)}
      close={() => {
        result.value = null;
      }}
    />
  );
}
