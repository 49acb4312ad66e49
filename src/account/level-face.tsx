import './level-face.css';
import type { ComponentChildren } from 'preact';
import { return_newsrc } from 'shell';
import type { Level } from './levels';

const metals = ['jade', 'bronze', 'silver', 'gold', 'diamond'];

/** A level as the card that one buys, in its metal: the higher its place among the levels, the nobler. */
export function LevelFace({ level, children }: { level: Level; children: ComponentChildren }) {
  const place = Math.min(Math.max(Number(level.starSort), 0), metals.length - 1);
  return (
    <span class={`level-face ${metals[place]}`}>
      {level.vemkImage && <img src={return_newsrc(level.vemkImage)} alt="" width={122} height={122} />}
      {children}
    </span>
  );
}

/** How high the level stands. */
export const Rank = ({ of, levels }: { of: Level; levels: Level[] }) => {
  const highest = Math.max(...levels.map(({ starSort }) => Number(starSort)));
  return (
    <span class="rank" aria-hidden="true">
      {'★'.repeat(Number(of.starSort))}
      <i>{'★'.repeat(highest - Number(of.starSort))}</i>
    </span>
  );
};
