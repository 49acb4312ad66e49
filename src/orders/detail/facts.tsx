import { get_datetime } from 'shell';
import { text_copy } from '../shared';

/** The number of an order and when what happened to it. What has not happened has no line. */
export const Facts = ({ number, times }: { number: string; times: [name: string, time: number][] }) => (
  <section class="order-facts">
    <p>
      <span>订单编号: {number}</span>
      <button type="button" onClick={() => text_copy(number)}>
        点击复制
      </button>
    </p>
    {times.map(
      ([name, time]) =>
        time > 0 && (
          <p key={name}>
            {name}: {get_datetime(time, '/').date6}
          </p>
        ),
    )}
  </section>
);
