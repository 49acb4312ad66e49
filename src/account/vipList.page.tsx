import { getUserInfo, goTo, phoneUser, ready, set_header, show, unlessSilent, whenShown } from 'shell';
import { PullDown } from '../ui/lists/pull-down';
import { Empty } from '../ui/waiting/empty';
import { Missing, needed } from '../ui/waiting/needed';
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
  if (phoneUser.value) getUserInfo().catch(unlessSilent);
  await levels.ask();
}

const Cards = () => (
  <main class="still-screen level-cards">
    <PullDown refresh={get_data}>
      <List />
    </PullDown>
  </main>
);

function List() {
  const cards = levels.answer.value;
  if (!cards) return levels.isMissing.value ? <Missing /> : <Waiting />;
  if (!cards.length) return <Empty picture="coupon">空空如也</Empty>;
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
          售价：<em>￥{card.vemkPrice}元</em>
        </span>
        <span>有效期：{validityOf(card)}</span>
      </LevelFace>
    </button>
  </li>
);

const Waiting = () => (
  <ul role="status" aria-label="正在加载">
    {[1, 2, 3].map((place) => (
      <li key={place} class="waiting" />
    ))}
  </ul>
);
