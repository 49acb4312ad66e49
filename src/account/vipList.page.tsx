/*
 * Lists the level cards that the mall sells and leads from each to its purchase page. One loader,
 * get_data, serves the first display, later returns to the page and pulling down; the list draws
 * itself from the answer kept in levels.
 */
import {
  getUserInfo,
  goTo,
  Nothing,
  phoneUser,
  ready,
  set_header,
  show,
  unlessSilent,
  whenShown,
} from 'shell';
import { PullDown } from '../ui/lists/pull-down';
import { Awaited, needed } from '../ui/waiting/needed';
import { LevelFace } from './level-face';
import { get_starList, isOwn, type Level, validityOf } from './levels';

const levels = needed(get_starList);

ready(() => {
  set_header('vipList', '会员卡');
  show(<Cards />);
  get_data();
});
whenShown(get_data);

/** The card that the member has just bought may be counted by now. */
async function get_data(): Promise<void> {
  // Guests have no account to refresh. This request isn't awaited, so neither its delay nor its
  // failure holds up the cards.
  if (phoneUser.value) getUserInfo().catch(unlessSilent);
  await levels.ask();
}

const Cards = () => (
  <div class="still-screen level-cards">
    <PullDown refresh={get_data}>
      <List />
    </PullDown>
  </div>
);

function List() {
  const cards = levels.answer.value;
  // No answer yet and an empty answer are different cases: the first shows the waiting state, the
  // second says that there are no cards.
  if (!cards) return <Awaited of={levels} name="会员卡" />;
  if (!cards.length) return <Nothing picture="credit-card">空空如也</Nothing>;
  return (
    <>
      <ul>
        {cards.map((card) => (
          <Card key={card.id} card={card} />
        ))}
      </ul>
      <p class="end">没有更多了</p>
    </>
  );
}

const Card = ({ card }: { card: Level }) => (
  <li>
    <button type="button" onClick={() => goTo(`pubIndex?p=vipGood&id=${card.id}`)}>
      <LevelFace level={card}>
        <b>
          {card.starName}
          {isOwn(card) && <small>当前等级</small>}
        </b>
        <span>
          售价：<em>￥{card.vemkPrice ?? '--'}元</em>
        </span>
        <span>有效期：{validityOf(card)}</span>
      </LevelFace>
    </button>
  </li>
);
