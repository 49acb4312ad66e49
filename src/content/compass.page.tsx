import './compass.css';
import { assetFolder, getUserInfo, goTo, phoneUser, ready, set_header, show, whenShown } from 'shell';
import { Missing, needed } from '../ui/waiting/needed';
import { getRankingList, getThisGameAnswer } from './quiz';

/** The member's place in the game that is on; 0 while he has none, or nobody plays. */
const place = needed(async () => {
  const game = await getThisGameAnswer();
  const players = game ? await getRankingList(game.id) : [];
  const own = players.filter(({ user_account }) => user_account === phoneUser.value?.user_account).pop();
  return { isOn: Boolean(game), place: own ? own.ranking + 1 : 0 };
});

/** The quiz takes compasses, so the number on the phone may be an older one. */
const member = needed(getUserInfo);

function renew(): void {
  place.ask();
  member.ask();
}

ready(() => {
  set_header('compass', '指南针');
  show(<Compasses />);
  renew();
});
whenShown(renew);

function Compasses() {
  const found = place.answer.value;
  return (
    <div class="still-screen compasses">
      <img src={`${assetFolder}icons/compass.svg`} alt="" />
      <section>
        <h2>指南针数量</h2>
        <b>{phoneUser.value?.compass ?? 0}</b>
        {member.isMissing.value && <Missing of={member} />}
        {place.isMissing.value ? (
          <Missing of={place} />
        ) : (
          <p>{found?.isOn === false ? '暂无进行中的答题活动' : `你的排名: ${found?.place ?? '--'}`}</p>
        )}
        <button type="button" class="button wide" onClick={() => goTo('answer')}>
          立即闯关
        </button>
      </section>
    </div>
  );
}
