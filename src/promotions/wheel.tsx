import './wheel.css';
import { signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { assetFolder, pop_init, ready, show, toast, whenShown } from 'shell';
import { Chances } from '../ui/dice/chances';
import { isOfKind } from '../ui/modules/content';
import { Modules } from '../ui/modules/modules';
import { pageModules } from '../ui/modules/page-modules';
import { Cover } from '../ui/over/cover';
import { askForMissing } from '../ui/waiting/needed';
import { type Activity, prizeDraw } from './draw';
import { Festival, NoGame, toWonPrizes, WonPrizes } from './festival';
import { consolation, linesOf, type Prize, pictureOf, type WonPrize, wonText } from './prizes';
import { stopAngle } from './wheel-angle';

/** In what one wheel differs from the others. */
export interface WheelForm {
  findActivity: () => Promise<Activity | undefined>;
  /** A guest signs in when he wants to draw. Else he has no chances. */
  signsIn?: boolean;
  /** Which of the member's prizes the page counts, of an activity with so many prizes. */
  counts: (won: WonPrize, prizes: number) => boolean;
  /** The heading of the member's prizes, and what stands there while he has won nothing. */
  title?: string;
  none: string;
  hasLights?: boolean;
  /** The prize is named in a small pop-up, from which nobody draws again at once. */
  isBrief?: boolean;
  scene?: ComponentChildren;
  cards?: ComponentChildren;
  /** Shows what the operator has chosen for the member centre to sell. */
  hasGoods?: boolean;
}

/** How long the disc turns, in ms, and how often before it comes to its prize. */
const spinTime = 5000;
const turns = 8 * 360;

/** Draws the page of a wheel and asks for all that it shows. */
export function startWheel(form: WheelForm): void {
  const angle = signal(0);
  const isSpinning = signal(false);
  const result = signal<Prize | null>(null);
  const modules = pageModules();

  const { offer, chances, won, rotateDraw, refresh } = prizeDraw({
    findActivity: form.findActivity,
    signsIn: form.signsIn,
    async play({ prize_sort, prize_name }) {
      const prizes = offer.answer.value?.prizes.length ?? 1;
      await rotateFn(stopAngle(Number(prize_sort), prizes));
      if (prize_name === consolation.prize_name) toast('很遗憾，你没有中奖，谢谢参与！', 1000);
      else if (form.isBrief) pop_init('prizeRes', false, undefined, '抽奖结果').show(prize_name);
      else result.value = { prize_sort, prize_name };
    },
    lead: toWonPrizes,
  });

  /** Turns the disc on from where it has come to rest. */
  async function rotateFn(stop: number): Promise<void> {
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches;
    isSpinning.value = true;
    angle.value = turns + stop;
    await new Promise((stands) => setTimeout(stands, isCalm ? 0 : spinTime));
    isSpinning.value = false;
    angle.value = stop;
  }

  const close = () => {
    result.value = null;
  };
  function again(): void {
    close();
    rotateDraw();
  }

  function Wheel() {
    const found = offer.answer.value;
    if (found ? !found.activity : offer.isMissing.value) return <NoGame of={offer} />;
    const prizes = found?.prizes ?? [];
    const counted = (won.answer.value ?? []).filter((one) => form.counts(one, prizes.length));
    return (
      <>
        <div class="scene">
          {form.scene}
          <Chances label="剩余抽奖次数" left={chances.answer.value} unit="次" />
          <div class={`wheel ${form.hasLights ? 'lit' : ''}`}>
            <div
              class={`disc ${isSpinning.value ? 'spinning' : ''}`}
              style={{ transform: `rotate(${angle.value}deg)` }}
            >
              <Disc prizes={prizes} />
            </div>
            {form.hasLights && <Lights />}
            <button
              type="button"
              class="pointer"
              aria-label="开始抽奖"
              aria-busy={rotateDraw.isBusy.value}
              disabled={!found}
              onClick={rotateDraw}
            >
              抽奖
            </button>
          </div>
        </div>
        {found && (
          <div class="cards">
            <WonPrizes won={won} title={form.title} text={wonText(counted)} none={form.none} />
            {form.cards}
          </div>
        )}
      </>
    );
  }

  const Result = () =>
    result.value && (
      <Cover label="抽奖结果" class="wheel-result" close={close}>
        <div class="panel" role="status">
          <button type="button" class="shut" aria-label="关闭" onClick={close} />
          <h2>恭喜您！</h2>
          <p>抽中【{result.value.prize_name}】</p>
          <div class="answers">
            <button type="button" class="button soft grey" onClick={close}>
              返回
            </button>
            {Number(chances.answer.value) > 0 && (
              <button type="button" class="button" onClick={again}>
                再抽一次
              </button>
            )}
          </div>
        </div>
      </Cover>
    );

  function Goods() {
    // Else they would be pushed down by what stands above them.
    if (!offer.answer.value && !offer.isMissing.value) return null;
    return <Modules list={modules.answer.value?.filter(isOfKind(15)) ?? null} of={modules} place="page" />;
  }

  ready(() => {
    show(
      <Festival refresh={() => Promise.all([refresh(), askForMissing()])} over={<Result />}>
        <Wheel />
        {form.hasGoods && <Goods />}
      </Festival>,
    );
    offer.ask();
    chances.ask();
    won.ask();
    if (form.hasGoods) modules.ask();
    whenShown(refresh);
  });
}

/** At rest the first prize lies right of the pointer, and the others follow against the clock. */
function Disc({ prizes }: { prizes: Prize[] }) {
  const sector = 360 / prizes.length;
  const half = (Math.PI * sector) / 360;
  const [x, y] = [100 * Math.sin(half), -100 * Math.cos(half)];
  const isLarge = sector > 180 ? 1 : 0;
  return (
    <svg
      viewBox="-100 -100 200 200"
      font-size="8.6"
      role="img"
      aria-label={prizes.map(({ prize_name }) => prize_name).join('、')}
    >
      {prizes.map(({ prize_sort, prize_name }) => (
        <g key={prize_sort} transform={`rotate(${-stopAngle(Number(prize_sort), prizes.length)})`}>
          {prizes.length > 1 ? (
            <path class="sector" d={`M0 0L${-x} ${y}A100 100 0 ${isLarge} 1 ${x} ${y}z`} />
          ) : (
            <circle class="sector" r="100" />
          )}
          {linesOf(prize_name).map((line, place) => (
            <text key={place} y={-80 + place * 10}>
              {line}
            </text>
          ))}
          <image
            href={`${assetFolder}icons/${pictureOf(prize_name)}.svg`}
            x="-11"
            y="-66"
            width="22"
            height="22"
          />
        </g>
      ))}
    </svg>
  );
}

const lights = Array.from({ length: 24 }, (_, place) => place * 15);

const Lights = () => (
  <svg class="lights" viewBox="-100 -100 200 200" aria-hidden="true">
    {lights.map((turn) => (
      <circle key={turn} cy="-93" r="2.6" transform={`rotate(${turn})`} />
    ))}
  </svg>
);
