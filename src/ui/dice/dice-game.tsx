import './dice-game.css';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { assetFolder } from 'shell';
import { Cover } from '../over/cover';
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
      <div class="bowl">
        <svg viewBox="0 0 270 236" aria-hidden="true">
          <ellipse cx="135" cy="224" rx="84" ry="11" fill="#5c0703" opacity=".5" />
          <path d="M2 100c0 62 36 100 74 118v7c0 9 118 9 118 0v-7c38-18 74-56 74-118z" fill="#e9bd83" />
          <path d="M2 100c0 50 30 88 64 106 20 9 118 9 138 0 34-18 64-56 64-106z" fill="#f8dcb0" />
          <ellipse cx="135" cy="100" rx="133" ry="98" fill="#fff3da" />
          <ellipse cx="135" cy="101" rx="124" ry="90" fill="#e3a94f" />
          <ellipse cx="135" cy="102" rx="121" ry="87.5" fill="#74100a" />
          <ellipse cx="135" cy="113" rx="106" ry="72" fill="#951a10" />
        </svg>
        <canvas ref={canvas} />
      </div>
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
