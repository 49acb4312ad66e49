/*
 * Lists the players of the game whose ranking ./play has last asked for. The `ranking` signal
 * holds the request itself, so the rows and the state of the loading come from one object.
 */
import { assetFolder, get_datetime, Nothing } from 'shell';
import { HeadPicture } from '../../ui/pictures/head-picture';
import { shownText } from '../../ui/texts/kept-text';
import { Awaited, Missing } from '../../ui/waiting/needed';
import { ranking } from './play';

/**
 * From the fourth player on there is no medal: place 3 finds nothing here and shows as 4.
 */
const medals = ['1st', '2nd', '3rd'];

/** The players of a game: a card below a problem, or a screen of its own. */
export function Ranking({ isAlone = false }: { isAlone?: boolean }) {
  const players = ranking.value;
  if (!players) return null;
  const rows = players.answer.value;
  // Only the screen of its own gives way to a wait or an empty notice. The card below a problem
  // keeps its heading, and says that nobody is ranked only once the rows have arrived as [].
  if (isAlone && !rows) return <Awaited of={players} name="排行榜" outline="rows" />;
  if (isAlone && !rows?.length) return <Nothing picture="bar-chart">暂无排名</Nothing>;
  return (
    <section class={`quiz-ranking ${isAlone ? 'alone' : 'quiz-card'}`}>
      {!isAlone && <h2>排行榜</h2>}
      {players.isMissing.value && <Missing of={players} />}
      {rows?.length === 0 && <p>还没有人闯关成功，快来抢第一！</p>}
      <ol>
        {rows?.map(({ user_account, user_name, user_head, count, latest_time }, place) => (
          <li key={user_account}>
            <i>
              {medals[place] ? (
                <img src={`${assetFolder}icons/${medals[place]}-place-medal.svg`} alt={String(place + 1)} />
              ) : (
                place + 1
              )}
            </i>
            <HeadPicture src={user_head} size={36} />
            <p class="one-line">
              {shownText(user_name)}
              <small>{get_datetime(latest_time, '.').date6}</small>
            </p>
            <em>闯关 {count}</em>
          </li>
        ))}
      </ol>
    </section>
  );
}
