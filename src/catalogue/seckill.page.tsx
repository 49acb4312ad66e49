/*
 * Draws a fixed page from literals: the two lists become the sessions and the picks, and the
 * bargains repeat one card four times. Once the page is ready, the title and header are set and
 * everything is shown. No signal drives the content, so it stays as first drawn.
 */
import { pageTitle, ready, set_header, show } from 'shell';
import { Price } from '../ui/goods/price';

/** A sample of how a timed sale could look. It shows the same to everybody, and nothing in it can be bought. */
const sessions = [
  ['8:00', '已结束'],
  ['10:00', '已结束'],
  ['12:00', '抢购中'],
  ['14:00', '即将开始'],
  ['16:00', '即将开始'],
] as const;

/**
 * The sold text doubles as the list key, so each entry needs a different one.
 */
const picks = [
  ['98.60', '已售2983'],
  ['59.90', '已售1526'],
  ['128.00', '已售864'],
] as const;

ready(() => {
  pageTitle.value = '限时秒杀';
  set_header('seckill', '限时秒杀');
  show(<SampleSale />);
});

/**
 * The session whose state reads 抢购中 is marked as the current one, here 12:00, so that word must
 * match the list above exactly. The clock is plain text that does not count down, and what looks
 * like a button is a span without a handler.
 */
const SampleSale = () => (
  <div class="sample-sale">
    <ol class="sessions">
      {sessions.map(([time, state]) => (
        <li key={time} aria-current={state === '抢购中' ? 'true' : undefined}>
          <b>{time}</b>
          {state}
        </li>
      ))}
    </ol>
    <section>
      <header>
        <h2>专属推荐</h2>
        <span>换一换</span>
      </header>
      <ul class="picks">
        {picks.map(([price, sold]) => (
          <li key={sold}>
            <i class="no-picture" />
            <Price amount={price} />
            <small>{sold}</small>
          </li>
        ))}
      </ul>
    </section>
    <section>
      <header>
        <h2>正在抢购</h2>
        <span>先到先得，赶紧抢货</span>
        <span class="clock">
          距离结束 <b>1</b>:<b>34</b>:<b>20</b>
        </span>
      </header>
      <ul class="bargains">
        {[1, 2, 3, 4].map((place) => (
          <li key={place}>
            <i class="no-picture" />
            <div>
              <b>产品名称</b>
              <small>产品描述</small>
              <span class="taken">已抢50%</span>
              <p>
                <Price amount="98.6" struck={120} />
                <span class="button soft">马上抢购</span>
              </p>
            </div>
          </li>
        ))}
      </ul>
    </section>
    <p class="ending">更多产品敬请期待</p>
  </div>
);
