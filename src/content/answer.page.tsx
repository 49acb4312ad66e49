/*
 * Draws the quiz page from the state kept in ./answer/play: the `view` signal picks the screen,
 * and the title follows it. Once the page and its pop-ups are set up, start.ask() finds out
 * whether a game is on, and that sets the view to the grid, an open problem or the past games.
 * Presses call functions of play, which change the signals, and the screens follow.
 */
import './answer.css';
import { assetFolder, Nothing, ready, set_header, show, unlessSilent, whenShown } from 'shell';
import { Picture } from '../ui/pictures/picture';
import { Awaited } from '../ui/waiting/needed';
import {
  answer_ready,
  back,
  games,
  problemIndex,
  problemList,
  renew,
  seeAnswerRank,
  start,
  view,
} from './answer/play';
import { popInit } from './answer/pop-ups';
import { ProblemView } from './answer/problem';
import { Ranking } from './answer/ranking';
import { type Cell, cellsOf, listID } from './answer/rules';

ready(() => {
  set_header('answer', <Title />, true, undefined, back);
  show(<Quiz />);
  popInit();
  start.ask();
});

// `renew` returns at once unless the grid or the past games show, so coming back in the middle of
// a problem disturbs nothing.
whenShown(() => renew().catch(unlessSilent));

function Title() {
  const titles = {
    grid: '九宫格答题',
    answer: `第${listID[problemIndex.value]}关答题`,
    games: '往期结果',
    ranking: '排行榜',
  };
  // Until `start` has its answer the view is null, and the grid's title stands in.
  return <>{titles[view.value || 'grid']}</>;
}

function Quiz() {
  switch (view.value) {
    case 'grid':
      return <Grid />;
    case 'answer':
      return <ProblemView />;
    case 'games':
      return <Games />;
    case 'ranking':
      return <Ranking isAlone />;
    default:
      return <Awaited of={start} name="题目" />;
  }
}

const Grid = () =>
  problemList.value.length ? <Cells /> : <Nothing picture="compass">这次闯关还没有题目</Nothing>;

/**
 * There are nine cells however many problems the game has, so the place serves as key. At most one
 * cell is ready, and only that one is a button. `answer_ready` needs no place, because it finds
 * the same one through readyPlace.
 */
const Cells = () => (
  <div class="still-screen quiz-land">
    <Hills />
    <img class="sun" src={`${assetFolder}icons/compass.svg`} alt="" />
    <ol>
      {cellsOf(problemList.value).map((cell, place) => (
        <li key={place}>
          {cell.state === 'ready' ? (
            <button type="button" class="cell ready" onClick={answer_ready}>
              <CellContent of={cell} />
            </button>
          ) : (
            <div class={`cell ${cell.state}`}>
              <CellContent of={cell} />
            </div>
          )}
        </li>
      ))}
    </ol>
  </div>
);

const CellContent = ({ of: { image, text } }: { of: Cell }) => (
  <>
    {image && <Picture src={image} width={115} height={115} />}
    {text && <span>{text}</span>}
  </>
);

const Hills = () => (
  <svg class="hills" viewBox="0 0 375 260" preserveAspectRatio="none" aria-hidden="true">
    <path fill="#fbe5bd" d="M0 90c60-60 110-70 170-20s120 20 205-50v240H0z" />
    <path fill="#f6d59c" d="M0 150c70-40 130-30 200 5s120 10 175-25v130H0z" />
    <path fill="#eec27e" d="M0 215c80-45 170-40 240-10s100 10 135-10v65H0z" />
  </svg>
);

function Games() {
  const found = games.answer.value;
  // An empty list is truthy, so this catches only a list that hasn't arrived; [] goes on to the
  // next check.
  if (!found) return <Awaited of={games} name="往期结果" outline="rows" />;
  if (!found.length) return <Nothing picture="compass">暂无往期结果</Nothing>;
  return (
    <ul class="quiz-games">
      {found.map((game) => (
        <li key={game.id}>
          <button type="button" class="go" onClick={() => seeAnswerRank(game)}>
            {game.title}
          </button>
        </li>
      ))}
    </ul>
  );
}
