import './dice-game.css';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { assetFolder } from 'shell';
import { Cover } from '../over/cover';
import { Bowl } from './bowl';
import { facePicture } from './faces';
import { type MoonCake, moonCake, type Thrown } from './moon-cake';

/** Six dice in a bowl, and the button that asks for a throw. `ready` gets what plays it. */
export function DiceGame({
  ready,
  isBusy,
  rotateDraw,
  children,
}: {
  ready: (game: MoonCake) => void;
  isBusy: boolean;
  rotateDraw: () => void;
  /** How often he can still draw. */
  children: ComponentChildren;
}) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const sound = useRef<HTMLAudioElement>(null);
  useLayoutEffect(() => {
    if (canvas.current && sound.current) ready(moonCake(canvas.current, sound.current));
  }, []);
  return (
    <section class="dice-game">
      {children}
      <Bowl>
        <canvas ref={canvas} />
      </Bowl>
      {/* biome-ignore lint/a11y/useMediaCaption: The rattle of the dice. */}
      <audio ref={sound} src={`${assetFolder}dice.mp3`} loop preload="auto" />
      <button type="button" class="button throw" aria-busy={isBusy} onClick={rotateDraw}>
        开始博饼
      </button>
    </section>
  );
}

/** What has been won: the hand, its dice and the prize. Only its own button closes it. */
export function DiceResult({
  thrown: { faces, hand },
  prize_name,
  picture,
  close,
}: {
  thrown: Thrown;
  prize_name: string;
  /** The name of an icon in `src/assets/icons/`. */
  picture: string;
  close: () => void;
}) {
  return (
    <Cover label="博饼结果" class="dice-result" close={close}>
      <div class="panel" role="status">
        <img class="prize" src={`${assetFolder}icons/${picture}.svg`} alt="" />
        <h2>博中 "{hand.title}"</h2>
        <p class="strip" role="img" aria-label={faces.join('、')}>
          {faces.map((face, place) => (
            <img key={place} src={facePicture(face)} alt="" />
          ))}
        </p>
        <p class="won">获得【{prize_name}】</p>
      </div>
      <button type="button" class="shut" aria-label="关闭" onClick={close} />
    </Cover>
  );
}
