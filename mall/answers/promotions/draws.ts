/*
 * Answers the pages of the prize draw from the draws kept for the mall. Activity ids arrive as
 * text and become numbers, 0 when absent. Drawing, reading records and granting a chance all act
 * on the member who asks.
 */
import { type Answers, refuse } from '../../answer';
import { draw, draws, prizesOf, turnActivity } from '../../data/prizes';

export const answers: Answers = {
  'prize/find_prizes_set': ({ mall }) => draws(mall).activities,

  'common/find_prizes': ({ params }) =>
    prizesOf(Number(params.activityId ?? 0)).map(({ share, gives, ...shown }) => shown),

  'phone/prize/prize_draw': ({ mall, params, member }) =>
    draw(mall, member(), Number(params.activityId ?? 0)),

  'phone/prize/find_prizes_record'({ mall, params, member }) {
    const { id } = member();
    // Any value but "1" is refused, though the filter below keeps to the member's own records in
    // either case.
    if (params.is_user !== '1') refuse('只能查看自己的奖品');
    return draws(mall).records.filter(
      ({ user_id, activityId }) => user_id === id && activityId === Number(params.activityId ?? 0),
    );
  },

  /** Gives the member a chance, as a large order does. */
  'back-office/grant-draw'({ member }) {
    const own = member();
    own.prizes_number += 1;
    return `抽奖次数 ${own.prizes_number}`;
  },

  'back-office/turn-draw-activity': ({ mall }) => turnActivity(mall),
};
