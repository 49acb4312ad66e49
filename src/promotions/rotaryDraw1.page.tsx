/*
 * Starts a wheel with a fixed activity and a fixed period, counting whatever was won, consolation
 * prizes included.
 */
import type { Period } from './prizes';
import { startWheel } from './wheel';

const period: Period = ['2019/12/04 20:00:00', '2019/12/13 00:00:00'];

startWheel({
  findActivity: async () => ({ id: 3, period: () => period }),
  counts: () => true,
  none: '您还没有中奖物品！',
  hasLights: true,
  scene: (
    <header>
      <h1>双12 幸运转盘</h1>
      <p>转一转，好礼带回家</p>
    </header>
  ),
  hasGoods: true,
});
