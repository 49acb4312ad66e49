import './festival.css';
import '../ui/over/round-back.css';
import { signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { BackButton, Nothing, WhiteStatusBar } from 'shell';
import { BackTop } from '../ui/lists/back-top';
import { PullDown } from '../ui/lists/pull-down';
import { Awaited, Missing, type Needed } from '../ui/waiting/needed';
import type { WonPrize } from './prizes';

const scrolled = signal(0);
let box: HTMLElement | undefined;

/** From here on a button leads back to the top, in px. */
const deep = 2000;

/** The page of a prize draw: a scene with the game, cards below it, and then what the operator has arranged. */
export const Festival = ({
  class: kind = '',
  leave,
  refresh,
  over,
  children,
}: {
  class?: string;
  leave?: () => void;
  refresh: () => Promise<unknown>;
  /** What lies over the page, such as the prize that has just been won. */
  over: ComponentChildren;
  children: ComponentChildren;
}) => (
  <div class={`still-screen festival ${kind}`}>
    <BackButton always class="round-back" leave={leave} />
    <PullDown
      refresh={refresh}
      scroller={(element) => {
        box = element;
      }}
      onScroll={(top) => {
        scrolled.value = top;
      }}
    >
      <div class="ground">{children}</div>
    </PullDown>
    {scrolled.value > deep && <BackTop backTop={() => box?.scrollTo({ top: 0, behavior: 'smooth' })} />}
    {over}
  </div>
);

/** Stands in place of a draw that is over, or has not come. */
export const NoGame = ({ of }: { of: Needed<unknown> }) => (
  <>
    <WhiteStatusBar />
    {of.answer.value ? (
      <Nothing picture="hourglass-done">现在没有抽奖活动</Nothing>
    ) : (
      <Awaited of={of} name="抽奖活动" />
    )}
  </>
);

/** What the member has won so far. */
export const WonPrizes = ({
  won,
  title = '我的奖品',
  text,
  none,
}: {
  won: Needed<WonPrize[]>;
  title?: string;
  text: string;
  /** For who has won nothing yet. */
  none: string;
}) => (
  <section class="card won-prizes">
    <h2>{title}</h2>
    {!won.answer.value && won.isMissing.value ? <Missing of={won} /> : <p>{text || none}</p>}
  </section>
);

/** Leads to them, where a member looks for what became of a draw without an answer. */
export const toWonPrizes = {
  name: '查看奖品',
  follow: () => document.querySelector('.won-prizes')?.scrollIntoView({ block: 'center' }),
};
